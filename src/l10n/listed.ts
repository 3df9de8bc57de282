import { AppStrings } from "./AppStrings.ts";

/** What there is to say of one thing, in one line. */
export const listed = (...parts: readonly (string | false | undefined)[]): string =>
  parts.filter(Boolean).join(AppStrings.t("listSeparator"));
