import { readStored } from "../../../platform/readStored.ts";
import { remember } from "../../../platform/remember.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import { conversationKey } from "../conversationKey.ts";

type Kind =
  | "answer"
  | "outbox"
  | "refusedMessages"
  | "strandedDraft"
  | "strandedText"
  | "unsentEdits"
  | "unsentReplies"
  | "unsentPost";

/** What the user did in a chat and Telegram doesn't have yet. */
export class ChatMemory<T extends object> {
  private readonly prefix: string;

  constructor(kind: Kind) {
    this.prefix = `${kind}.`;
  }

  get(td: TdAccount, chatId: number, topicId?: number): T | undefined {
    return readStored(td.preferences, this.prefix + conversationKey(chatId, topicId)) as T | undefined;
  }

  set(td: TdAccount, chatId: number, value: T | undefined, topicId?: number): void {
    const text = value && TdJson.encode(value as never);
    remember(td.preferences, this.prefix + conversationKey(chatId, topicId), text);
  }

  /** The chats and topics in which the user left something. */
  conversationsOf(td: TdAccount): { chatId: number; topicId?: number }[] {
    const keys = td.preferences.keys().filter((key) => key.startsWith(this.prefix));
    return keys.map((key) => {
      const [chatId, topicId] = key.slice(this.prefix.length).split("/").map(Number);
      return { chatId: chatId!, topicId };
    });
  }
}
