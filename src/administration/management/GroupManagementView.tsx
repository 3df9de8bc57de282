import { useEffect, useState } from "react";
import type { Chat } from "../../../protocol/generated/td.ts";
import { sameData } from "../../base/sameData.ts";
import { useLoaded } from "../../base/useLoaded.ts";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import { SettingsSwitchRow } from "../../components/settings/SettingsSwitchRow.tsx";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { type OwnRights, ownRights } from "../../people/ownRights.ts";
import { usePeople } from "../../people/usePeople.ts";
import { BasicSection } from "./BasicSection.tsx";
import { GroupManagement } from "./GroupManagement.ts";
import { MembersSection } from "./MembersSection.tsx";
import { memberPermissions } from "./memberPermissions.ts";
import { Section } from "./Section.tsx";

/** What the administrators of a group or channel can change, as far as the user may. */
export function GroupManagementView({ chatId }: Pages["groupManagement"]["input"]) {
  const { td } = useAccount();
  const { value, isLoading, reload } = useLoaded(() => td.query({ "@type": "getChat", chat_id: chatId }));
  return (
    <SettingsPage title="chatInfoManageGroup">
      {value && <Sections chat={value} />}
      {!value && (isLoading ? <ProgressRing /> : <LoadFailure onRetry={() => void reload()} />)}
    </SettingsPage>
  );
}

function Sections({ chat }: { chat: Chat }) {
  const account = useAccount();
  const [management] = useState(() => new GroupManagement(account, chat));
  useEffect(() => () => management.dispose(), [management]);
  const status = usePeople(chat.id, (people) => people.group(chat.id)?.status);
  const mayMembersChangeInfo = useSelector(
    management.permissions,
    (permissions) => permissions.shown.can_change_info,
  );
  const rights = ownRights(status, { can_change_info: mayMembersChangeInfo });
  const isChannel = chat.type["@type"] === "chatTypeSupergroup" && chat.type.is_channel;
  const isSupergroup = chat.type["@type"] === "chatTypeSupergroup";
  return (
    <>
      <BasicSection chat={chat} rights={rights} />
      {isSupergroup && <JoinSection management={management} rights={rights} />}
      <MembersSection chatId={chat.id} hasEventLog={isSupergroup} rights={rights} />
      {!isChannel && <PermissionsSection management={management} rights={rights} />}
    </>
  );
}

interface SwitchesProps {
  management: GroupManagement;
  rights: OwnRights;
}

function JoinSection({ management, rights }: SwitchesProps) {
  const { joinToSend, joinByRequest } = management;
  const disabled = !rights.canRestrictMembers;
  return (
    <Section title="groupManagementJoinSection">
      <SettingsSwitchRow
        title="groupManagementJoinBeforePosting"
        value={useSelector(joinToSend, ({ shown }) => shown.join_to_send_messages)}
        onChange={(value) => joinToSend.choose({ join_to_send_messages: value })}
        disabled={disabled}
      />
      <SettingsSwitchRow
        title="groupManagementAdminApprovalRequired"
        value={useSelector(joinByRequest, ({ shown }) => shown.join_by_request)}
        onChange={(value) => joinByRequest.choose({ join_by_request: value })}
        disabled={disabled}
      />
    </Section>
  );
}

function PermissionsSection({ management: { permissions }, rights }: SwitchesProps) {
  const shown = useSelector(permissions, (settings) => settings.shown, sameData);
  return (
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
  );
}
