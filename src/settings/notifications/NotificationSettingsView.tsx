/*
 * Shows for private chats, groups and channels whether messages are announced, with a preview and
 * with a sound. Each kind has its own kept settings; a switch passes only the changed field to
 * them, and the value shown is read back from them. One card holds the main switches of all known
 * kinds, and below it each known kind has a section of its own. The sound takes a detour through
 * switchSound, which keeps the former sound for when it is switched on again.
 */
import { Fragment } from "react";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { InsetDivider } from "../../components/settings/InsetDivider.tsx";
import { SettingsBadge } from "../../components/settings/SettingsBadge.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSection } from "../../components/settings/SettingsSection.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { UnknownSettings } from "../../components/settings/UnknownSettings.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useAccount } from "../../models/useAccount.ts";
import { NotificationSound } from "../../records/NotificationSound.ts";
import type { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { type ScopeNotices, scopeSettings } from "./scopeSettings.ts";
import { switchSound } from "./switchSound.ts";

interface Scope {
  readonly settings: KeptSettings<ScopeNotices>;
  /**
   * Undefined as long as the settings of this kind aren't known.
   */
  readonly shown: ScopeNotices | undefined;
  /**
   * More than a heading: it is the React key and also part of the preference key under which
   * switchSound keeps the silenced sound. With another title here, a sound kept earlier would no
   * longer be found.
   */
  readonly title: TextKey;
  readonly icon: AppIconName;
  readonly color: string;
}

/**
 * Shared by the dividers of the card and the sections, so that their lines begin at the same
 * place.
 */
const lineInset = 56;

/** Whether and how the user is told of messages, for each kind of chat. */
export function NotificationSettingsView() {
  const { td } = useAccount();
  // Three separate calls and not a loop over a list that may vary, since React needs the same
  // hooks in the same order at each render.
  const people = useKeptSettings(scopeSettings(td, "notificationSettingsScopePrivateChats"));
  const groups = useKeptSettings(scopeSettings(td, "notificationSettingsScopeGroupChats"));
  const channels = useKeptSettings(scopeSettings(td, "notificationSettingsScopeChannelChats"));
  // The spread brings in the settings and their shown value; the rest is fixed per kind. The order
  // here is the order on the page.
  const scopes: readonly Scope[] = [
    { ...people, title: "notificationPrivateMessages", icon: "personSolid", color: "#2a8fc7" },
    { ...groups, title: "notificationGroupMessages", icon: "peopleSolid", color: "#2f9e4f" },
    { ...channels, title: "topicChatChannelMessages", icon: "channelSolid", color: "#d9730d" },
  ];
  // Kinds without a value are left out of the card and the sections alike, which is why "shown!"
  // holds in both. The first known kind has index 0 and so no line above it, even if private chats
  // are the ones missing. The list at the bottom of the page gets the settings of all three, known
  // or not.
  const known = scopes.filter(({ shown }) => shown);
  return (
    <SettingsPage title="notificationTitle">
      {known.length > 0 && (
        <SettingsCard>
          {known.map(({ settings, shown, title, icon, color }, index) => (
            <Fragment key={title}>
              {index > 0 && <InsetDivider inset={lineInset} />}
              <SettingsSwitchRow
                title={title}
                leading={<SettingsBadge icon={icon} color={color} />}
                value={!shown!.isMuted}
                onChange={(isOn) => settings.choose({ isMuted: !isOn })}
              />
            </Fragment>
          ))}
        </SettingsCard>
      )}
      {known.map(({ settings, shown, title }) => (
        <SettingsSection key={title} title={title}>
          <SettingsSwitchRow
            title="notificationPreview"
            leading={<SettingsBadge icon="eye" color="#7a5af0" />}
            value={shown!.show_preview}
            onChange={(show_preview) => settings.choose({ show_preview })}
          />
          <InsetDivider inset={lineInset} />
          <SettingsSwitchRow
            title="notificationSound"
            leading={<SettingsBadge icon="speakerSolid" color="#d6455d" />}
            value={shown!.sound_id !== NotificationSound.none}
            onChange={(isOn) => switchSound(isOn, settings, title, td)}
          />
        </SettingsSection>
      ))}
      <UnknownSettings settings={scopes.map(({ settings }) => settings)} />
    </SettingsPage>
  );
}
