import { AppStrings } from "./AppStrings.ts";
import { withDecimals } from "./formats.ts";

/** A number of bytes, told in bytes (0), kilobytes (1), megabytes (2) or gigabytes (3). */
export function sizeIn(power: number, bytes: number, decimals: number): string {
  const unit = AppStrings.t("sizeUnits").split(" ")[power];
  return `${withDecimals(bytes / 1024 ** power, decimals)} ${unit}`;
}
