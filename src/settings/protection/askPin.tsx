import { useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { plainDigits } from "../../base/plainDigits.ts";
import { Button } from "../../components/controls/Button.tsx";
import { ButtonRow } from "../../components/controls/ButtonRow.tsx";
import { TextField } from "../../components/controls/TextField.tsx";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { showModal } from "../../components/overlay/Modal.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { AppLockController } from "./AppLockController.ts";
import styles from "./askPin.module.css";
import { longestPin, shortestPin } from "./PinPadState.ts";

/** Lets the user type a PIN that is to hold from now on; undefined when they leave it. */
export function askPin(title: TextKey, hint: TextKey): Promise<string | undefined> {
  return showModal<string>("dialog", (close) => <PinCard title={title} hint={hint} onDone={close} />);
}

/** Asks twice: who mistyped it couldn't open the program again. */
export async function askNewPin(): Promise<string | undefined> {
  const pin = await askPin("appLockSetPin", "appLockEnterPin");
  if (pin === undefined) return undefined;
  const repeated = await askPin("appLockConfirmPin", "appLockConfirmPin");
  if (repeated === undefined || repeated === pin) return repeated;
  showToast("appLockMismatch");
  return undefined;
}

interface PinCardProps {
  title: TextKey;
  hint: TextKey;
  onDone: (pin?: string) => void;
}

function PinCard({ title, hint, onDone }: PinCardProps) {
  const { l10n } = useL10n();
  const [pin, setPin] = useState("");
  const finish = () => {
    if (AppLockController.isValidPin(pin)) onDone(pin);
    else showToast(AppStrings.t("appLockPinLength", { value1: shortestPin, value2: longestPin }));
  };
  return (
    <FrostedSurface blur="thick" cornerRadius={28} padding="20px 20px 16px" border shadow>
      <h2 className={classNames(text.title, styles.title)}>{l10n(title)}</h2>
      <TextField
        className={styles.field}
        autoFocus
        type="password"
        autoComplete="off"
        inputMode="numeric"
        maxLength={longestPin}
        placeholder={hint}
        value={pin}
        onChange={(typed) => setPin(plainDigits(typed))}
        onSubmit={finish}
      />
      <ButtonRow>
        <Button onTap={() => onDone()}>{l10n("countryPickerCancel")}</Button>
        <Button kind="primary" onTap={finish}>
          {l10n("confirmOk")}
        </Button>
      </ButtonRow>
    </FrostedSurface>
  );
}
