import { TelegramError } from "../line/TelegramSession.ts";
import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { Person } from "../world/Person.ts";
import { tlUser } from "../world/tlPeople.ts";
import { withUsername } from "./contacts.ts";
import type { Methods } from "./Methods.ts";

/** What the user tells others of themselves. */
export const ownProfile: Methods = {
  "account.updateProfile": (account, { first_name, last_name, about }) => {
    const { firstName, lastName, about: present } = ownPerson(account);
    return change(account, {
      firstName: first_name ?? firstName,
      lastName: last_name ?? lastName,
      about: about ?? present,
    });
  },
  "account.checkUsername": (account, { username }) => !withUsername(account, username),
  "account.updateUsername": (account, { username }) => {
    if (withUsername(account, username)) throw new TelegramError(400, "USERNAME_OCCUPIED");
    return change(account, { username });
  },
  "account.updateBirthday": (account, { birthday }) => {
    change(account, { birthday });
    return true;
  },
  "account.updateColor": (account, { for_profile, color }) => {
    change(account, for_profile ? { profileColor: color } : { color });
    return true;
  },
  "account.updateEmojiStatus": (account, { emoji_status }) => {
    change(account, { emojiStatus: emoji_status });
    return true;
  },
};

const ownPerson = (account: TelegramAccount): Person => account.people.get(account.me)!;

function change(account: TelegramAccount, news: Partial<Person>): Written<"User"> {
  return tlUser(Object.assign(ownPerson(account), news), account.me);
}
