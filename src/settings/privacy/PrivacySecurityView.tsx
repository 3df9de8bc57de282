/*
 * Gathers the privacy rules and the pages that guard the account in two sections. Each rule row
 * reads its own kept settings and opens the shared rule page; the other rows mostly just lead to a
 * page. Two-step verification is only displayed, from a query that is repeated through useReturn.
 * Deleting the account is handed over to Telegram's own page after a confirmation.
 */
import { Fragment } from "react";
import { useLoaded } from "../../base/useLoaded.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import { useReturn } from "../../components/useReturn.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { type PageRef, type Pages, pageRef } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { Platform } from "../../platform/Platform.ts";
import { PrivacyVisibilityOption } from "./PrivacyVisibilityOption.ts";
import { privacySettings } from "./privacySettings.ts";

/**
 * The type takes title and setting from the input of the rule page, so an entry can be passed on
 * to it as it is. A further entry gets its row and page without other changes here, but its
 * setting must be unique, as it is the React key.
 */
const rules: readonly (Pages["privacyRule"]["input"] & { readonly icon: AppIconName })[] = [
  { icon: "clock", title: "privacyLastSeen", setting: "userPrivacySettingShowStatus" },
  { icon: "personCircle", title: "privacyProfilePhoto", setting: "userPrivacySettingShowProfilePhoto" },
  { icon: "phone", title: "composerVoiceCall", setting: "userPrivacySettingAllowCalls" },
];

const lineInset = 50;

/** Who sees what of the user, and what keeps strangers out of the account. */
export function PrivacySecurityView() {
  const { td } = useAccount();
  const { platform } = useModels();
  // Until the answer is there, password is undefined and the row has no value, instead of claiming
  // that there is no password.
  const { value: password, reload } = useLoaded(() => td.query({ "@type": "getPasswordState" }));
  // The query gives the state of one moment, so a password set elsewhere would otherwise go
  // unnoticed while this page stays open.
  useReturn(() => void reload());
  return (
    <SettingsPage title="privacySecurityTitle">
      <SettingsSection title="privacySectionTitle">
        {rules.map((rule, index) => (
          <Fragment key={rule.setting}>
            {index > 0 && <InsetDivider inset={lineInset} />}
            <RuleRow {...rule} />
          </Fragment>
        ))}
      </SettingsSection>
      <SettingsSection title="privacySecuritySectionTitle">
        <SettingsRow
          title="privacyTwoStepVerification"
          leading={<RowIcon icon="key" />}
          value={password && (password.has_password ? "privacyEnabled" : "privacyDisabled")}
          chevron={false}
          disabled
        />
        <PageRow icon="lock" title="appLockTitle" page={pageRef("appLockSettings", {})} />
        <PageRow icon="devices" title="privacyLoggedInDevices" page={pageRef("activeSessions", {})} />
        <PageRow icon="shieldCheck" title="accountBackupTitle" page={pageRef("accountBackup", {})} />
        <PageRow icon="prohibit" title="privacyBlockedUsers" page={pageRef("blockedUsers", {})} />
        <PageRow icon="broom" title="cleanModeTitle" page={pageRef("featureSettings", {})} />
        <PageRow icon="filters" title="keywordBlockerTitle" page={pageRef("keywordBlocker", {})} />
        <InsetDivider inset={lineInset} />
        <SettingsRow
          title="privacyDeleteTelegramAccount"
          leading={<RowIcon icon="personRemove" />}
          onTap={() => void leadToDeletion(platform)}
        />
        <PageRow icon="timer" title="chatInfoAutoDeleteMessages" page={pageRef("autoDelete", {})} />
      </SettingsSection>
    </SettingsPage>
  );
}

/**
 * A component of its own, so that each rule has its own hooks and an answer for one doesn't wait
 * for the others. Until its settings are known the row has no value, but it can be tapped all the
 * same.
 */
function RuleRow({ icon, title, setting }: (typeof rules)[number]) {
  const { td } = useAccount();
  const navigator = useNavigator();
  const { shown } = useKeptSettings(privacySettings(td, setting));
  return (
    <SettingsRow
      title={title}
      leading={<RowIcon icon={icon} />}
      value={shown && PrivacyVisibilityOption.labelOf(shown.visibility)}
      onTap={() => void navigator.push("privacyRule", { title, setting })}
    />
  );
}

/**
 * Takes a page with its input as one value, so that the two fit each other.
 */
function PageRow({ icon, title, page }: { icon: AppIconName; title: TextKey; page: PageRef }) {
  const navigator = useNavigator();
  // The line is drawn above the row, so this can't be the first row of a section. A row written
  // out by hand between such rows, like the one for deletion, has to bring its own line.
  return (
    <>
      <InsetDivider inset={lineInset} />
      <SettingsRow
        title={title}
        leading={<RowIcon icon={icon} />}
        onTap={() => void navigator.push(page.name, page.input)}
      />
    </>
  );
}

function RowIcon({ icon }: { icon: AppIconName }) {
  return <AppIcon icon={icon} size={22} color="var(--brand)" />;
}

/** Only Telegram itself deletes accounts, on a page of its own. */
async function leadToDeletion({ openExternal, settings }: Platform): Promise<void> {
  // Waits for the answer; if it is no, nothing is opened and the function just ends.
  const isMeant = await confirmDialog({
    title: "privacyDeleteTelegramAccount",
    message: "privacyDeleteTelegramAccountMessage",
    confirmText: "privacyDeleteTelegramAccountOpen",
    destructive: true,
  });
  // The domain comes from the platform's settings, so the address follows whichever one is set
  // there.
  const address = `https://my.${settings.telegramDomain}/delete`;
  // If the address can't be opened, it is shown as a toast, so that the user can still type it
  // into a browser.
  if (isMeant) await openExternal(address).catch(() => showToast(address));
}
