import type { Person } from "../../people/Person.ts";
import { personSubtitle } from "../../people/personSubtitle.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { chatDisplayTitle } from "../model/chatDisplayTitle.ts";

/** A chat to choose, or a person who has none yet. */
export type PickerEntry =
  | { readonly chat: ChatSummary; readonly contact?: undefined }
  | { readonly chat?: undefined; readonly contact: Person };

export const PickerEntry = {
  key: ({ chat, contact }: PickerEntry): string => (chat ? `${chat.chatId}` : `user ${contact.id}`),

  title: ({ chat, contact }: PickerEntry): string => (chat ? chatDisplayTitle(chat) : contact.name),

  subtitle: ({ chat, contact }: PickerEntry): string =>
    chat ? chat.lastMessageText : personSubtitle(contact),

  matches(entry: PickerEntry, query: string): boolean {
    const texts = [
      PickerEntry.title(entry),
      PickerEntry.subtitle(entry),
      entry.chat?.title,
      entry.contact?.username,
    ];
    return texts.filter(Boolean).join(" ").toLowerCase().includes(query);
  },
};

/** Saved Messages first, then chats and archived chats, then people without a chat. */
export function pickerEntries(
  chats: readonly ChatSummary[],
  savedMessages: ChatSummary | undefined,
  contacts: readonly Person[],
  query: string,
): readonly PickerEntry[] {
  const others = chats.filter((chat) => !chat.isSavedMessages);
  // A secret chat is no way to write to somebody's other devices.
  const withChat = new Set(chats.map(({ kind, userId }) => (kind === "secret" ? undefined : userId)));
  const entries: PickerEntry[] = [
    ...(savedMessages ? [{ chat: savedMessages }] : []),
    ...others.map((chat) => ({ chat })),
    ...contacts.filter(({ id }) => !withChat.has(id)).map((contact) => ({ contact })),
  ];
  const wanted = query.toLowerCase();
  return query.trim() === "" ? entries : entries.filter((entry) => PickerEntry.matches(entry, wanted));
}
