import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** After how long messages of a chat shall vanish, until Telegram knows it. */
export const autoDeleteChoice = perAccount(
  (td: TdAccount, chat_id: number) =>
    new PendingChoices<{ seconds: number }>(td, `chatAutoDelete/${chat_id}`, ({ seconds }) =>
      td.query({ "@type": "setChatMessageAutoDeleteTime", chat_id, message_auto_delete_time: seconds }),
    ),
);
