import type { session } from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";

/** The program that signed in. */
export const sessionTitle = ({ application_name }: session) =>
  application_name || AppStrings.t("privacyDeviceApp");
