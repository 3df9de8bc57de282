import type * as td from "../../protocol/generated/td.ts";
import type { LocalUpdate } from "./LocalUpdate.ts";
import type { TdUpdate } from "./TdUpdate.ts";

type ReadSilently = Extract<LocalUpdate, { readonly "@type": "zelkReadSilently" }>;
type Scope = td.NotificationSettingsScope["@type"];
type Counts = td.updateUnreadChatCount | td.updateUnreadMessageCount;

interface SilentRead {
  lastId: number;
  /** What Telegram counts as unread. */
  unread: number;
  /** How much of that the user has seen. */
  seen: number;
  readonly kind: td.ChatType;
  notifications: td.chatNotificationSettings;
  readonly lists: Set<string>;
}

/**
 * What the user read without telling Telegram, which goes on counting it as unread: its counts go through here, so
 * that the program shows only what the user hasn't seen.
 */
export class SilentReads {
  private readonly chats = new Map<number, SilentRead>();
  /** What Telegram told last. */
  private readonly counts = new Map<string, Counts>();
  /** Muted ones, whose chats are muted with them unless they say otherwise. */
  private readonly mutedScopes = new Set<Scope>();

  /** What the program hears when the user has read on in a chat. */
  read({
    chat_id,
    message_id,
    unread_count,
    left_count,
    chat_type: kind,
    notification_settings: notifications,
    chat_lists,
  }: ReadSilently): readonly TdUpdate[] {
    const old = this.chats.get(chat_id);
    const unread = old?.unread ?? unread_count;
    const left = Math.min(left_count, unread);
    const seen = unread - left;
    // Who asks whenever the counts change hears nothing once they are right.
    if (seen === (old?.seen ?? 0) && message_id <= (old?.lastId ?? message_id)) return [];
    const lists = new Set(chat_lists.map(keyOf));
    if (seen > 0) this.chats.set(chat_id, { lastId: message_id, unread, seen, kind, notifications, lists });
    else this.chats.delete(chat_id);
    const read = { chat_id, last_read_inbox_message_id: message_id, unread_count: left };
    return [{ "@type": "updateChatReadInbox", ...read }, ...this.allCounts()];
  }

  /** What the program hears in place of an update. */
  correct(update: TdUpdate): readonly TdUpdate[] {
    if (update["@type"] === "updateUnreadChatCount" || update["@type"] === "updateUnreadMessageCount") {
      this.counts.set(`${update["@type"]} ${keyOf(update.chat_list)}`, update);
      return [this.withoutSeen(update)];
    }
    if (update["@type"] === "updateScopeNotificationSettings") {
      const scope = update.scope["@type"];
      if (update.notification_settings.mute_for > 0) this.mutedScopes.add(scope);
      else this.mutedScopes.delete(scope);
      return [update, ...this.allCounts()];
    }
    const chat = "chat_id" in update && this.chats.get(update.chat_id);
    if (!chat) return [update];
    switch (update["@type"]) {
      case "updateChatReadInbox":
        return [this.follow(chat, update), ...this.allCounts()];
      case "updateChatNotificationSettings":
        chat.notifications = update.notification_settings;
        return [update, ...this.allCounts()];
      case "updateChatAddedToList":
        chat.lists.add(keyOf(update.chat_list));
        return [update, ...this.allCounts()];
      case "updateChatRemovedFromList":
        chat.lists.delete(keyOf(update.chat_list));
        return [update, ...this.allCounts()];
      default:
        return [update];
    }
  }

  /** TDLib answers with the same counts. */
  correctAnswer<T extends { readonly "@type": string }>(answer: T): T {
    if (answer["@type"] !== "chat") return answer;
    const chat = answer as T & td.chat;
    const read = this.chats.get(chat.id);
    if (!read) return answer;
    return {
      ...chat,
      unread_count: Math.max(0, chat.unread_count - read.seen),
      last_read_inbox_message_id: Math.max(chat.last_read_inbox_message_id, read.lastId),
    };
  }

  /** Telegram counts more when messages arrive, and less when another device reads, the oldest first. */
  private follow(chat: SilentRead, update: td.updateChatReadInbox): td.updateChatReadInbox {
    const { chat_id, unread_count, last_read_inbox_message_id: lastId } = update;
    chat.seen = Math.max(0, chat.seen - Math.max(0, chat.unread - unread_count));
    chat.unread = unread_count;
    if (chat.seen === 0) this.chats.delete(chat_id);
    return {
      ...update,
      unread_count: unread_count - chat.seen,
      last_read_inbox_message_id: Math.max(lastId, chat.lastId),
    };
  }

  private allCounts(): Counts[] {
    return [...this.counts.values()].map((counts) => this.withoutSeen(counts));
  }

  private withoutSeen(counts: Counts): Counts {
    const list = keyOf(counts.chat_list);
    let seen = 0;
    for (const chat of this.chats.values()) {
      if (this.isMuted(chat) || !chat.lists.has(list)) continue;
      if (counts["@type"] === "updateUnreadMessageCount") seen += chat.seen;
      else if (chat.seen === chat.unread) seen += 1;
    }
    return { ...counts, unread_unmuted_count: Math.max(0, counts.unread_unmuted_count - seen) };
  }

  private isMuted({ kind, notifications }: SilentRead): boolean {
    if (notifications.use_default_mute_for) return this.mutedScopes.has(scopeOf(kind));
    return notifications.mute_for > 0;
  }
}

function scopeOf(kind: td.ChatType): Scope {
  if (kind["@type"] === "chatTypePrivate" || kind["@type"] === "chatTypeSecret")
    return "notificationSettingsScopePrivateChats";
  const isChannel = kind["@type"] === "chatTypeSupergroup" && kind.is_channel;
  return isChannel ? "notificationSettingsScopeChannelChats" : "notificationSettingsScopeGroupChats";
}

function keyOf(list: td.ChatList): string {
  return list["@type"] === "chatListFolder" ? `folder ${list.chat_folder_id}` : list["@type"];
}
