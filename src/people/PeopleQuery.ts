import type { user } from "../../protocol/generated/td.ts";
import { NameQuery } from "../base/names/NameQuery.ts";
import { plainLetters } from "../base/names/plainLetters.ts";
import type { Group } from "./Group.ts";
import { usernameOf } from "./usernameOf.ts";

/** Few digits are part of nearly every number. */
const fewestDigits = 3;

/**
 * What somebody typed to find users, groups and channels among those that the program knows: parts of a name, a username, a
 * link to it, or a phone number, in whatever way it is grouped.
 */
export class PeopleQuery {
  private readonly query: NameQuery;
  private readonly isUsername: boolean;
  /** Without what stands for the own country. */
  private readonly phone: string;

  constructor(text: string) {
    const username = usernameOf(text);
    this.query = new NameQuery(username ?? text);
    this.isUsername = username !== undefined && username !== text.trim();
    const number = plainLetters(text).replace("(0)", "");
    this.phone = /^[+\d\s().\-/]+$/.test(number) ? number.replace(/\D/g, "").replace(/^0+/, "") : "";
  }

  get isBlank(): boolean {
    return this.query.isBlank;
  }

  /**
   * How well somebody fits who is shown under this name: 0 when they don't, the most when it begins like that. What else
   * people know them by is in what TDLib tells of them.
   */
  likeness(name: string, party?: user | Group): number {
    const usernames = (party && "usernames" in party && party.usernames?.active_usernames) || [];
    if (this.isUsername && usernames.some((each) => this.query.likeness(each) === 3)) return 4;
    const phone = party?.["@type"] === "user" ? party.phone_number : "";
    if (this.phone.length >= fewestDigits && phone.includes(this.phone)) return 3;
    return this.query.likeness(usernames.length > 0 ? `${name} @${usernames.join(" @")}` : name);
  }

  find<T>(items: readonly T[], likenessOf: (item: T) => number): readonly T[] {
    return this.query.find(items, likenessOf);
  }
}
