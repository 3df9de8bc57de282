/*
 * Registers one broadcast channel whose history is described by functions of an index, not by a
 * prepared list. The message store receives that description and can ask how many posts there are,
 * which id a position has, how many posts lie below an id, and what a post contains. Ids, dates,
 * scenes and file names all derive from the same zero-based index, so these answers have to agree
 * with each other.
 */
import type * as td from "../../protocol/generated/td.ts";
import { photoOf } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import { Chat, messageIdOf, supergroupChatId } from "../state/Chat.ts";
import { MessageStore } from "../state/MessageStore.ts";
import { memberOf, ownerStatus } from "../state/members.ts";
import { newSupergroup } from "../state/newSupergroup.ts";
import { blankChat } from "../state/openPrivateChat.ts";
import type { World } from "../state/World.ts";
import { plainText } from "../text/plainText.ts";
import { fromChat, message } from "./message.ts";

const id = 1_699_000_001;
/**
 * Fifteen scenes serve any count by wrapping round: index 15 shows the aurora again, but with seed
 * 15 and the name diary-15.
 */
const scenes =
  "aurora beach bicycle books bread cat city coffee dog flowers forest harbour lake snow tram".split(" ");
const pause = 3 * 3600;

/** A channel of nothing but photos, each of them a file of its own. */
export function addPhotoDiary(world: World, count: number): void {
  const end = world.now() - 600;
  const chatId = supergroupChatId(id);
  const past = {
    count,
    idAt: (index: number) => messageIdOf(index + 1),
    // Inverse of idAt, for ids that are no post's own too. The id of the third post gives 3 - 1 =
    // 2 posts below it, and one slightly higher gives 3. Id 0 would give -1, hence the clamp to 0
    // and count.
    countBelow: (messageId: number) =>
      Math.max(0, Math.min(count, Math.ceil(messageId / messageIdOf(1)) - 1)),
    at: (index: number) =>
      message({
        id: messageIdOf(index + 1),
        chat_id: chatId,
        sender_id: fromChat(chatId),
        date: end - (count - 1 - index) * pause,
        is_channel_post: true,
        is_outgoing: false,
        content: make<td.messagePhoto>({
          "@type": "messagePhoto",
          photo: photoOf(world.files, scenes[index % scenes.length]!, index, `diary-${index}`),
          caption: plainText(""),
        }),
      }),
  };
  // Created one pause before the oldest post: with three posts the first is six hours before end
  // and the channel nine.
  world.chats.supergroups.set(
    id,
    newSupergroup({
      id,
      date: end - count * pause,
      status: ownerStatus,
      member_count: 1,
      is_channel: true,
    }),
  );
  const chat = new Chat(
    blankChat({
      id: chatId,
      type: { "@type": "chatTypeSupergroup", supergroup_id: id, is_channel: true },
      title: "Photo diary",
      last_read_inbox_message_id: messageIdOf(count),
    }),
    new MessageStore(past),
  );
  // The owner joins at the channel's creation date, and the count of 1 matches member_count above.
  chat.members = { count: 1, list: [memberOf(world.users.me, ownerStatus, end - count * pause)] };
  chat.keepLocal(100);
  world.chats.add(chat);
}
