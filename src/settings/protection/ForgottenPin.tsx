import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { Button } from "../../components/controls/Button.tsx";
import { ButtonRow } from "../../components/controls/ButtonRow.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./ForgottenPin.module.css";
import type { PinPadState } from "./PinPadState.ts";

/** Asks whether to give up the accounts on this device for a program without a PIN. */
export function ForgottenPin({ pad }: { pad: PinPadState }) {
  const { l10n } = useL10n();
  const isBusy = useSelector(pad, (state) => state.isBusy);
  return (
    <div className={styles.page}>
      <div className={styles.question}>
        <AppIcon icon="lockSolid" size={36} color="#ff3b30" />
        <h1 className={classNames(text.title, styles.title)}>{l10n("appLockForgotPinTitle")}</h1>
        <p className={classNames(text.footnote, styles.message)}>{l10n("appLockForgotPinAllAccounts")}</p>
        <p className={classNames(text.footnote, styles.message)}>{l10n("profileSecretChatsLost")}</p>
      </div>
      <ButtonRow>
        <Button autoFocus disabled={isBusy} onTap={() => pad.showReset(false)}>
          {l10n("countryPickerCancel")}
        </Button>
        <Button kind="destructive" busy={isBusy} onTap={() => void pad.reset()}>
          {l10n("appLockForgotPinConfirm")}
        </Button>
      </ButtonRow>
    </div>
  );
}
