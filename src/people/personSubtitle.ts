import { TDParse } from "../records/TDParse.ts";
import type { Person } from "./Person.ts";

/** What stands below the name of somebody in a list. */
export function personSubtitle(person: Person): string {
  return person.username ? `@${person.username}` : TDParse.userStatus(person.user);
}
