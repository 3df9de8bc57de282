/*
 * Answers requests about the account itself: privacy rules, sessions, auto-delete time, name,
 * photo and other parts of its profile. The state lives in account.world, where the setters check
 * their input before they write. Changes to the user record go through changeMe, and those to the
 * longer profile through describeMe, which also tells the client if it has already seen the full
 * info.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { asStored } from "../core/asStored.ts";
import { make } from "../core/make.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import { photoOfInput } from "../state/photoOfInput.ts";
import { sessionOf } from "../state/sessions.ts";
import type { Profile } from "../state/Users.ts";
import { usernames } from "../world/people.ts";
import { tellProfile } from "./users.ts";

/**
 * The answer for a setting that has no rules stored.
 */
const everybody: td.userPrivacySettingRules = {
  "@type": "userPrivacySettingRules",
  rules: [{ "@type": "userPrivacySettingRuleAllowAll" }],
};

/** TDLib leaves out what holds for everybody whom no rule fits. */
const withoutLastWord = ({ rules, ...rest }: td.userPrivacySettingRules): td.userPrivacySettingRules => ({
  ...rest,
  rules: rules.at(-1)?.["@type"] === "userPrivacySettingRuleRestrictAll" ? rules.slice(0, -1) : rules,
});

/**
 * A fixed answer: no request here changes it.
 */
const passwordState: td.passwordState = make<td.passwordState>({
  "@type": "passwordState",
  has_password: true,
  password_hint: "It shows ships the way",
  has_recovery_email_address: true,
});

/**
 * Takes only the fields that change and applies them to the account's own user.
 */
function changeMe(account: Account, change: Partial<td.user>): td.ok {
  account.world.users.change(account.world.users.me, change);
  return ok;
}

function describeMe(account: Account, change: Profile): td.ok {
  const { users } = account.world;
  users.setProfile(users.me, change);
  // The update goes out only if the full info was shown before. Otherwise the client gets the new
  // values when it first asks for them.
  if (users.shownFull.has(users.me)) tellProfile(account, users.me);
  return ok;
}

