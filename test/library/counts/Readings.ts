import type { TelegramAccount } from "../../telegram/TelegramAccount.ts";
import type { ServerChat } from "../../telegram/world/ServerChat.ts";
import { isBy, type ServerMessage } from "../../telegram/world/ServerMessage.ts";
import type { ServerTopic } from "../../telegram/world/ServerTopic.ts";

/** A chat, or one topic of a forum. */
export interface Place {
  readonly chat: ServerChat;
  readonly topic?: ServerTopic;
}

/**
 * Where the user read a message: on another device; here, where Telegram has to hear of it, or may, or mustn't.
 */
export type Reading = "elsewhere" | "openly" | "perhaps openly" | "secretly";

/** Every message that the user has read. What others wrote besides is unread, and nothing else. */
export class Readings {
  private readonly readings = new Map<ServerMessage, Reading>();

  constructor(private readonly account: TelegramAccount) {}

  /** What others wrote there, the oldest first. */
  private written({ chat, topic }: Place): readonly ServerMessage[] {
    const messages = topic ? chat.thread(topic.id) : chat.messages;
    return messages.filter((message) => !isBy(message, this.account.me));
  }

  unread(place: Place): readonly ServerMessage[] {
    return this.written(place).filter((message) => !this.readings.has(message));
  }

  /** Up to this message, or to the end. */
  read(place: Place, reading: Reading, last = Number.POSITIVE_INFINITY): void {
    for (const message of this.written(place)) {
      const before = this.readings.get(message);
      // What Telegram knows is no secret any more.
      const isNews = !before || reading === "elsewhere" || (before === "secretly" && reading !== before);
      if (message.id <= last && isNews) this.readings.set(message, reading);
    }
  }

  /** Telegram hears what was read there in secret. */
  confess(place: Place, reading: Reading): void {
    for (const message of this.written(place))
      if (this.readings.get(message) === "secretly") this.readings.set(message, reading);
  }

  /** What Telegram itself has unread, but for what was read here. */
  unreadWithoutTopics(forum: ServerChat): readonly ServerMessage[] {
    const isKnown = (reading?: Reading) => reading !== undefined && reading !== "elsewhere";
    return this.account.unreadIn(forum).filter((message) => !isKnown(this.readings.get(message)));
  }

  /** Where Telegram knows more or less than it should. */
  compareMarks(place: Place): readonly string[] {
    const { chat, topic } = place;
    const { readInbox } = topic ?? chat;
    const written = this.written(place);
    const wrong = (what: string, isRead: boolean, ...readings: readonly (Reading | undefined)[]) => {
      const some = written.filter(
        (message) => message.id <= readInbox === isRead && readings.includes(this.readings.get(message)),
      );
      return some.length > 0 ? [`${what}: ${some.map(({ text }) => text).join()}`] : [];
    };
    return [
      ...wrong("Telegram takes for read what nobody read", true, undefined),
      ...wrong("Telegram knows what was read in secret", true, "secretly"),
      // The mark of a forum stays behind those of its topics.
      ...(chat.info.isForum && !topic
        ? []
        : wrong("Telegram doesn't know as read", false, "openly", "elsewhere")),
    ];
  }
}
