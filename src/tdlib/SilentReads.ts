import type * as td from "../../protocol/generated/td.ts";
import { Reader } from "../base/Reader.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { readStored } from "../platform/readStored.ts";
import { remember } from "../platform/remember.ts";
import type { LocalUpdate } from "./LocalUpdate.ts";
import type { TdUpdate } from "./TdUpdate.ts";

type ReadSilently = Extract<LocalUpdate, { readonly "@type": "zelkReadSilently" }>;
type Scope = td.NotificationSettingsScope["@type"];
type ReadState = Pick<td.updateChatReadInbox, "last_read_inbox_message_id" | "unread_count">;
type Counts = td.updateUnreadChatCount | td.updateUnreadMessageCount;
/** What the user has seen of all that counts in a list. */
type Seen = Record<Counts["@type"], number>;

/** What the next run has to know. */
interface Kept {
  lastId: number;
  /** How far Telegram knows the chat read. */
  toldId: number;
  /** What Telegram counts as unread. */
  unread: number;
  /** How much of that the user has seen. */
  seen: number;
}

interface SilentRead extends Kept {
  /** So much was seen before so many unread ones were deleted. TDLib tells only then which. */
  readonly earlier?: { readonly seen: number; readonly deleted: number };
  readonly kind: td.ChatType;
  notifications: td.chatNotificationSettings;
  readonly lists: Set<string>;
}

const { number } = Reader;
const readKept = Reader.fields<Kept>({
  lastId: number,
  toldId: number,
  unread: number,
  seen: number,
});

/**
 * What the user read without telling Telegram, which goes on counting it as unread: its counts go through here, so
 * that the program shows only what the user hasn't seen.
 */
export class SilentReads {
  private readonly chats = new Map<number, SilentRead>();
  /** What Telegram told last, and what the program heard of it. */
  private readonly counts = new Map<string, { readonly told: Counts; readonly heard: Counts }>();
  /** Muted ones, whose chats are muted with them unless they say otherwise. */
  private readonly mutedScopes = new Set<Scope>();

  constructor(
    private readonly preferences: Preferences,
    private readonly tell: (chatId: number, messageId: number) => void,
  ) {}

