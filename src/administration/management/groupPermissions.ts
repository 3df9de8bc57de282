import type { chatPermissions } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** What all members of a group may do. */
export const groupPermissions = perAccount((td: TdAccount, chat_id: number) => {
  const load = async () => (await td.query({ "@type": "getChat", chat_id })).permissions;
  return new KeptSettings<chatPermissions>(td, `permissions/${chat_id}`, {
    load,
    send: async (change) =>
      td.query({ "@type": "setChatPermissions", chat_id, permissions: { ...(await load()), ...change } }),
    read: (update) =>
      update["@type"] === "updateChatPermissions" && update.chat_id === chat_id
        ? update.permissions
        : undefined,
    onRefused: (error) => showFailure(error, "groupManagementPermissionSetFailed"),
  });
});
