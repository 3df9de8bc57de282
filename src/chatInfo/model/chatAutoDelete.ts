import { showFailure } from "../../components/overlay/showFailure.ts";
import { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** After how many seconds messages of a chat vanish; 0 for never. */
export const chatAutoDelete = perAccount(
  (td: TdAccount, chat_id: number) =>
    new KeptSettings<{ seconds: number }>(td, `chatAutoDelete/${chat_id}`, {
      load: async () => ({
        seconds: (await td.query({ "@type": "getChat", chat_id })).message_auto_delete_time,
      }),
      send: (_, { seconds }) =>
        td.query({ "@type": "setChatMessageAutoDeleteTime", chat_id, message_auto_delete_time: seconds }),
      read: (update) =>
        update["@type"] === "updateChatMessageAutoDeleteTime" && update.chat_id === chat_id
          ? { seconds: update.message_auto_delete_time }
          : undefined,
      onRefused: showFailure,
    }),
);
