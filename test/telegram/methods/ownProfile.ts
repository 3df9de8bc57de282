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
  // The first colours are the same for everybody, so Telegram only tells what they are called.
  "help.getPeerColors": () => ({
    _: "help.peerColors",
    hash: 1,
    colors: colorIds.map((color_id) => ({ _: "help.peerColorOption", color_id })),
  }),
  "help.getPeerProfileColors": () => ({
    _: "help.peerColors",
    hash: 1,
    colors: colorIds.map((color_id) => ({
      _: "help.peerColorOption",
      color_id,
      colors: profileColors,
      dark_colors: profileColors,
    })),
  }),
  "account.updateEmojiStatus": (account, { emoji_status }) => {
    change(account, { emojiStatus: emoji_status });
    return true;
  },
};

const colorIds = [0, 1, 2, 3, 4, 5, 6];
const profileColors = {
  _: "help.peerColorProfileSet",
  palette_colors: [0xcc5049],
  bg_colors: [0xcc5049],
  story_colors: [0xcc5049, 0xd67722],
} as const;

const ownPerson = (account: TelegramAccount): Person => account.people.get(account.me)!;

function change(account: TelegramAccount, news: Partial<Person>): Written<"User"> {
  const person = Object.assign(ownPerson(account), news);
  account.mention({ _: "updateUser", user_id: account.me });
  account.neighbours?.showProfile(account);
  return tlUser(person, account.me);
}
