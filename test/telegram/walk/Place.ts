import type { TelegramAccount } from "../TelegramAccount.ts";
import { fullName } from "../world/Person.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import type { BusyTown } from "./BusyTown.ts";

/** Where people write: a chat, one of its topics, or what is below a post. */
export interface Place {
  readonly town: BusyTown;
  readonly name: string;
  /** A group may become another one. */
  chat: ServerChat;
  /** The topic, or the copy of the post in the discussion group. */
  readonly thread?: number;
  readonly post?: ServerMessage;
}

export function messagesIn({ chat, thread, post }: Pick<Place, "chat" | "thread" | "post">) {
  if (thread === undefined) return chat.messages;
  return chat.thread(thread).slice(post ? 1 : 0);
}

export function nameOf({ people }: TelegramAccount, { id, info }: ServerChat): string {
  const person = people.get(id);
  return info.title || (person ? fullName(person) : "");
}