  /** What the program hears when the user has read on in a chat. */
  read({
    chat_id,
    message_id,
    told_message_id,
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
    const toldId = old?.toldId ?? told_message_id;
    const lists = new Set(chat_lists.map(keyOf));
    this.set(chat_id, { lastId: message_id, toldId, unread, seen, kind, notifications, lists });
    const read = { chat_id, last_read_inbox_message_id: message_id, unread_count: left };
    return [{ "@type": "updateChatReadInbox", ...read }, ...this.otherCounts()];
  }

  /** Telegram may know of it. */
  confess(chatId: number): void {
    const read = this.chats.get(chatId);
    if (read) this.tell(chatId, read.lastId);
  }

  /** What the program hears in place of an update. */
  correct(update: TdUpdate): readonly TdUpdate[] {
    if (update["@type"] === "updateUnreadChatCount" || update["@type"] === "updateUnreadMessageCount") {
      const heard = withoutSeen(update, this.seenByList());
      this.counts.set(`${update["@type"]} ${keyOf(update.chat_list)}`, { told: update, heard });
      return [heard];
    }
    if (update["@type"] === "updateScopeNotificationSettings") {
      const scope = update.scope["@type"];
      if (update.notification_settings.mute_for > 0) this.mutedScopes.add(scope);
      else this.mutedScopes.delete(scope);
      return [update, ...this.otherCounts()];
    }
    if (update["@type"] === "updateNewChat") return this.recall(update);
    const chat = "chat_id" in update && this.chats.get(update.chat_id);
    if (!chat) return [update];
    switch (update["@type"]) {
      case "updateChatReadInbox":
        return [this.follow(chat, update), ...this.otherCounts()];
      case "updateDeleteMessages":
        return [update, ...this.forget(chat, update)];
      case "updateChatNotificationSettings":
        chat.notifications = update.notification_settings;
        return [update, ...this.otherCounts()];
      case "updateChatAddedToList":
        chat.lists.add(keyOf(update.chat_list));
        return [update, ...this.otherCounts()];
      case "updateChatRemovedFromList":
        chat.lists.delete(keyOf(update.chat_list));
        return [update, ...this.otherCounts()];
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

  /** An earlier run may know more than Telegram. */
  private recall(update: td.updateNewChat): readonly TdUpdate[] {
    const { chat } = update;
    const kept = readStored(this.preferences, keyFor(chat.id), readKept);
    if (!kept) return [update];
    const read = {
      ...kept,
      kind: chat.type,
      notifications: chat.notification_settings,
      lists: new Set(chat.chat_lists.map(keyOf)),
    };
    this.chats.set(chat.id, read);
    return [{ ...update, chat: { ...chat, ...this.countAnew(chat.id, read, chat) } }, ...this.otherCounts()];
  }

  private follow(chat: SilentRead, update: td.updateChatReadInbox): td.updateChatReadInbox {
    return { ...update, ...this.countAnew(update.chat_id, chat, update) };
  }

  /** Of what was deleted, the user may have seen some. */
  private forget(chat: SilentRead, { chat_id, message_ids }: td.updateDeleteMessages): readonly TdUpdate[] {
    const { earlier, toldId, lastId, unread } = chat;
    if (!earlier) return [];
    const wereSeen = message_ids.filter((id) => id > toldId && id <= lastId).length;
    const seen = Math.min(unread, earlier.seen - Math.min(wereSeen, earlier.deleted));
    this.set(chat_id, { ...chat, seen, earlier: undefined });
    const read = { chat_id, last_read_inbox_message_id: lastId, unread_count: unread - seen };
    return [{ "@type": "updateChatReadInbox", ...read }, ...this.otherCounts()];
  }

  /** Telegram counts more when messages arrive, and less when another device reads, the oldest first, or some are deleted. */
  private countAnew(chatId: number, chat: SilentRead, told: ReadState): ReadState {
    const { unread_count: unread, last_read_inbox_message_id: toldId } = told;
    const isRead = toldId > chat.toldId;
    const fewer = Math.max(0, chat.unread - unread);
    const seen = isRead && toldId >= chat.lastId ? 0 : Math.max(0, chat.seen - fewer);
    const before = chat.earlier ?? { seen: chat.seen, deleted: 0 };
    const mayBeDeleted = fewer > 0 && !isRead && unread > 0;
    const earlier = mayBeDeleted ? { seen: before.seen, deleted: before.deleted + fewer } : undefined;
    this.set(chatId, { ...chat, toldId, unread, seen, earlier });
    return {
      unread_count: unread - seen,
      last_read_inbox_message_id: Math.max(toldId, chat.lastId),
    };
  }

  private set(chatId: number, read: SilentRead): void {
    const before = this.chats.get(chatId);
    if (read.seen > 0 || read.earlier) this.chats.set(chatId, read);
    else this.chats.delete(chatId);
    if (before?.seen === read.seen && before.lastId === read.lastId) return;
    const { lastId, toldId, unread, seen } = read;
    const kept: Kept = { lastId, toldId, unread, seen };
    remember(this.preferences, keyFor(chatId), read.seen > 0 ? JSON.stringify(kept) : undefined);
  }

  /** Those that aren't what the program heard. At the start, hundreds of chats may change them one after the other. */
  private otherCounts(): Counts[] {
    const seen = this.seenByList();
    return [...this.counts].flatMap(([key, { told, heard }]) => {
      const counts = withoutSeen(told, seen);
      if (counts.unread_unmuted_count === heard.unread_unmuted_count) return [];
      this.counts.set(key, { told, heard: counts });
      return [counts];
    });
  }

  private seenByList(): ReadonlyMap<string, Seen> {
    const lists = new Map<string, Seen>();
    for (const chat of this.chats.values()) {
      if (this.isMuted(chat)) continue;
      for (const list of chat.lists) {
        const seen = lists.get(list) ?? { updateUnreadChatCount: 0, updateUnreadMessageCount: 0 };
        seen.updateUnreadMessageCount += chat.seen;
        if (chat.seen === chat.unread) seen.updateUnreadChatCount += 1;
        lists.set(list, seen);
      }
    }
    return lists;
  }

  private isMuted({ kind, notifications }: SilentRead): boolean {
    if (notifications.use_default_mute_for) return this.mutedScopes.has(scopeOf(kind));
    return notifications.mute_for > 0;
  }
}

function withoutSeen(counts: Counts, lists: ReadonlyMap<string, Seen>): Counts {
  const seen = lists.get(keyOf(counts.chat_list))?.[counts["@type"]] ?? 0;
  return { ...counts, unread_unmuted_count: Math.max(0, counts.unread_unmuted_count - seen) };
}

function scopeOf(kind: td.ChatType): Scope {
  if (kind["@type"] === "chatTypePrivate" || kind["@type"] === "chatTypeSecret")
    return "notificationSettingsScopePrivateChats";
  const isChannel = kind["@type"] === "chatTypeSupergroup" && kind.is_channel;
  return isChannel ? "notificationSettingsScopeChannelChats" : "notificationSettingsScopeGroupChats";
}

const keyFor = (chatId: number) => `silentRead.${chatId}`;

function keyOf(list: td.ChatList): string {
  return list["@type"] === "chatListFolder" ? `folder ${list.chat_folder_id}` : list["@type"];
}
