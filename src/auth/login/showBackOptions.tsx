import { showActionSheet } from "../../components/overlay/showActionSheet.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { AccountStore } from "../AccountStore.ts";
import type { LoginViewState } from "./LoginViewState.ts";

/** Where the user can go from a login that isn't finished. */
export async function showBackOptions(login: LoginViewState, accounts: AccountStore): Promise<void> {
  const { returnAccountName: name } = accounts;
  const options: { label: string; value: () => void }[] = [];
  if (login.isPastPhone)
    options.push({ label: "loginReenterPhoneNumber", value: () => login.showPhoneEntry() });
  if (login.isAddingAccount) {
    const label =
      name === null ? "loginBackToPreviousAccount" : AppStrings.t("loginBackToAccount", { value1: name });
    options.push({ label, value: () => login.leave() });
  } else if (login.otherSlot !== undefined)
    options.push({ label: "loginSwitchAccount", value: () => login.leave() });
  const run = await showActionSheet(options);
  run?.();
}
