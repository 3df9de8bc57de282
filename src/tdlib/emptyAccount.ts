import type * as td from "../../protocol/generated/td.ts";
import { PreferenceScope } from "../platform/PreferenceScope.ts";
import { deviceModel } from "./slots/ClientParameters.ts";
import { TdAccount } from "./TdAccount.ts";
import type { TdClient } from "./TdClient.ts";
import { TdError } from "./TdError.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "./TdObject.ts";

/**
 * An account with nothing in it, which no library and no server knows. It answers by itself: its lists are empty, and
 * settings that are changed there stay changed as long as they are looked at.
 */
export function emptyAccount(client: Pick<TdClient, "execute" | "shownAccount">): TdAccount {
  const account: TdAccount = new TdAccount(
    {
      execute: (request) => client.execute(request),
      get shownAccount() {
        return client.shownAccount;
      },
      queryTo: async (request) => answerTo(request),
      tellLocally: (update) => account.hear(update),
    },
    0,
    -1,
    PreferenceScope.inMemory(),
  );
  return account;
}

function answerTo<K extends TdFunctionName>({ "@type": name }: TdRequest<K>): TdAnswer<K> {
  if (Object.hasOwn(answers, name)) return answers[name] as TdAnswer<K>;
  if (name.startsWith("set")) return { "@type": "ok" } as TdAnswer<K>;
  // There is no chat, person or file that it could ask for.
  throw new TdError(404, "NOT_FOUND", 0);
}

const total_count = 0;
const chats: td.chats = { "@type": "chats", total_count, chat_ids: [] };
const found: td.foundMessages = { "@type": "foundMessages", total_count, messages: [], next_offset: "" };
const users: td.users = { "@type": "users", total_count, user_ids: [] };
const customEmoji: td.emojiStatusCustomEmojis = {
  "@type": "emojiStatusCustomEmojis",
  custom_emoji_ids: [],
};
/** Whoever looks at an account is logged in somewhere. */
const thisDevice: td.session = {
  "@type": "session",
  id: "1",
  is_current: true,
  is_password_pending: false,
  is_unconfirmed: false,
  can_accept_secret_chats: true,
  can_accept_calls: true,
  device_type: { "@type": "sessionDeviceTypeAndroid" },
  api_id: 0,
  application_name: "Zelk",
  application_version: "1.0",
  is_official_application: false,
  device_model: deviceModel,
  platform: "",
  system_version: "",
  log_in_date: 0,
  last_active_date: 0,
  ip_address: "",
  location: "",
};

const answers: { readonly [K in TdFunctionName]?: TdAnswer<K> } = {
  getActiveSessions: { "@type": "sessions", sessions: [thisDevice], inactive_session_ttl_days: 180 },
  getBlockedMessageSenders: { "@type": "messageSenders", total_count, senders: [] },
  getChatHistory: { "@type": "messages", total_count, messages: [] },
  getContacts: users,
  getCustomEmojiStickers: { "@type": "stickers", stickers: [] },
  getDefaultEmojiStatuses: customEmoji,
  getDefaultMessageAutoDeleteTime: { "@type": "messageAutoDeleteTime", time: 0 },
  getInstalledStickerSets: { "@type": "stickerSets", total_count, sets: [] },
  getPasswordState: {
    "@type": "passwordState",
    has_password: false,
    password_hint: "",
    has_recovery_email_address: false,
    has_passport_data: false,
    login_email_address_pattern: "",
    pending_reset_date: 0,
  },
  getRecentStickers: { "@type": "stickers", stickers: [] },
  getScopeNotificationSettings: {
    "@type": "scopeNotificationSettings",
    mute_for: 0,
    sound_id: "-1",
    show_preview: true,
    use_default_mute_stories: true,
    mute_stories: false,
    story_sound_id: "-1",
    show_story_poster: true,
    disable_pinned_message_notifications: false,
    disable_mention_notifications: false,
  },
  getStorageStatisticsFast: {
    "@type": "storageStatisticsFast",
    files_size: 0,
    file_count: 0,
    database_size: 0,
    language_pack_database_size: 0,
    log_size: 0,
  },
  getThemedEmojiStatuses: customEmoji,
  getUserPrivacySettingRules: {
    "@type": "userPrivacySettingRules",
    rules: [{ "@type": "userPrivacySettingRuleAllowAll" }],
  },
  getUserProfilePhotos: { "@type": "chatPhotos", total_count, photos: [] },
  optimizeStorage: { "@type": "storageStatistics", size: 0, count: 0, by_chat: [] },
  searchChatMessages: { "@type": "foundChatMessages", total_count, messages: [], next_from_message_id: 0 },
  searchChats: chats,
  searchContacts: users,
  searchChatsOnServer: chats,
  searchMessages: found,
  searchPublicChats: chats,
  searchSecretMessages: found,
};
