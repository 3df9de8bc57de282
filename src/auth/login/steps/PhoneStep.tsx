import { useRef } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { TextField } from "../../../components/controls/TextField.tsx";
import { FrostedSurface } from "../../../components/frosted/FrostedSurface.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { listed } from "../../../l10n/listed.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import type { LoginViewState } from "../LoginViewState.ts";
import styles from "./PhoneStep.module.css";
import { PrimaryButton } from "./PrimaryButton.tsx";
import steps from "./steps.module.css";

const shortestNumber = 7;

export function PhoneStep({ login }: { login: LoginViewState }) {
  const { l10n } = useL10n();
  const phone = useSelector(login, (state) => state.fields.phone);
  const { country } = login;
  const field = useRef<HTMLInputElement>(null);
  const pickCountry = async () => {
    // The number is what comes next.
    if (await login.pickCountry()) field.current?.focus();
  };
  return (
    <>
      <FrostedSurface cornerRadius={22} border className={styles.row}>
        <DesktopClickable
          className={styles.country}
          cornerRadius={16}
          label={listed(l10n("countryPickerSelectCountryOrRegion"), country ? l10n(country.nameKey) : "")}
          onTap={() => void pickCountry()}
        >
          {country ? country.flag : <AppIcon icon="globe" size={26} color="var(--color-tertiary-label)" />}
        </DesktopClickable>
        <TextField
          ref={field}
          className={styles.phone}
          type="tel"
          autoFocus
          placeholder="loginPhoneNumberWithCountryCode"
          value={phone}
          onChange={(value) => login.setPhone(value)}
        />
      </FrostedSurface>
      <PrimaryButton
        title="loginGetVerificationCode"
        isValid={login.phoneDigits.length >= shortestNumber}
        onTap={() => login.submitPhone()}
      />
      <p className={classNames(steps.hint, text.caption)}>{l10n("loginCodeWillBeSentToNumber")}</p>
    </>
  );
}
