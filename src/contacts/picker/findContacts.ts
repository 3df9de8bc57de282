import type { People } from "../../people/People.ts";
import { PeopleQuery } from "../../people/PeopleQuery.ts";

/** Those whom the text finds, the best first; the user isn't their own contact. */
export function findContacts(
  ids: readonly number[],
  text: string,
  people: Pick<People, "myId" | "nameOf" | "person">,
): readonly number[] {
  const query = new PeopleQuery(text);
  return query.find(
    ids.filter((id) => id !== people.myId),
    (id) => query.likeness(people.nameOf(id), people.person(id)?.user),
  );
}
