import type { AppIconName } from "../components/icons/AppIcon.tsx";
import type { TextKey } from "../l10n/texts/defineTexts.ts";

interface TabLook {
  readonly label: TextKey;
  readonly empty: TextKey;
  readonly icon: AppIconName;
}

/** What the contacts are divided into, in the order of the tabs. */
export const contactsTabs = {
  friends: { label: "contactsFriends", empty: "contactsNoContacts", icon: "addressBook" },
  groups: { label: "chatInfoGroupChat", empty: "contactsNoGroupChats", icon: "group" },
  channels: { label: "tabChannels", empty: "contactsNoChannels", icon: "channel" },
  bots: { label: "chatsSearchBots", empty: "contactsNoBots", icon: "bot" },
} satisfies Record<string, TabLook>;

export type ContactsTab = keyof typeof contactsTabs;
