import type { People } from "../../people/People.ts";
import type { PeopleQuery } from "../../people/PeopleQuery.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { chatDisplayTitle } from "./chatDisplayTitle.ts";

/** How well a chat fits what is looked for: 0 when it doesn't. Telegram has the user's own under their name only. */
export function chatLikeness(
  query: PeopleQuery,
  chat: ChatSummary,
  people?: Pick<People, "group" | "person">,
): number {
  const party = chat.userId ? people?.person(chat.userId)?.user : people?.group(chat.chatId);
  const names = chat.isSavedMessages ? [chatDisplayTitle(chat), "Saved Messages", chat.title] : [chat.title];
  return Math.max(...names.map((name) => query.likeness(name, party)));
}
