import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { now } from "../world/time.ts";
import { peerOf } from "../world/tlPeer.ts";
import type { Methods } from "./Methods.ts";

/** Who sees what of the user, and who can't write to them. */
export const privacy: Methods = {
  "account.getPrivacy": ({ settings }, { key }) => ({
    _: "account.privacyRules",
    rules: settings.privacy.get(key._) ?? [{ _: "privacyValueAllowAll" }],
  }),
  "account.setPrivacy": (account, { key, rules }) => {
    const kept = rules.map((rule) => keptRule(account, rule));
    account.settings.privacy.set(key._, kept);
    account.mention({ _: "updatePrivacy", key: { _: toldKeys[key._] }, rules: kept });
    account.neighbours?.showProfile(account);
    return { _: "account.privacyRules", rules: kept };
  },
  "contacts.getBlocked": ({ settings: { blocked } }, { offset, limit }) => ({
    _: "contacts.blockedSlice",
    count: blocked.length,
    blocked: blocked
      .slice(offset, offset + limit)
      .map((id) => ({ _: "peerBlocked", peer_id: peerOf(id), date: now() })),
  }),
  "contacts.block": (account, { id }) => {
    account.recordLoosely(blockUpdate(account, account.chatOf(id).id, true));
    return true;
  },
  "contacts.unblock": (account, { id }) => {
    account.recordLoosely(blockUpdate(account, account.chatOf(id).id, false));
    return true;
  },
  "messages.getDefaultHistoryTTL": ({ settings }) => ({
    _: "defaultHistoryTTL",
    period: settings.vanishAfter,
  }),
  "messages.setDefaultHistoryTTL": ({ settings }, { period }) => {
    settings.vanishAfter = period;
    return true;
  },
};

/** The user doesn't want to hear from somebody any more, or again. */
export function blockUpdate(account: TelegramAccount, who: number, isBlocked: boolean): Written<"Update"> {
  const { settings } = account;
  const others = settings.blocked.filter((other) => other !== who);
  settings.blocked = isBlocked ? [who, ...others] : others;
  account.neighbours?.showProfile(account);
  return { _: "updatePeerBlocked", peer_id: peerOf(who), blocked: isBlocked };
}

/** What a setting is called in news of it. */
const toldKeys = {
  inputPrivacyKeyAbout: "privacyKeyAbout",
  inputPrivacyKeyAddedByPhone: "privacyKeyAddedByPhone",
  inputPrivacyKeyBirthday: "privacyKeyBirthday",
  inputPrivacyKeyChatInvite: "privacyKeyChatInvite",
  inputPrivacyKeyForwards: "privacyKeyForwards",
  inputPrivacyKeyNoPaidMessages: "privacyKeyNoPaidMessages",
  inputPrivacyKeyPhoneCall: "privacyKeyPhoneCall",
  inputPrivacyKeyPhoneNumber: "privacyKeyPhoneNumber",
  inputPrivacyKeyPhoneP2P: "privacyKeyPhoneP2P",
  inputPrivacyKeyProfilePhoto: "privacyKeyProfilePhoto",
  inputPrivacyKeySavedMusic: "privacyKeySavedMusic",
  inputPrivacyKeyStarGiftsAutoSave: "privacyKeyStarGiftsAutoSave",
  inputPrivacyKeyStatusTimestamp: "privacyKeyStatusTimestamp",
  inputPrivacyKeyVoiceMessages: "privacyKeyVoiceMessages",
} as const;

const keptAs = {
  inputPrivacyValueAllowAll: "privacyValueAllowAll",
  inputPrivacyValueAllowBots: "privacyValueAllowBots",
  inputPrivacyValueAllowChatParticipants: "privacyValueAllowChatParticipants",
  inputPrivacyValueAllowCloseFriends: "privacyValueAllowCloseFriends",
  inputPrivacyValueAllowContacts: "privacyValueAllowContacts",
  inputPrivacyValueAllowPremium: "privacyValueAllowPremium",
  inputPrivacyValueAllowUsers: "privacyValueAllowUsers",
  inputPrivacyValueDisallowAll: "privacyValueDisallowAll",
  inputPrivacyValueDisallowBots: "privacyValueDisallowBots",
  inputPrivacyValueDisallowChatParticipants: "privacyValueDisallowChatParticipants",
  inputPrivacyValueDisallowContacts: "privacyValueDisallowContacts",
  inputPrivacyValueDisallowUsers: "privacyValueDisallowUsers",
} as const;

function keptRule(account: TelegramAccount, rule: Read<"InputPrivacyRule">): Written<"PrivacyRule"> {
  const users = "users" in rule ? rule.users.map((user) => account.chatOf(user).id) : [];
  return { ...rule, _: keptAs[rule._], users } as Written<"PrivacyRule">;
}
