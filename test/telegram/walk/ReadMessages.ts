import type { ReadersEye } from "../../support/ReadersEye.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { isBy, type ServerMessage } from "../world/ServerMessage.ts";
import { albumOf } from "./albumOf.ts";
import { messagesIn, type Place } from "./Place.ts";

/** So long a message was before somebody who may have read it. */
const glance = 50;

/** What the user has really read, on whichever device: what was before their eyes, and what they had done with. */
export class ReadMessages {
  private readonly read = new Set<ServerMessage>();
  /**
   * What somebody has read who saw these words: a post's copy has the same, and an album shows those of one picture. Also
   * by the words that a message had before it was edited.
   */
  private readonly byWords = new Map<string, Set<ServerMessage>>();

  constructor(private readonly accounts: () => readonly TelegramAccount[]) {}

  /** To be called before messages are edited. */
  learnWords(): void {
    for (const { allChats } of this.accounts())
      for (const { messages } of allChats)
        for (const message of messages) this.learn(message, albumOf(message, messages));
  }

  private learn({ text }: ServerMessage, read: readonly ServerMessage[]): void {
    this.byWords.set(text, new Set([...(this.byWords.get(text) ?? []), ...read]));
  }

  /** Takes in what was on a screen so far, which shows this place now. */
  async take(eye: ReadersEye, here: Place | null | undefined): Promise<void> {
    this.learnWords();
    const { strides } = await eye.look();
    for (const message of this.with(await eye.seen(glance))) this.read.add(message);
    if (!here) return;
    const messages = messagesIn(here);
    for (const { words } of strides) {
      const shown = new Set(this.with(words));
      const first = messages.findIndex((message) => shown.has(message));
      const last = messages.findLastIndex((message) => shown.has(message));
      // A quick hand also moves past what no frame showed.
      for (const message of messages.slice(first, last + 1)) this.read.add(message);
    }
  }

  private with(words: readonly string[]): readonly ServerMessage[] {
    return words.flatMap((word) => [...(this.byWords.get(word) ?? [])]);
  }

  /** The user has done with everything that is there, or with what comes before a message of it. */
  finish(place: Pick<Place, "chat" | "thread" | "post">, last = Number.POSITIVE_INFINITY): void {
    for (const message of messagesIn(place)) if (message.id <= last) this.read.add(message);
  }

  /** What counts as read for Telegram. */
  get counted(): readonly ServerMessage[] {
    return this.accounts().flatMap((account) => account.allChats.flatMap((chat) => countedIn(account, chat)));
  }

  /** Those of them that the user can't have read. They are told once. */
  takeUnread(counted: readonly ServerMessage[]): readonly ServerMessage[] {
    const found = counted.filter((message) => !this.read.has(message));
    for (const message of found) this.read.add(message);
    return found;
  }
}

/** Without what the user wrote, and what Telegram itself says. */
function countedIn({ me }: TelegramAccount, chat: ServerChat): readonly ServerMessage[] {
  const { messages, topics, readInbox } = chat;
  return messages.filter((message) => {
    if (isBy(message, me) || message.action) return false;
    const topic = topics.get(chat.topicOf(message));
    return message.id <= Math.max(readInbox, topic?.readInbox ?? 0);
  });
}
