/*
 * Draws the rows for a chat's name, public username and invite link QR code. Name and username
 * each come from a kept setting, which is both shown in the row and handed to the text editor, so
 * the two work on the same value. Who may edit is decided here from the rights passed in.
 */
import type { Chat } from "../../../protocol/generated/td.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { useKeptSettings } from "../../components/settings/useKeptSettings.ts";
import { groupText } from "../../l10n/groupText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTextEdit } from "../../navigation/useTextEdit.ts";
import type { OwnRights } from "../../people/ownRights.ts";
import { usePeople } from "../../people/usePeople.ts";
import { groupTitle, groupUsername } from "./groupNames.ts";
import { Section } from "./Section.tsx";

/** Name, public username and invite link. */
export function BasicSection({ chat, rights }: { chat: Chat; rights: OwnRights }) {
  const navigator = useNavigator();
  const { td } = useAccount();
  const kept = groupTitle(td, chat.id);
  const { shown, isWaiting } = useKeptSettings(kept);
  // The chat's own title stands in until the kept one is there. An empty kept text would still be
  // shown, as only a missing one falls back.
  const title = shown?.text ?? chat.title;
  const isChannel = usePeople(chat.id, (people) => people.isChannel(chat.id));
  const nameLabel = groupText("groupManagementGroupName", isChannel);
  const edit = useTextEdit();
  const editTitle = () => {
    // The row stays tappable without the right, and the tap explains why nothing opens.
    if (!rights.canChangeInfo) return showToast(groupText("groupManagementNoEditInfoPermission", isChannel));
    void edit(kept, { title: nameLabel, maxLength: 128, isRequired: true });
  };
  return (
    <Section title="groupManagementBasicSection">
      <SettingsRow title={nameLabel} value={title} isWaiting={isWaiting} onTap={editTitle} />
      {chat.type["@type"] === "chatTypeSupergroup" && (
        <UsernameRow chatId={chat.id} supergroupId={chat.type.supergroup_id} isOwner={rights.isOwner} />
      )}
      <SettingsRow
        title="groupManagementInviteLinkQr"
        onTap={() => void navigator.push("qrCode", { name: title, chatId: chat.id })}
      />
    </Section>
  );
}

interface UsernameRowProps {
  chatId: number;
  /**
   * TDLib's id of the supergroup itself, which differs from the chat's id; the two can't be
   * swapped.
   */
  supergroupId: number;
  isOwner: boolean;
}

/**
 * Shown for supergroups and channels only, since a basic group has no supergroup id to pass.
 * Anyone but the owner sees the username without being able to open the editor.
 */
function UsernameRow({ chatId, supergroupId, isOwner }: UsernameRowProps) {
  const { td } = useAccount();
  const kept = groupUsername(td, chatId, supergroupId);
  const { shown, isWaiting } = useKeptSettings(kept);
  const edit = useTextEdit();
  const title = "groupManagementPublicUsername";
  return (
    <SettingsRow
      title={title}
      value={shown && (shown.text ? `@${shown.text}` : "groupManagementNotSet")}
      isWaiting={isWaiting}
      chevron={isOwner}
      disabled={!isOwner}
      onTap={() => void edit(kept, { title, prefix: "@", maxLength: 32, isVerbatim: true })}
    />
  );
}
