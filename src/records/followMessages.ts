import type { BroadcastView } from "../base/Broadcast.ts";
import type { Disposable } from "../base/Disposable.ts";
import { handle, type TdHandlers } from "../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../tdlib/TdUpdate.ts";
import type { ChatMessage } from "./ChatMessage.ts";
import { messageChanges } from "./messageChanges.ts";

/** Gives messages as they are now, without deleted ones; the same list if nothing has changed there. */
export type Renew = (messages: readonly ChatMessage[]) => readonly ChatMessage[];

/** For lists of messages that were found: nobody sees there what others have changed or deleted. */
export function followMessages(
  updates: BroadcastView<TdUpdate>,
  onChange: (renew: Renew) => void,
): Disposable {
  const tell = (
    chatId: number,
    ids: readonly number[],
    change: (message: ChatMessage) => readonly ChatMessage[],
  ) => {
    const isMeant = (message: ChatMessage) => message.chatId === chatId && ids.includes(message.id);
    onChange((messages) =>
      messages.some(isMeant)
        ? messages.flatMap((message) => (isMeant(message) ? change(message) : [message]))
        : messages,
    );
  };
  const handlers: TdHandlers<TdUpdate> = {
    updateDeleteMessages: ({ chat_id, message_ids, from_cache }) => {
      if (!from_cache) tell(chat_id, message_ids, () => []);
    },
    ...messageChanges((chatId, id, change) => tell(chatId, [id], (message) => [change(message)])),
  };
  return updates.listen((update) => handle(handlers, update));
}
