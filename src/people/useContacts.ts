import { useEffect, useMemo } from "react";
import { useSelector } from "../base/useSelector.ts";
import { useAccount } from "../models/useAccount.ts";
import type { Person } from "./Person.ts";

/** The account's contacts by name, as they come in; none when they can't be had. */
export function useContacts(): readonly Person[] {
  const { contacts, people } = useAccount();
  useEffect(() => void contacts.load(), [contacts]);
  const ids = useSelector(contacts, () => contacts.ids);
  return useMemo(() => ids.flatMap((id) => people.person(id) ?? []), [ids, people]);
}
