/*
 * Notices that fill a login step when there is nothing to type: two offer a single button as the
 * way on, and one only waits. Those with a button put `noticeId` on their text, so only one of
 * them may be on the page at a time, as an id must be unique.
 */
import { classNames } from "../../../base/classNames.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import type { LoginViewState } from "../LoginViewState.ts";
import { noticeId, PrimaryButton } from "./PrimaryButton.tsx";
import steps from "./steps.module.css";

/**
 * The button is always valid, since there is nothing to fill in, and the notice doesn't wait for
 * the setup that it opens.
 */
export function CredentialsNotice({ login }: { login: LoginViewState }) {
  const { l10n } = useL10n();
  return (
    <div className={steps.notice}>
      <AppIcon icon="warningCircleSolid" size={40} color="var(--unread-badge)" />
      <h2 className={steps.title}>{l10n("loginTelegramApiCredentialsMissing")}</h2>
      <p id={noticeId} className={classNames(steps.prompt, text.footnote)}>
        {l10n("loginTelegramApiSecretsInstructions")}
        {l10n("loginTelegramApiPortalInstructions")}
      </p>
      <PrimaryButton
        title="loginConfigureCustomApi"
        isValid
        autoFocus
        onTap={() => void login.openApiSetup()}
      />
    </div>
  );
}

/** Official programs sell what Telegram wants here; this one can't, and shows the ways that remain. */
export function PremiumNotice({ login }: { login: LoginViewState }) {
  const { l10n } = useL10n();
  return (
    <div className={steps.notice}>
      <AppIcon icon="premiumSolid" size={40} color="var(--brand)" />
      <p id={noticeId} className={classNames(steps.prompt, text.body)}>
        {l10n("loginPremiumRequired")}
      </p>
      <PrimaryButton title="loginWithQrCode" isValid autoFocus onTap={() => login.requestQrLogin()} />
    </div>
  );
}

/**
 * Takes no props and offers no action, so whoever shows it must also replace it.
 */
export function FreshSessionWaiting() {
  const { l10n } = useL10n();
  return (
    <div className={steps.notice}>
      <h2 className={steps.title}>{l10n("accountBackupFreshSessionWaiting")}</h2>
      <ProgressRing size={28} />
    </div>
  );
}
