import type { People } from "../../people/People.ts";
import { PeopleQuery } from "../../people/PeopleQuery.ts";
import type { Person } from "../../people/Person.ts";
import { personSubtitle } from "../../people/personSubtitle.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { chatDisplayTitle } from "../model/chatDisplayTitle.ts";
import { chatLikeness } from "../model/chatLikeness.ts";

/** A chat to choose, or a person who has none yet. */
export type PickerEntry =
  | { readonly chat: ChatSummary; readonly contact?: undefined }
  | { readonly chat?: undefined; readonly contact: Person };

export const PickerEntry = {
  key: ({ chat, contact }: PickerEntry): string => (chat ? `${chat.chatId}` : `user ${contact.id}`),

  title: ({ chat, contact }: PickerEntry): string => (chat ? chatDisplayTitle(chat) : contact.name),

  subtitle: ({ chat, contact }: PickerEntry): string =>
    chat ? chat.lastMessageText : personSubtitle(contact),

  /** How well it fits; its last message may remind the user of a chat whose name they forgot. */
  likeness(entry: PickerEntry, query: PeopleQuery, people?: Pick<People, "group" | "person">): number {
    const { chat, contact } = entry;
    if (!chat) return query.likeness(contact.name, contact.user);
    return chatLikeness(query, chat, people) || query.likeness(chat.lastMessageText) / 10;
  },
};

/** Saved Messages first, then chats and archived chats, then people without a chat; of those found, the best first. */
export function pickerEntries(
  chats: readonly ChatSummary[],
  savedMessages: ChatSummary | undefined,
  contacts: readonly Person[],
  text: string,
  people?: Pick<People, "group" | "person">,
): readonly PickerEntry[] {
  const others = chats.filter((chat) => !chat.isSavedMessages);
  // A secret chat is no way to write to somebody's other devices.
  const withChat = new Set(chats.map(({ kind, userId }) => (kind === "secret" ? undefined : userId)));
  const entries: PickerEntry[] = [
    ...(savedMessages ? [{ chat: savedMessages }] : []),
    ...others.map((chat) => ({ chat })),
    ...contacts.filter(({ id }) => !withChat.has(id)).map((contact) => ({ contact })),
  ];
  const query = new PeopleQuery(text);
  return query.find(entries, (entry) => PickerEntry.likeness(entry, query, people));
}
