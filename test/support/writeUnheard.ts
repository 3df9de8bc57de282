import { arrive } from "../../simulator/state/arrive.ts";
import type { World } from "../../simulator/state/World.ts";
import { plainText } from "../../simulator/text/plainText.ts";
import { fromUser } from "../../simulator/world/message.ts";

/** Somebody writes in a group while the program has no line: it hears of that once the line is back. */
export function writeUnheard(world: World, chatId: number, texts: readonly string[], topicId?: number): void {
  const chat = world.chats.get(chatId);
  const me = JSON.stringify(fromUser(world.users.me));
  const { member_id: sender_id } = chat.members.list.find((one) => JSON.stringify(one.member_id) !== me)!;
  const topic_id = topicId && ({ "@type": "messageTopicForum", forum_topic_id: topicId } as const);
  for (const text of texts) {
    const content = { "@type": "messageText", text: plainText(text) } as const;
    world.missed.push(() => arrive(world, chat, { sender_id, content, ...(topic_id && { topic_id }) }));
  }
}
