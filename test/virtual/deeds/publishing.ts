import { deliver } from "../../../src/chat/model/outbox/deliver.ts";
import type { Walk } from "../Walk.ts";
import type { Deed } from "./Deed.ts";
import { commented, ownChannel } from "./places.ts";

/** Writes on a sheet of its own, which keeps the words until Telegram has them or refuses. */
async function publish(walk: Walk, title: string, threadId?: number): Promise<void> {
  const { place, words, time } = walk;
  const to = { title, user: place.user };
  const word = words.add(to, time.now);
  walk.note(`publishes ${word.text} in ${title}`);
  walk.markSent(word.text);
  const text = { "@type": "formattedText", text: word.text, entities: [] } as const;
  const content = { "@type": "inputMessageText", text } as const;
  const chatId = walk.chatAt(to).id;
  try {
    const { arrived } = await deliver(walk.accountAt(to), chatId, [content], 0, { threadId });
    await arrived;
  } catch {
    word.mayBeGone = true;
  }
}

function comment(walk: Walk): void {
  const [post] = walk.chatAt({ title: commented, user: walk.place.user }).messages.forwards(0);
  void publish(walk, commented, post!.id);
}

export const publishing: readonly Deed[] = [
  { name: "post", often: 3, act: (walk) => void publish(walk, ownChannel) },
  { name: "comment", often: 3, act: comment },
];
