/*
 * Shows a login link as a QR code, with one button that asks for another and one that leads back
 * to the phone number. The link comes from the parent, and both taps only call `login`, so this
 * step holds no state of its own.
 */
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import text from "../../../theme/text.module.css";
import type { LoginViewState } from "../LoginViewState.ts";
import { QrCode } from "./QrCode.tsx";
import styles from "./QrCodeStep.module.css";
import steps from "./steps.module.css";

/**
 * While `link` is empty, a progress ring stands in the card and nothing is encoded.
 */
export function QrCodeStep({ login, link }: { login: LoginViewState; link: string }) {
  const { l10n } = useL10n();
  // Disables only the refresh button; the way back to the phone number stays open.
  const isBusy = useSelector(useModels().auth, (auth) => auth.busy);
  return (
    <div className={steps.notice}>
      <h2 className={steps.title}>{l10n("loginQrCodeTitle")}</h2>
      <p className={classNames(steps.prompt, text.footnote)}>{l10n("loginQrCodeSubtitle")}</p>
      <div className={styles.card}>
        {link === "" ? (
          <ProgressRing />
        ) : (
          <QrCode content={link} size={220} label={l10n("loginQrCodeTitle")} />
        )}
      </div>
      <DesktopClickable
        className={classNames(styles.refresh, text.body)}
        cornerRadius={12}
        disabled={isBusy}
        onTap={() => login.requestQrLogin()}
      >
        {l10n("loginRefreshQrCode")}
      </DesktopClickable>
      <Pressable className={classNames(steps.textButton, text.body)} onTap={() => login.showPhoneEntry()}>
        {l10n("loginReenterPhoneNumber")}
      </Pressable>
    </div>
  );
}
