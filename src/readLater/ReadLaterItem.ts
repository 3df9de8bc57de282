import { presentTime } from "../base/presentTime.ts";
import { Reader } from "../base/Reader.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import { previewText } from "../records/previewText.ts";
import { isTdObject, TdJson } from "../tdlib/TdJson.ts";
import type { TdObject } from "../tdlib/TdObject.ts";

/** A message that was put aside. Stored as it is, so its names stay. */
export interface ReadLaterItem {
  readonly chatId: number;
  readonly messageId: number;
  readonly chatTitle: string;
  readonly preview: string;
  /** Of the message: Unix time, seconds. */
  readonly date: number;
  /** Unix time, milliseconds. */
  readonly addedAt: number;
  /** The user has opened it since. */
  readonly read: boolean;
}

const previewLength = 200;

export const ReadLaterItem = {
  fromMessage(chatId: number, chatTitle: string, message: ChatMessage): ReadLaterItem {
    return {
      chatId,
      messageId: message.id,
      chatTitle,
      preview: previewText(message, { longest: previewLength }),
      date: message.date,
      addedAt: presentTime(),
      read: false,
    };
  },

  /** Undefined for what isn't an entry. */
  fromJson(stored: TdObject): ReadLaterItem | undefined {
    const number = (key: string) =>
      typeof stored[key] === "number" ? TdJson.integer(stored, key) : undefined;
    const text = (key: string) => (typeof stored[key] === "string" ? stored[key].trim() : "");
    const chatId = number("chatId");
    const messageId = number("messageId");
    if (chatId === undefined || messageId === undefined) return undefined;
    return {
      chatId,
      messageId,
      chatTitle: text("chatTitle"),
      preview: text("preview"),
      date: number("date") ?? 0,
      addedAt: number("addedAt") ?? 0,
      read: stored.read === true,
    };
  },

  /** The latest first, without what isn't an entry. Fails for what is no list. */
  listOf(stored: unknown = []): ReadLaterItem[] {
    return Reader.list((entry) => entry)(stored)
      .flatMap((entry) => (isTdObject(entry) ? (ReadLaterItem.fromJson(entry) ?? []) : []))
      .sort((a, b) => b.addedAt - a.addedAt);
  },

  key(item: ReadLaterItem): string {
    return `${item.chatId}:${item.messageId}`;
  },
};
