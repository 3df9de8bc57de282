import type { Chat } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { groupText } from "../../l10n/groupText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { OwnRights } from "../../people/ownRights.ts";
import { usePeople } from "../../people/usePeople.ts";
import { Section } from "./Section.tsx";

/** Name, public username and invite link: they change here once Telegram took them. */
export function BasicSection({ chat, rights }: { chat: Chat; rights: OwnRights }) {
  const navigator = useNavigator();
  const { td } = useAccount();
  const title = usePeople(chat.id, (people) => people.chat(chat.id)?.name ?? chat.title);
  const username = usePeople(chat.id, (people) => {
    const group = people.group(chat.id);
    return (group?.["@type"] === "supergroup" && group.usernames?.editable_username) || "";
  });
  const nameLabel = groupText(
    "groupManagementGroupName",
    usePeople(chat.id, (people) => people.isChannel(chat.id)),
  );
  const supergroupId = chat.type["@type"] === "chatTypeSupergroup" ? chat.type.supergroup_id : 0;

  const editTitle = async () => {
    if (!rights.canChangeInfo) return showToast("groupManagementNoEditInfoPermission");
    const next = await navigator.push("editField", {
      title: nameLabel,
      text: title,
      maxLength: 128,
    });
    if (!next || next === title) return;
    try {
      await td.query({ "@type": "setChatTitle", chat_id: chat.id, title: next });
    } catch (error) {
      showFailure(error, "groupManagementEditFailed");
    }
  };
  const editUsername = async () => {
    const next = await navigator.push("editField", {
      title: "groupManagementPublicUsername",
      text: username,
      prefix: "@",
      maxLength: 32,
      isVerbatim: true,
    });
    if (next === undefined || next === username) return;
    try {
      await td.query({ "@type": "setSupergroupUsername", supergroup_id: supergroupId, username: next });
    } catch (error) {
      showFailure(error, "groupManagementUsernameUnavailableOrForbidden");
    }
  };
  return (
    <Section title="groupManagementBasicSection">
      <SettingsRow title={nameLabel} value={title} onTap={() => void editTitle()} />
      {supergroupId !== 0 && (
        <SettingsRow
          title="groupManagementPublicUsername"
          value={username ? `@${username}` : "groupManagementNotSet"}
          chevron={rights.isOwner}
          disabled={!rights.isOwner}
          onTap={() => void editUsername()}
        />
      )}
      <SettingsRow
        title="groupManagementInviteLinkQr"
        onTap={() => void navigator.push("qrCode", { name: title, chatId: chat.id })}
      />
    </Section>
  );
}
