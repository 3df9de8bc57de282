import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { groupText } from "../../l10n/groupText.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { OwnRights } from "../../people/ownRights.ts";
import { usePeople } from "../../people/usePeople.ts";
import { Section } from "./Section.tsx";

interface MembersSectionProps {
  chatId: number;
  /** Telegram keeps none for groups of the old kind. */
  hasEventLog: boolean;
  rights: OwnRights;
}

export function MembersSection({ chatId, hasEventLog, rights }: MembersSectionProps) {
  const navigator = useNavigator();
  const isChannel = usePeople(chatId, (people) => people.isChannel(chatId));
  const openMembers = () => void navigator.push("chatMembers", { chatId });
  return (
    <Section title="groupManagementMembersSection">
      <SettingsRow title="groupManagementMembers" onTap={openMembers} />
      <SettingsRow
        title="groupManagementLogAdmin"
        value={rights.canPromoteMembers ? "groupManagementEditable" : "groupManagementReadOnly"}
        onTap={openMembers}
      />
      {hasEventLog && rights.canManageChat && (
        <SettingsRow
          title={groupText("groupManagementLogTitle", isChannel)}
          onTap={() => void navigator.push("eventLog", { chatId })}
        />
      )}
    </Section>
  );
}
