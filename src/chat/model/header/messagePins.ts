import { allTold } from "../../../tdlib/choices/allTold.ts";
import { orDone } from "../../../tdlib/choices/orDone.ts";
import { PendingChoices } from "../../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/** Which messages of a chat are to be pinned for everybody, or not any more, until Telegram knows it. */
export const messagePins = perAccount((td: TdAccount, chat_id: number) => {
  const tell = (message_id: number, isPinned: boolean) => {
    const message = { chat_id, message_id };
    const request = isPinned
      ? td.query({ "@type": "pinChatMessage", ...message, disable_notification: true, only_for_self: false })
      : td.query({ "@type": "unpinChatMessage", ...message });
    const isSo = async () => (await td.query({ "@type": "getMessage", ...message })).is_pinned === isPinned;
    return orDone(request, isSo);
  };
  return new PendingChoices<Record<number, boolean>>(td, `messagePins/${chat_id}`, (pins) =>
    allTold(Object.entries(pins).map(([id, isPinned = false]) => tell(Number(id), isPinned))),
  );
});
