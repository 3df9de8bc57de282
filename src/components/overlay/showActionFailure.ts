import { actionErrorNotice } from "../../l10n/actionErrorNotice.ts";
import { showToast } from "./showToast.ts";

/** Says that what the user did here had no effect, and why if that is known. */
export const showActionFailure = (error: unknown): void => showToast(actionErrorNotice(error));
