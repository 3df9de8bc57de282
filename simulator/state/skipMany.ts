import type * as td from "../../protocol/generated/td.ts";
import type { World } from "./World.ts";

/** Of more new messages in a supergroup or channel TDLib tells only the last. */
const mostTold = 100;

/** What TDLib tells of all that happened during a break. Before it skips messages, it takes the chat's last one back. */
export function skipMany(
  { chats, readMarks, untoldDrafts }: World,
  updates: readonly td.Update[],
): readonly td.Update[] {
  const arrived = new Map<number, number[]>();
  for (const update of updates) {
    if (update["@type"] !== "updateNewMessage") continue;
    const { chat_id, id } = update.message;
    if (!arrived.get(chat_id)?.push(id)) arrived.set(chat_id, [id]);
  }
  /** By chat: the only message that is told. */
  const last = new Map<number, number>();
  for (const [chatId, ids] of arrived) {
    const chat = chats.get(chatId);
    if (ids.length <= mostTold || !chats.groupOf(chat)) continue;
    last.set(chatId, ids.at(-1)!);
    chat.known.skip(ids[0]!, ids.at(-1)!);
    readMarks.forgetUntold(chat);
    untoldDrafts.forget(chat);
  }
  if (last.size === 0) return updates;
  return updates.flatMap((update): td.Update[] => {
    switch (update["@type"]) {
      case "updateChatLastMessage": {
        const lastId = last.get(update.chat_id);
        return lastId === undefined || lastId === update.last_message?.id ? [update] : [];
      }
      case "updateNewMessage": {
        const { chat_id, id } = update.message;
        const lastId = last.get(chat_id);
        if (lastId === undefined) return [update];
        return lastId === id ? [withdrawal(chats, chat_id), update] : [];
      }
      default:
        return [update];
    }
  });
}

/** Without a last message a chat stands where the user joined it. */
function withdrawal(chats: World["chats"], chat_id: number): td.updateChatLastMessage {
  const chat = chats.get(chat_id);
  const order = (BigInt(chats.groupOf(chat)!.date) << 32n).toString();
  const positions = chats.positions(chat).map((place) => (place.is_pinned ? place : { ...place, order }));
  return { "@type": "updateChatLastMessage", chat_id, positions };
}
