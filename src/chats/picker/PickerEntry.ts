import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { Contact } from "../../records/Contact.ts";
import { chatDisplayTitle } from "../model/chatDisplayTitle.ts";
import { contactSubtitle } from "../model/parseContact.ts";

/** A chat to choose, or a person who has none yet. */
export type PickerEntry =
  | { readonly chat: ChatSummary; readonly contact?: undefined }
  | { readonly chat?: undefined; readonly contact: Contact };

export const PickerEntry = {
  key: ({ chat, contact }: PickerEntry): string => (chat ? `${chat.chatId}` : `user ${contact.userId}`),

  title: ({ chat, contact }: PickerEntry): string => (chat ? chatDisplayTitle(chat) : contact.name),

  subtitle: ({ chat, contact }: PickerEntry): string =>
    chat ? chat.lastMessageText : contactSubtitle(contact),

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
  contacts: readonly Contact[],
  query: string,
): readonly PickerEntry[] {
  const others = chats.filter((chat) => !chat.isSavedMessages);
  const withChat = new Set(chats.map((chat) => chat.userId));
  const entries: PickerEntry[] = [
    ...(savedMessages ? [{ chat: savedMessages }] : []),
    ...others.map((chat) => ({ chat })),
    ...contacts.filter(({ userId }) => !withChat.has(userId)).map((contact) => ({ contact })),
  ];
  const wanted = query.toLowerCase();
  return query.trim() === "" ? entries : entries.filter((entry) => PickerEntry.matches(entry, wanted));
}
