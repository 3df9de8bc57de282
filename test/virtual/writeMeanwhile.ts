import { arrive } from "../../simulator/state/arrive.ts";
import type { Chat } from "../../simulator/state/Chat.ts";
import { plainText } from "../../simulator/text/plainText.ts";
import { fromChat, fromUser } from "../../simulator/world/message.ts";
import type { Machine } from "./Machine.ts";

/** Others write until the program runs again: the next library hears of it at once. */
export function writeMeanwhile({ world }: Machine, chat: Chat, count: number): void {
  const isChannel = world.chats.groupOf(chat)?.is_channel;
  const sender_id = isChannel ? fromChat(chat.id) : fromUser(world.users.me + 1);
  const content = { "@type": "messageText", text: plainText("Hello") } as const;
  for (let written = 0; written < count; written++)
    world.missed.push(() => arrive(world, chat, { sender_id, content }));
}
