/*
 * Gives a component the contacts of its account, loaded anew when the account changes.
 * loadContacts asks TDLib for the ids, looks the people up and sorts them.
 */
import { useEffect, useState } from "react";
import type { Account } from "../../models/Account.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Person } from "../../people/Person.ts";

const mostContacts = 500;
const none: readonly Person[] = [];

/** The account's contacts by name; empty until they are here, or when they can't be had. */
export function useContacts(): readonly Person[] {
  const account = useAccount();
  const [contacts, setContacts] = useState(none);
  useEffect(() => {
    // An answer that comes after the component has gone or the account has changed is dropped.
    let isShown = true;
    void loadContacts(account).then((loaded) => isShown && setContacts(loaded));
    return () => {
      isShown = false;
    };
  }, [account]);
  return contacts;
}

async function loadContacts({ td, people }: Account): Promise<readonly Person[]> {
  const reply = await td.ask({ "@type": "getContacts" });
  const userIds = (reply?.user_ids ?? []).slice(0, mostContacts);
  // Makes each lower-case key once instead of in each comparison; ids without a known person fall
  // out.
  const sorted = userIds.flatMap((userId) => {
    const person = people.person(userId);
    return person ? { person, key: person.name.toLowerCase() } : [];
  });
  sorted.sort((a, b) => (a.key < b.key ? -1 : a.key > b.key ? 1 : 0));
  return sorted.map(({ person }) => person);
}
