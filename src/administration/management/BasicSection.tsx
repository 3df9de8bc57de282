import type { Chat } from "../../../protocol/generated/td.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { SettingsRow } from "../../components/settings/SettingsRow.tsx";
import { useSaving } from "../../components/settings/useSaving.ts";
import { groupText } from "../../l10n/groupText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTextEdit } from "../../navigation/useTextEdit.ts";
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

  const edit = useTextEdit();
  const { save, isSaving } = useSaving<"title" | "username">();
  const editTitle = async () => {
    if (!rights.canChangeInfo) return showToast("groupManagementNoEditInfoPermission");
    await edit({ title: nameLabel, text: title, maxLength: 128 }, async (next) => {
      if (!next) return true;
      const request = { "@type": "setChatTitle", chat_id: chat.id, title: next } as const;
      return save("title", () => td.query(request), "groupManagementEditFailed");
    });
  };
  const editUsername = () =>
    edit(
      {
        title: "groupManagementPublicUsername",
        text: username,
        prefix: "@",
        maxLength: 32,
        isVerbatim: true,
      },
      (next) => {
        const request = {
          "@type": "setSupergroupUsername",
          supergroup_id: supergroupId,
          username: next,
        } as const;
        return save("username", () => td.query(request), "groupManagementUsernameUnavailableOrForbidden");
      },
    );
  return (
    <Section title="groupManagementBasicSection">
      <SettingsRow
        title={nameLabel}
        value={title}
        isBusy={isSaving("title")}
        onTap={() => void editTitle()}
      />
      {supergroupId !== 0 && (
        <SettingsRow
          title="groupManagementPublicUsername"
          value={username ? `@${username}` : "groupManagementNotSet"}
          isBusy={isSaving("username")}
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
