import type { supergroup } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptText } from "../../tdlib/choices/KeptText.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import { renewChat } from "../../tdlib/renewChat.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** What a group or channel is called. */
export const groupTitle = perAccount(
  (td: TdAccount, chat_id: number) =>
    new KeptText(td, `title/${chat_id}`, {
      load: async () => ({ text: (await td.query({ "@type": "getChat", chat_id })).title }),
      renew: () => renewChat(td, chat_id),
      send: (_, { text }) => td.query({ "@type": "setChatTitle", chat_id, title: text }),
      read: (update) =>
        update["@type"] === "updateChatTitle" && update.chat_id === chat_id
          ? { text: update.title }
          : undefined,
      onRefused: (error) => showFailure(error, "groupManagementEditFailed"),
    }),
);

/** The public name of a channel or a group of the new kind; empty for none. */
export const groupUsername = perAccount((td: TdAccount, chat_id: number, supergroup_id: number) => {
  const nameOf = ({ usernames }: supergroup) => ({ text: usernames?.editable_username ?? "" });
  return new KeptText(td, `username/${chat_id}/${supergroup_id}`, {
    load: async () => nameOf(await td.query({ "@type": "getSupergroup", supergroup_id })),
    renew: () => renewChat(td, chat_id),
    send: (_, { text }) => td.query({ "@type": "setSupergroupUsername", supergroup_id, username: text }),
    read: (update) =>
      update["@type"] === "updateSupergroup" && update.supergroup.id === supergroup_id
        ? nameOf(update.supergroup)
        : undefined,
    onRefused: (error) => showFailure(error, "groupManagementUsernameUnavailableOrForbidden"),
  });
});
