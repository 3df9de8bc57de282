import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { tlBotInfo } from "../world/BotRole.ts";
import type { Person } from "../world/Person.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { tlPeerStories } from "../world/ServerStory.ts";
import { peerSettings, tlUser } from "../world/tlPeople.ts";
import type { Methods } from "./Methods.ts";

/** Users. */
export const people: Methods = {
  "users.getUsers": (account, { id }) => id.map((one) => tlUser(personOf(account, one), account.me)),
  "users.getFullUser": (account, { id }) => {
    const person = personOf(account, id);
    const chat = account.openChat("user", person.id);
    return {
      _: "users.userFull",
      full_user: {
        _: "userFull",
        id: person.id,
        folder_id: chat.folder || undefined,
        about: person.about,
        birthday: person.birthday,
        profile_photo: person.photos?.[0],
        blocked: account.settings.blocked.includes(person.id),
        settings: peerSettings(person),
        notify_settings: notifySettings(chat),
        common_chats_count: 0,
        can_pin_message: true,
        phone_calls_available: !person.bot && !person.hidesFromCalls,
        phone_calls_private: person.hidesFromCalls,
        video_calls_available: !person.bot && !person.hidesFromCalls,
        bot_info: tlBotInfo(person),
        stories: chat.stories.length > 0 ? tlPeerStories(chat) : undefined,
      },
      users: [tlUser(person, account.me)],
    };
  },
};

export const notifySettings = ({ mutedUntil }: ServerChat): Written<"PeerNotifySettings"> => ({
  _: "peerNotifySettings",
  mute_until: mutedUntil,
});

export function personOf(account: TelegramAccount, user: Read<"InputUser">): Person {
  const person = account.people.get(account.chatOf(user).id);
  if (!person) throw new TelegramError(400, "USER_ID_INVALID");
  return person;
}
