import type { chatPermissions } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import { renewChat } from "../../tdlib/renewChat.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** What all members of a group may do. */
export const groupPermissions = perAccount((td: TdAccount, chat_id: number) => {
  return new KeptSettings<chatPermissions>(td, `permissions/${chat_id}`, {
    load: async () => (await td.query({ "@type": "getChat", chat_id })).permissions,
    renew: () => renewChat(td, chat_id),
    send: (_, permissions) => td.query({ "@type": "setChatPermissions", chat_id, permissions }),
    read: (update) =>
      update["@type"] === "updateChatPermissions" && update.chat_id === chat_id
        ? update.permissions
        : undefined,
    onRefused: (error) => showFailure(error, "groupManagementPermissionSetFailed"),
  });
});
