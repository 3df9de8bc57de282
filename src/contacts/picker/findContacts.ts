import type { People } from "../../people/People.ts";

/** Those whose name or username holds the text, in the same order; the user isn't their own contact. */
export function findContacts(
  ids: readonly number[],
  query: string,
  people: Pick<People, "person" | "myId">,
): readonly number[] {
  const wanted = query.trim().toLowerCase();
  return ids.filter((id) => {
    if (id === people.myId) return false;
    const person = people.person(id);
    return !wanted || `${person?.name}\n@${person?.username ?? ""}`.toLowerCase().includes(wanted);
  });
}
