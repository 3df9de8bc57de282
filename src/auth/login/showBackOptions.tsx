import { Button } from "../../components/controls/Button.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import type { AccountStore } from "../AccountStore.ts";
import type { LoginViewState } from "./LoginViewState.ts";
import styles from "./showBackOptions.module.css";

interface BackOption {
  readonly label: string;
  readonly run: () => void;
}

/** Where the user can go from a login that isn't finished. */
export async function showBackOptions(login: LoginViewState, accounts: AccountStore): Promise<void> {
  const chosen = await showAdaptiveSheet<BackOption>((close) => (
    <BackOptions login={login} returnName={accounts.returnAccountName} onChoose={close} />
  ));
  chosen?.run();
}

function BackOptions(props: {
  login: LoginViewState;
  returnName: string | null;
  onChoose: (option?: BackOption) => void;
}) {
  const { login, returnName, onChoose } = props;
  const { l10n, t } = useL10n();
  const options: BackOption[] = [];
  if (login.isPastPhone)
    options.push({ label: l10n("loginReenterPhoneNumber"), run: () => login.showPhoneEntry() });
  if (login.isAddingAccount) {
    const label =
      returnName === null
        ? l10n("loginBackToPreviousAccount")
        : t("loginBackToAccount", { value1: returnName });
    options.push({ label, run: () => login.leave() });
  } else if (login.otherSlot !== undefined)
    options.push({ label: l10n("loginSwitchAccount"), run: () => login.leave() });
  return (
    <div className={styles.options}>
      {options.map((option) => (
        <Button key={option.label} className={styles.option} onTap={() => onChoose(option)}>
          {option.label}
        </Button>
      ))}
      <Button className={styles.cancel} autoFocus onTap={() => onChoose()}>
        {l10n("countryPickerCancel")}
      </Button>
    </div>
  );
}
