import { useCallback, useSyncExternalStore } from "react";
import { useAccount } from "../models/useAccount.ts";
import type { People } from "./People.ts";
import type { Person } from "./Person.ts";

/** What the directory says of one user or chat; the view is drawn anew when that changes. */
export function usePeople<T>(id: number, select: (people: People) => T): T {
  const { people } = useAccount();
  const subscribe = useCallback(
    (onChange: () => void) => {
      const subscription = people.watch(id, onChange);
      return () => subscription.dispose();
    },
    [people, id],
  );
  const read = () => select(people);
  return useSyncExternalStore(subscribe, read, read);
}

/** A user as they are now; undefined for one that TDLib never told of. */
export function usePerson(userId: number): Person | undefined {
  return usePeople(userId, (people) => people.person(userId));
}

/** The signed-in user; undefined while it isn't known. */
export function useMe(): Person | undefined {
  const { people } = useAccount();
  const subscribe = useCallback(
    (onChange: () => void) => {
      // Whose changes to follow isn't known at first.
      const subscription = people.changes.listen(({ id }) => id === people.myId && onChange());
      return () => subscription.dispose();
    },
    [people],
  );
  const read = () => people.me;
  return useSyncExternalStore(subscribe, read, read);
}
