import { AppStrings } from "../../l10n/AppStrings.ts";
import { confirmDialog } from "./confirmDialog.tsx";

/** True when the user is sure: what the program remembers for the account goes, too. */
export function confirmLogOut(account: string): Promise<boolean> {
  return confirmDialog({
    title: "profileLogOutAccount",
    message: `${AppStrings.t("profileLogOutAccountConfirm", { value1: account })}\n${AppStrings.t("profileSecretChatsLost")}`,
    confirmText: "settingsLogOut",
    destructive: true,
  });
}
