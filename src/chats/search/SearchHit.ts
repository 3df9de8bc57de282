import type { Person } from "../../people/Person.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";

export interface ChatHit {
  readonly kind: "chat";
  readonly key: string;
  readonly chat: ChatSummary;
}

interface UserHit {
  readonly kind: "user";
  readonly key: string;
  readonly user: Person;
}

interface MessageHit {
  readonly kind: "message";
  readonly key: string;
  readonly message: ChatMessage;
}

/** All archived chats, which have one row in the list. */
interface ArchiveHit {
  readonly kind: "archive";
  readonly key: "archive";
}

export type SearchHit = ChatHit | UserHit | MessageHit | ArchiveHit;

export const SearchHit = {
  archive: { kind: "archive", key: "archive" } satisfies ArchiveHit,

  chat: (chat: ChatSummary): ChatHit => ({ kind: "chat", key: `chat ${chat.chatId}`, chat }),

  user: (user: Person): UserHit => ({ kind: "user", key: `user ${user.id}`, user }),

  message: (message: ChatMessage): MessageHit => ({
    kind: "message",
    key: `${message.chatId}:${message.id}`,
    message,
  }),
};
