import type { Disposable } from "../../base/Disposable.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

export interface OpenVanishing extends Disposable {
  /** The user has it before them: its time begins. */
  seen(): void;
}

/** Follows a message that is open and vanishes once it was seen, until `dispose`. */
export function openVanishing(
  td: Pick<TdAccount, "ask" | "updates">,
  { id: message_id, chatId: chat_id, isSeenOnce }: ChatMessage,
  onOver: () => void,
): OpenVanishing {
  let wasSeen = false;
  const subscription = td.updates.listen((update) => {
    if (!("chat_id" in update) || update.chat_id !== chat_id) return;
    if (update["@type"] === "updateDeleteMessages") {
      if (!update.from_cache && update.message_ids.includes(message_id)) onOver();
    } else if (
      update["@type"] === "updateMessageContent" &&
      update.message_id === message_id &&
      !("is_secret" in update.new_content)
    ) {
      // What may be seen once is gone as soon as Telegram hears of it, and may be looked at until it is closed.
      if (!isSeenOnce || !wasSeen) onOver();
    }
  });
  return {
    seen: () => {
      if (wasSeen) return;
      wasSeen = true;
      void td.ask({ "@type": "openMessageContent", chat_id, message_id });
    },
    dispose: () => subscription.dispose(),
  };
}
