import type { userFullInfo } from "../../protocol/generated/td.ts";
import { useLoaded } from "../base/useLoaded.ts";
import { useAccount } from "../models/useAccount.ts";
import type { Person } from "../people/Person.ts";
import { usePeople, usePerson } from "../people/usePeople.ts";

export interface Profile {
  readonly userId: number;
  readonly name: string;
  /** Undefined for somebody of whom TDLib never told. */
  readonly person?: Person;
  /** Undefined until it is loaded. */
  readonly info?: userFullInfo;
  readonly isMe: boolean;
  /** Somebody who can be called and added: neither the user, a bot nor a deleted account. */
  readonly isSomebody: boolean;
}

/** What is known of a user, as it changes; `useLoadedProfile` asks for the rest. */
export function useProfile(userId: number, knownName: string): Profile {
  const person = usePerson(userId);
  const info = usePeople(userId, (people) => people.userInfo(userId));
  const isMe = useAccount().people.myId === userId;
  return {
    userId,
    name: person?.name || knownName,
    person,
    info,
    isMe,
    isSomebody: !isMe && person?.user.type["@type"] === "userTypeRegular",
  };
}

/** Has Telegram tell everything about a user, once for the page that shows them. */
export function useLoadedProfile(userId: number) {
  const { td, people } = useAccount();
  return useLoaded(async () => {
    if (!people.person(userId)) await td.query({ "@type": "getUser", user_id: userId });
    await people.loadUserInfo(userId);
  });
}
