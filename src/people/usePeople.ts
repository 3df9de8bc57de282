import { useCallback } from "react";
import { useFollowed } from "../base/useFollowed.ts";
import { useAccount } from "../models/useAccount.ts";
import type { People } from "./People.ts";
import type { Person } from "./Person.ts";

/** What the directory says of one user or chat; the view is drawn anew when that changes. */
export function usePeople<T>(id: number, select: (people: People) => T): T {
  const { people } = useAccount();
  const follow = useCallback((onChange: () => void) => people.watch(id, onChange), [people, id]);
  return useFollowed(follow, () => select(people));
}

/** A user as they are now; undefined for one that TDLib never told of. */
export function usePerson(userId: number): Person | undefined {
  return usePeople(userId, (people) => people.person(userId));
}

/** The signed-in user; undefined while it isn't known. */
export function useMe(): Person | undefined {
  const { people } = useAccount();
  const follow = useCallback(
    // Whose changes to follow isn't known at first.
    (onChange: () => void) => people.changes.listen(({ id }) => id === people.myId && onChange()),
    [people],
  );
  return useFollowed(follow, () => people.me);
}
