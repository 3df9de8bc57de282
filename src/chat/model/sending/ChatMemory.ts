import { reportError } from "../../../base/reportError.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import { placeOf } from "../placeOf.ts";

const kinds = [
  "refusedMessages",
  "strandedDraft",
  "strandedText",
  "unsentEdits",
  "unsentReplies",
  "unsentPost",
] as const;

/**
 * What the user did in a chat and Telegram doesn't have yet. Telegram's library and the host may be gone when it
 * has to be kept, so it waits in the browser's own storage.
 */
export class ChatMemory<T extends object> {
  constructor(private readonly kind: (typeof kinds)[number]) {}

  get(userId: number, chatId: number, topicId?: number): T | undefined {
    const text = globalThis.localStorage?.getItem(this.key(userId, placeOf(chatId, topicId)));
    return text ? JSON.parse(text) : undefined;
  }

  set(userId: number, chatId: number, value: T | undefined, topicId?: number): void {
    if (userId === 0) return;
    const key = this.key(userId, placeOf(chatId, topicId));
    try {
      if (value === undefined) globalThis.localStorage?.removeItem(key);
      else globalThis.localStorage?.setItem(key, TdJson.encode(value as never));
    } catch (error) {
      reportError(error);
    }
  }

  /** The chats and topics in which the user left something. */
  placesOf(userId: number): { chatId: number; topicId?: number }[] {
    const start = this.key(userId, "");
    return keysFrom(start).map((key) => {
      const [chatId, topicId] = key.slice(start.length).split("/").map(Number);
      return { chatId: chatId!, topicId };
    });
  }

  static get isEmpty(): boolean {
    return !kinds.some((kind) => keysFrom(`${kind}:`).length > 0);
  }

  /** The account was logged out: nothing of its chats stays here. */
  static forget(userId: number): void {
    for (const kind of kinds) for (const key of keysFrom(`${kind}:${userId}:`)) localStorage.removeItem(key);
  }

  private key(userId: number, place: string): string {
    return `${this.kind}:${userId}:${place}`;
  }
}

function keysFrom(start: string): string[] {
  return Object.keys(globalThis.localStorage ?? {}).filter((key) => key.startsWith(start));
}
