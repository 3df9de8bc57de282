import type { Chat } from "../../../protocol/generated/td.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { UnknownSettings } from "../../components/settings/UnknownSettings.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import { groupText } from "../../l10n/groupText.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { type OwnRights, ownRights } from "../../people/ownRights.ts";
import { usePeople } from "../../people/usePeople.ts";
import { BasicSection } from "./BasicSection.tsx";
import { groupPermissions } from "./groupPermissions.ts";
import { joiningRules } from "./joiningRules.ts";
import { MembersSection } from "./MembersSection.tsx";
import { memberPermissions } from "./memberPermissions.ts";
import { Section } from "./Section.tsx";

/** What the administrators of a group or channel can change, as far as the user may. */
export function GroupManagementView({ chatId }: Pages["groupManagement"]["input"]) {
  const { td } = useAccount();
  const { value, isLoading, error, reload } = useLoaded(() =>
    td.query({ "@type": "getChat", chat_id: chatId }),
  );
  const isChannel = usePeople(chatId, (people) => people.isChannel(chatId));
  return (
    <SettingsPage title={groupText("chatInfoManageGroup", isChannel)}>
      {value && <Sections chat={value} />}
      {!value && (isLoading ? <ProgressRing /> : <LoadFailure error={error} onRetry={() => void reload()} />)}
    </SettingsPage>
  );
}

function Sections({ chat }: { chat: Chat }) {
  const { td } = useAccount();
  const { settings: permissions, shown } = useKeptSettings(groupPermissions(td, chat.id));
  const status = usePeople(chat.id, (people) => people.group(chat.id)?.status);
  const rights = ownRights(status, shown ?? chat.permissions);
  const { type } = chat;
  const isSupergroup = type["@type"] === "chatTypeSupergroup";
  return (
    <>
      <BasicSection chat={chat} rights={rights} />
      {isSupergroup && !type.is_channel && (
        <JoinSection chatId={chat.id} supergroupId={type.supergroup_id} rights={rights} />
      )}
      <MembersSection chatId={chat.id} hasEventLog={isSupergroup} rights={rights} />
      <UnknownSettings settings={[permissions]} />
      {shown && !(isSupergroup && type.is_channel) && (
        <Section title="groupManagementPostingPermissions">
          {memberPermissions.map(([permission, title]) => (
            <SettingsSwitchRow
              key={permission}
              title={title}
              value={shown[permission]}
              onChange={(value) => permissions.choose({ [permission]: value })}
              disabled={!rights.canRestrictMembers}
            />
          ))}
        </Section>
      )}
    </>
  );
}

interface JoinSectionProps {
  chatId: number;
  supergroupId: number;
  rights: OwnRights;
}

function JoinSection({ chatId, supergroupId, rights }: JoinSectionProps) {
  const { td } = useAccount();
  const { settings, shown } = useKeptSettings(joiningRules(td, supergroupId));
  const isDiscussion = usePeople(chatId, (people) => {
    const group = people.group(chatId);
    return group?.["@type"] === "supergroup" && group.has_linked_chat;
  });
  if (!shown) return <UnknownSettings settings={[settings]} />;
  const lack = rights.canRestrictMembers ? undefined : "refusedWithoutRights";
  // Everywhere else only members can write.
  const postingHurdle = isDiscussion ? undefined : "groupManagementNeedsChannel";
  // To switch it on, TDLib wants a bot that decides in the administrators' place. What is on can be switched off.
  const approvalHurdle = shown.join_by_request ? undefined : "groupManagementApprovalElsewhere";
  return (
    <Section title="groupManagementJoinSection">
      <SettingsSwitchRow
        title="groupManagementJoinBeforePosting"
        value={shown.join_to_send_messages}
        onChange={(value) => settings.choose({ join_to_send_messages: value })}
        detail={lack ?? postingHurdle}
        disabled={Boolean(lack ?? postingHurdle)}
      />
      <SettingsSwitchRow
        title="groupManagementAdminApprovalRequired"
        value={shown.join_by_request}
        onChange={(value) => settings.choose({ join_by_request: value })}
        detail={lack ?? approvalHurdle}
        disabled={Boolean(lack ?? approvalHurdle)}
      />
    </Section>
  );
}
