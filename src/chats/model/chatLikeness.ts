import { nameWithMark } from "../../people/nameWithMark.ts";
import type { People } from "../../people/People.ts";
import type { PeopleQuery } from "../../people/PeopleQuery.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { chatDisplayTitle } from "./chatDisplayTitle.ts";

/** How well a chat fits what is looked for, by Telegram's name for it or the program's own: 0 when it doesn't. */
export function chatLikeness(
  query: PeopleQuery,
  chat: ChatSummary,
  people?: Pick<People, "group" | "person">,
): number {
  const party = chat.userId ? people?.person(chat.userId)?.user : people?.group(chat.chatId);
  const names = new Set([chat.title, nameWithMark(chat.chatId, chatDisplayTitle(chat))]);
  if (chat.isSavedMessages) names.add("Saved Messages");
  return Math.max(...Array.from(names, (name) => query.likeness(name, party)));
}