/** The account's own name, devices and rules. */
export const settingsRequests = {
  ...local({
    setAutoDownloadSettings: () => ok,
    getUserPrivacySettingRules: (account, { setting }) =>
      account.world.privacy.get(setting?.["@type"] ?? "") ?? everybody,
    getUserLink(account) {
      // With an editable username the link doesn't expire, which 0 expresses; without one it is
      // built from the user id and lasts 86,400 seconds, one day.
      const name = account.world.me.usernames?.editable_username;
      const url = name ? `https://t.me/${name}` : `https://t.me/contact/${account.world.users.me}`;
      return { "@type": "userLink", url, expires_in: name ? 0 : 86_400 };
    },
  }),

  ...server({
    setUserPrivacySettingRules(account, { setting, rules }) {
      if (!setting || !rules) return refuse(400, "Setting must be non-empty");
      // The shortened rules are both stored and announced, so a later read agrees with the update.
      // Contacts allowed followed by restrict-all is kept as contacts allowed alone, and a lone
      // restrict-all becomes an empty list.
      const next = withoutLastWord(asStored<td.userPrivacySettingRules>(rules));
      account.world.privacy.set(setting["@type"], next);
      account.emit({ "@type": "updateUserPrivacySettingRules", setting, rules: next });
      return ok;
    },

    getActiveSessions: (account) => ({
      "@type": "sessions",
      sessions: account.world.sessions,
      inactive_session_ttl_days: account.world.sessionDays,
    }),
    terminateSession(account, { session_id }) {
      const { world } = account;
      // Filtering alone would quietly accept an unknown id, so its presence is checked first.
      if (!world.sessions.some(({ id }) => id === session_id)) refuse(400, "HASH_INVALID");
      world.sessions = world.sessions.filter(({ id }) => id !== session_id);
      return ok;
    },
    terminateAllOtherSessions(account) {
      account.world.sessions = account.world.sessions.filter((one) => one.is_current);
      return ok;
    },
    setInactiveSessionTtl(account, { inactive_session_ttl_days: days }) {
      // Both ends are allowed: 1 and 366 pass, 0 and 367 don't.
      if (days < 1 || days > 366) refuse(400, "TTL_DAYS_INVALID");
      account.world.sessionDays = days;
      return ok;
    },

    /** The other device waits in the same simulator. */
    async confirmQrCodeAuthentication(account, { link }) {
      const other = account.host.waitingForLink(link) ?? refuse(400, "AUTH_TOKEN_INVALID");
      // Signs the waiting device in with this account's phone number. It is awaited before the
      // session is listed, so a failed confirmation leaves the list as it was.
      await other.signIn?.confirm(account.world.me.phone_number);
      const fresh = sessionOf({
        id: String(account.now()),
        device_type: { "@type": "sessionDeviceTypeLinux" },
        device_model: "New device",
        platform: "Linux",
        log_in_date: account.now(),
        last_active_date: account.now(),
      });
      account.world.sessions = [...account.world.sessions, fresh];
      return fresh;
    },

    getPasswordState: () => passwordState,
    getDefaultMessageAutoDeleteTime: (account) => ({
      "@type": "messageAutoDeleteTime",
      time: account.world.autoDeleteTime,
    }),
    setDefaultMessageAutoDeleteTime(account, { message_auto_delete_time }) {
      // A missing time counts as 0.
      account.world.autoDeleteTime = message_auto_delete_time?.time ?? 0;
      return ok;
    },

    setName(account, { first_name, last_name }) {
      // Trimming serves only the test, which turns away names made of spaces; the name is stored
      // as given.
      if (first_name.trim() === "") refuse(400, "First name must be non-empty");
      return changeMe(account, { first_name, last_name });
    },
    async setProfilePhoto(account, { photo }) {
      if (!photo) return refuse(400, "Photo must be non-empty");
      const { users } = account.world;
      const added = await photoOfInput(account.world, photo);
      // The first size serves as both the small and the big picture, so photoOfInput must deliver
      // at least one.
      const file = added.sizes[0]!.photo;
      // The newest photo goes in front, since the full info shows the first of the list as the
      // current one.
      users.setPhotos(users.me, [added, ...users.photos(users.me)]);
      return changeMe(account, {
        profile_photo: make<td.profilePhoto>({
          "@type": "profilePhoto",
          id: added.id,
          small: file,
          big: file,
          has_animation: added.animation !== undefined,
        }),
      });
    },
    setBio(account, { bio }) {
      // The bio is kept on one line: " a\nb " becomes "a b".
      return describeMe(account, { bio: bio.trim().replaceAll("\n", " ") });
    },
    setBirthdate(account, { birthdate }) {
      return describeMe(account, { birthdate: birthdate && asStored<td.birthdate>(birthdate) });
    },
    setUsername(account, { username }) {
      // A letter, then 3 to 30 letters, digits or underscores, then a letter or digit, which makes
      // 5 to 32 characters. "ab_cd" passes; "abcd" is too short and "abcd_" ends wrongly. An empty
      // username skips the test, because it takes the name away.
      if (username && !/^[a-z]\w{3,30}[a-z0-9]$/i.test(username)) refuse(400, "USERNAME_INVALID");
      return changeMe(account, { usernames: usernames(username || undefined) });
    },
    setAccentColor(account, { accent_color_id, background_custom_emoji_id }) {
      requirePremium(account);
      return changeMe(account, { accent_color_id, background_custom_emoji_id });
    },
    setProfileAccentColor(account, { profile_accent_color_id, profile_background_custom_emoji_id }) {
      requirePremium(account);
      return changeMe(account, { profile_accent_color_id, profile_background_custom_emoji_id });
    },
    setEmojiStatus(account, { emoji_status }) {
      requirePremium(account);
      return changeMe(account, { emoji_status: emoji_status && asStored<td.emojiStatus>(emoji_status) });
    },
    getDefaultEmojiStatuses: (account) => statuses(account),
    getThemedEmojiStatuses: (account) => statuses(account),
  }),
};

/**
 * Has to be called before the change, as the refusal is what keeps the user record untouched.
 */
function requirePremium({ world }: Account): void {
  if (!world.me.is_premium) refuse(400, "PREMIUM_ACCOUNT_REQUIRED");
}

/**
 * Gathers the ids of all stickers in the custom emoji sets, installed or not. Default and themed
 * statuses both get this list.
 */
const statuses = (account: Account): td.emojiStatusCustomEmojis => ({
  "@type": "emojiStatusCustomEmojis",
  custom_emoji_ids: account.world.stickers
    .ofType("stickerTypeCustomEmoji")
    .flatMap((set) => set.stickers.map(({ id }) => id)),
});
