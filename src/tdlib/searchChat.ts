import type { message, searchChatMessages } from "../../protocol/generated/td.ts";
import { searchSecretMessages } from "./searchSecretMessages.ts";
import type { TdAccount } from "./TdAccount.ts";

type Asked = Pick<TdAccount, "query">;

interface ChatQuestion extends Pick<searchChatMessages, "filter" | "topic_id"> {
  readonly chat_id: number;
  readonly query: string;
  readonly limit: number;
}

export interface FoundPage {
  readonly messages: readonly message[];
  /** Where the next page begins; empty after the last one. */
  readonly next: string;
}

/** Between the place in a group's former chat and the chat. */
const inChat = " in ";

/**
 * What a chat has of this, the newest first. A group may have begun as one of the old kind: what was said there follows, with
 * the id of that chat.
 */
export async function searchChat(td: Asked, question: ChatQuestion, start = ""): Promise<FoundPage> {
  const [from = "", knownId] = start.split(inChat);
  if (knownId === undefined) {
    const page = await searchOne(td, question, from);
    if (page.next || question.topic_id) return page;
    // What was found counts also when the rest can't be had.
    const former = await formerChat(td, question.chat_id).catch(() => "");
    return { ...page, next: former === undefined ? "" : `${inChat}${former}` };
  }
  const chat_id = Number(knownId || (await formerChat(td, question.chat_id)));
  if (!chat_id) return { messages: [], next: "" };
  const page = await searchOne(td, { ...question, chat_id }, from);
  return { ...page, next: page.next && `${page.next}${inChat}${chat_id}` };
}

/** What a chat has of this after a message, the oldest first. */
export async function searchNewer(td: Asked, question: ChatQuestion, start: string): Promise<FoundPage> {
  const from_message_id = Number(start);
  const offset = 1 - question.limit;
  const page = await td.query({ "@type": "searchChatMessages", ...question, from_message_id, offset });
  // The message itself may be among them, or an older one.
  const messages = page.messages.filter(({ id }) => id > from_message_id).reverse();
  return { messages, next: String(messages.at(-1)?.id ?? "") };
}

/** What is said in a secret chat only this device can search. */
async function searchOne(td: Asked, question: ChatQuestion, start: string): Promise<FoundPage> {
  const { chat_id, query } = question;
  // Without words they are found like all others.
  const chat = query.trim() === "" ? undefined : await td.query({ "@type": "getChat", chat_id });
  if (chat?.type["@type"] === "chatTypeSecret") return searchSecretMessages(td, question, start);
  const { messages, next_from_message_id } = await td.query({
    "@type": "searchChatMessages",
    ...question,
    from_message_id: Number(start),
    offset: 0,
  });
  return { messages, next: next_from_message_id ? String(next_from_message_id) : "" };
}

async function formerChat(td: Asked, chat_id: number): Promise<number | undefined> {
  const { type } = await td.query({ "@type": "getChat", chat_id });
  if (type["@type"] !== "chatTypeSupergroup" || type.is_channel) return undefined;
  const { supergroup_id } = type;
  const info = await td.query({ "@type": "getSupergroupFullInfo", supergroup_id });
  const basic_group_id = info.upgraded_from_basic_group_id;
  if (!basic_group_id) return undefined;
  // The library may not have met that chat since it was started.
  return (await td.query({ "@type": "createBasicGroupChat", basic_group_id, force: false })).id;
}
