/*
 * Answers requests about users: looking them up, searching them, keeping contacts and building
 * their full info. The full info is put together anew from the user, the profile, the photos and
 * the chats each time it is needed. The set shownFull remembers whose info the client has seen,
 * which decides whether the server is asked and an update sent.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { make } from "../core/make.ts";
import { local, mixed, ok, refuse, server } from "../core/requests.ts";
import type { Chat } from "../state/Chat.ts";
import { userIdOf } from "../state/members.ts";
import type { World } from "../state/World.ts";
import { fitsName } from "../text/fitsName.ts";
import { plainText } from "../text/plainText.ts";

/**
 * The total may be larger than the list, for answers that hold only part of what was found.
 */
const usersOf = (user_ids: number[], total = user_ids.length): td.users => ({
  "@type": "users",
  total_count: total,
  user_ids,
});

/**
 * Each word of the query must begin some word of the text, in any order: "sm jo" matches
 * "john_smith", since underscores split words too, but "ohn" doesn't. One leading @ is ignored,
 * and an empty query matches everything.
 */
export const matches = (text: string, query: string): boolean => {
  const wanted = query.trim().toLowerCase().replace(/^@/, "");
  const words = text.toLowerCase().split(/[\s@_]+/);
  return wanted.split(/\s+/).every((part) => words.some((word) => word.startsWith(part)));
};

/**
 * The shown name and the active usernames are searched as one text, so a query may mix them.
 */
export function userMatches(world: World, user: td.user, query: string): boolean {
  const names = user.usernames?.active_usernames.join(" ") ?? "";
  return fitsName(`${world.users.name(user.id)} ${names}`, query);
}

/**
 * Works on a copy, so sorting by name leaves the order of the stored users alone.
 */
const contactsOf = (world: World): td.user[] =>
  [...world.users.all]
    .filter((user) => user.is_contact)
    .sort((a, b) => world.users.name(a.id).localeCompare(world.users.name(b.id)));

function fullInfoOf(world: World, id: number): td.userFullInfo {
  const user = world.users.get(id);
  const profile = world.users.profile(id);
  const isBot = user.type["@type"] === "userTypeBot";
  // Commands are kept as pairs of command and description and become objects below, for bots only.
  const commands = profile.commands ?? [];
  return make<td.userFullInfo>({
    "@type": "userFullInfo",
    can_be_called: !isBot && id !== world.users.me,
    supports_video_calls: !isBot,
    has_sponsored_messages_enabled: true,
    photo: world.users.photos(id)[0],
    block_list: world.users.blocked.has(id) ? { "@type": "blockListMain" } : undefined,
    bio: profile.bio ? plainText(profile.bio) : undefined,
    birthdate: profile.birthdate,
    note: profile.note ? plainText(profile.note) : undefined,
    first_profile_audio: profile.music,
    business_info: profile.address
      ? make<td.businessInfo>({
          "@type": "businessInfo",
          location: { "@type": "businessLocation", address: profile.address },
        })
      : undefined,
    group_in_common_count: [...world.chats.all].filter((chat) => isMember(chat, id) && chat.home).length,
    gift_settings: make<td.giftSettings>({
      "@type": "giftSettings",
      accepted_gift_types: make<td.acceptedGiftTypes>({ "@type": "acceptedGiftTypes" }),
    }),
    bot_info: isBot
      ? make<td.botInfo>({
          "@type": "botInfo",
          short_description: profile.bio ?? "",
          description: profile.bio ?? "",
          menu_button: profile.menu,
          commands: commands.map(([command, description]) => ({
            "@type": "botCommand",
            command,
            description,
          })),
          web_app_background_light_color: -1,
          web_app_background_dark_color: -1,
          web_app_header_light_color: -1,
          web_app_header_dark_color: -1,
        })
      : undefined,
  });
}

/**
 * Sends the update without looking at shownFull, so the caller decides whether the client should
 * hear of it.
 */
export function tellProfile(account: Account, user_id: number): void {
  const user_full_info = fullInfoOf(account.world, user_id);
  account.emit({ "@type": "updateUserFullInfo", user_id, user_full_info });
}

const isMember = (chat: Chat, id: number) =>
  chat.members.list.some(({ member_id }) => userIdOf(member_id) === id);

export const userRequests = {
  ...local({
    getMe: (account) => account.world.me,
    getUser: (account, { user_id }) => account.world.users.get(user_id),

    searchContacts(account, { query, limit }) {
      const { world } = account;
      const found = contactsOf(world).filter((user) => userMatches(world, user, query));
      // The limit cuts the ids but not the total: 12 matches with a limit of 5 give 5 ids and a
      // total of 12.
      return usersOf(
        found.slice(0, limit).map((user) => user.id),
        found.length,
      );
    },

    canSendMessageToUser(account, { user_id }) {
      const { type } = account.world.users.get(user_id);
      return type["@type"] === "userTypeDeleted"
        ? { "@type": "canSendMessageToUserResultUserIsDeleted" }
        : { "@type": "canSendMessageToUserResultOk" };
    },
  }),

  ...mixed({
    async getUserFullInfo(account, { user_id }) {
      const { world } = account;
      // The result is unused; the call lets an unknown user fail before the server is asked.
      world.users.get(user_id);
      // Only the first request for a user waits for the server; later ones are answered at once.
      if (!world.users.shownFull.has(user_id)) await account.askServer("getUserFullInfo");
      const user_full_info = fullInfoOf(world, user_id);
      // Checked again after the wait, because two overlapping requests may both have got this far.
      // The first one marks the user and sends the update, ahead of its own answer.
      if (!world.users.shownFull.has(user_id)) {
        world.users.shownFull.add(user_id);
        account.emit({ "@type": "updateUserFullInfo", user_id, user_full_info });
      }
      return user_full_info;
    },
  }),

  ...server({
    getContacts: (account) => usersOf(contactsOf(account.world).map((user) => user.id)),

    getUserProfilePhotos(account, { user_id, offset, limit }) {
      const photos = account.world.users.photos(user_id);
      return {
        "@type": "chatPhotos",
        total_count: photos.length,
        photos: photos.slice(offset, offset + limit),
      };
    },

    searchUserByPhoneNumber(account, { phone_number }) {
      // Spaces, plus signs and brackets don't matter, as only digits are compared. A query without
      // digits finds nobody.
      const digits = phone_number.replace(/\D/g, "");
      for (const user of account.world.users.all) if (digits && user.phone_number === digits) return user;
      return refuse(404, "User not found");
    },

    searchUserByToken: () => refuse(400, "TOKEN_INVALID"),

    addContact(account, { user_id, contact }) {
      const { users } = account.world;
      if (!contact?.first_name) refuse(400, "First name must be non-empty");
      users.change(user_id, {
        first_name: contact.first_name,
        last_name: contact.last_name,
        is_contact: true,
      });
      // A contact saved without a note keeps the note written earlier.
      if (contact.note?.text) users.setProfile(user_id, { note: contact.note.text });
      return ok;
    },

    removeContacts(account, { user_ids }) {
      for (const id of user_ids) {
        // The user stays known and loses only the three contact marks.
        account.world.users.change(id, {
          is_contact: false,
          is_mutual_contact: false,
          is_close_friend: false,
        });
      }
      return ok;
    },
  }),
};
