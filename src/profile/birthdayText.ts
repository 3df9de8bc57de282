import type { birthdate } from "../../protocol/generated/td.ts";
import { AppStrings } from "../l10n/AppStrings.ts";

/** Empty for a birthday that isn't known. The year is left out when the user keeps it to themselves. */
export function birthdayText(birthdate: birthdate | undefined): string {
  const { day = 0, month = 0, year = 0 } = birthdate ?? {};
  if (day === 0 || month === 0) return "";
  const date = AppStrings.t("profileDetailMonthDayDate", { value1: month, value2: day });
  return year > 0 ? AppStrings.t("profileDetailYearMonthDate", { value1: year, value2: date }) : date;
}
