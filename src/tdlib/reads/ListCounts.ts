import type * as td from "../../../protocol/generated/td.ts";

type Counts = td.updateUnreadChatCount | td.updateUnreadMessageCount;

type ListKey = ReturnType<typeof keyOf>;
/** What the user has read of all that counts in a list. */
type Seen = Record<Counts["@type"], number>;

export type CountedChat = Pick<
  td.chat,
  "type" | "notification_settings" | "chat_lists" | "unread_count" | "is_marked_as_unread"
>;

export interface ReadChat {
  readonly chat: CountedChat;
  /** How many of its unread messages the user has read. */
  readonly count: number;
}

/** What is unread in each list of chats. TDLib goes on counting there what the user has read. */
export class ListCounts {
  /** What TDLib told last, and what the program heard of it. */
  private readonly counts = new Map<string, { readonly told: Counts; readonly heard: Counts }>();
  /** Muted ones, whose chats are muted with them unless they say otherwise. */
  private readonly mutedScopes = new Set<td.NotificationSettingsScope["@type"]>();

  follow({ scope, notification_settings }: td.updateScopeNotificationSettings): void {
    if (notification_settings.mute_for > 0) this.mutedScopes.add(scope["@type"]);
    else this.mutedScopes.delete(scope["@type"]);
  }

  correct(told: Counts, read: readonly ReadChat[]): Counts {
    return this.lower(told, this.countSeen(read));
  }

  /** Those that aren't what the program heard. */
  renew(read: readonly ReadChat[]): Counts[] {
    // Somebody who is always in ghost mode has hundreds of such chats, and each message that comes there asks for this.
    const seen = this.countSeen(read);
    return [...this.counts.values()].flatMap(({ told, heard }) => {
      const now = this.lower(told, seen);
      return now.unread_unmuted_count === heard.unread_unmuted_count ? [] : now;
    });
  }

  private lower(told: Counts, seen: ReadonlyMap<ListKey, Seen>): Counts {
    const name = keyOf(told.chat_list);
    const count = seen.get(name)?.[told["@type"]] ?? 0;
    const heard = { ...told, unread_unmuted_count: Math.max(0, told.unread_unmuted_count - count) };
    this.counts.set(`${told["@type"]} ${name}`, { told, heard });
    return heard;
  }

  private countSeen(read: readonly ReadChat[]): ReadonlyMap<ListKey, Seen> {
    const lists = new Map<ListKey, Seen>();
    for (const { chat, count } of read) {
      if (this.isMuted(chat)) continue;
      for (const name of chat.chat_lists.map(keyOf)) {
        const seen = lists.get(name) ?? { updateUnreadChatCount: 0, updateUnreadMessageCount: 0 };
        seen.updateUnreadMessageCount += count;
        if (count >= chat.unread_count && !chat.is_marked_as_unread) seen.updateUnreadChatCount += 1;
        lists.set(name, seen);
      }
    }
    return lists;
  }

  private isMuted({ type, notification_settings: own }: CountedChat): boolean {
    return own.use_default_mute_for ? this.mutedScopes.has(scopeOf(type)) : own.mute_for > 0;
  }
}

function scopeOf(type: td.ChatType): td.NotificationSettingsScope["@type"] {
  if (type["@type"] === "chatTypePrivate" || type["@type"] === "chatTypeSecret")
    return "notificationSettingsScopePrivateChats";
  const isChannel = type["@type"] === "chatTypeSupergroup" && type.is_channel;
  return isChannel ? "notificationSettingsScopeChannelChats" : "notificationSettingsScopeGroupChats";
}

const keyOf = (list: td.ChatList) =>
  list["@type"] === "chatListFolder" ? list.chat_folder_id : list["@type"];
