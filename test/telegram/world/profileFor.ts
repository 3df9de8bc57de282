import type { TelegramAccount } from "../TelegramAccount.ts";
import type { Person } from "./Person.ts";

/** What somebody else is shown of the account's user. */
export function profileFor(account: TelegramAccount, viewer: TelegramAccount): Partial<Person> {
  const { firstName, lastName, username, about, birthday, photos, color, profileColor, emojiStatus } =
    account.people.get(account.me)!;
  const isBlocked = account.settings.blocked.includes(viewer.me);
  const shows = (key: string) => !isBlocked && lets(account, key, viewer.me);
  const known = viewer.people.get(account.me);
  return {
    // Who has them among their contacts calls them what they like.
    ...(!known?.isContact && { firstName, lastName }),
    ...{ username, color, profileColor, emojiStatus },
    about: shows("inputPrivacyKeyAbout") ? about : undefined,
    birthday: shows("inputPrivacyKeyBirthday") ? birthday : undefined,
    photos: shows("inputPrivacyKeyProfilePhoto") ? photos : [],
    hidesStatus: !shows("inputPrivacyKeyStatusTimestamp"),
    hidesFromCalls: !shows("inputPrivacyKeyPhoneCall"),
  };
}

/** The first rule that speaks of them decides. */
function lets({ settings, people }: TelegramAccount, key: string, who: number): boolean {
  const isContact = people.get(who)?.isContact;
  for (const rule of settings.privacy.get(key) ?? []) {
    if (rule._ === "privacyValueAllowAll") return true;
    if (rule._ === "privacyValueDisallowAll") return false;
    if (rule._ === "privacyValueAllowContacts" && isContact) return true;
    if (rule._ === "privacyValueDisallowContacts" && isContact) return false;
    if (rule._ === "privacyValueAllowUsers" && rule.users?.includes(who)) return true;
    if (rule._ === "privacyValueDisallowUsers" && rule.users?.includes(who)) return false;
  }
  return !settings.privacy.has(key);
}
