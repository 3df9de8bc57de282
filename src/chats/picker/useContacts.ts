import { useEffect, useState } from "react";
import type { Contact } from "../../records/Contact.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import { parseContact } from "../model/parseContact.ts";
import type { ChatStore } from "../store/ChatStore.ts";

const mostContacts = 500;
const none: readonly Contact[] = [];

/** The account's contacts by name; empty until they are here, or when they can't be had. */
export function useContacts(store: ChatStore): readonly Contact[] {
  const [contacts, setContacts] = useState(none);
  useEffect(() => {
    let isShown = true;
    loadContacts(store).then(
      (loaded) => isShown && setContacts(loaded),
      // The chats can still be chosen.
      () => {},
    );
    return () => {
      isShown = false;
    };
  }, [store]);
  return contacts;
}

async function loadContacts(store: ChatStore): Promise<readonly Contact[]> {
  const reply = await store.query({ "@type": "getContacts" });
  const userIds = (TdJson.integerArray(reply, "user_ids") ?? []).slice(0, mostContacts);
  const users = await Promise.all(
    userIds.map((userId) =>
      store.query({ "@type": "getUser", user_id: userId }).then(parseContact, () => undefined),
    ),
  );
  const sortKey = ({ name }: Contact) => name.toLowerCase();
  return users
    .filter((contact) => contact !== undefined)
    .sort((a, b) => (sortKey(a) < sortKey(b) ? -1 : sortKey(a) > sortKey(b) ? 1 : 0));
}
