import type * as td from "../../protocol/generated/td.ts";
import type { Received } from "../core/requests.ts";
import { type Chat, serverId } from "./Chat.ts";

export type ListKey = "main" | "archive" | `folder:${number}`;

export function keyOfList(list: Received<td.ChatList$Input> | undefined): ListKey {
  if (list?.["@type"] === "chatListArchive") return "archive";
  return list?.["@type"] === "chatListFolder" ? `folder:${list.chat_folder_id}` : "main";
}

export function listOfKey(key: ListKey): td.ChatList {
  if (key === "main") return { "@type": "chatListMain" };
  if (key === "archive") return { "@type": "chatListArchive" };
  return { "@type": "chatListFolder", chat_folder_id: Number(key.slice("folder:".length)) };
}

/** Pinned chats stand above every date. */
const firstPinnedDate = 2_147_000_000n;

/** The place that a chat has by its newest message. */
export function writtenPlace({ messages: { newest }, emptiedPlace }: Chat): bigint {
  return newest ? (BigInt(newest.date) << 32n) + BigInt(serverId(newest.id)) : emptiedPlace;
}

/** The place of a chat in a list; 0 when it has none. */
export function orderIn(chat: Chat, key: ListKey): bigint {
  const rank = chat.pinned.get(key);
  if (rank !== undefined) return (firstPinnedDate + BigInt(rank)) << 32n;
  const drafted = BigInt(chat.record.draft_message?.date ?? 0) << 32n;
  const written = writtenPlace(chat);
  return drafted > written ? drafted : written;
}

export function matchesFolder(
  chat: Chat,
  folder: td.chatFolder,
  kind: "contact" | "nonContact" | "bot" | "group" | "channel",
  isMuted: boolean,
): boolean {
  if (folder.pinned_chat_ids.includes(chat.id) || folder.included_chat_ids.includes(chat.id)) return true;
  if (folder.excluded_chat_ids.includes(chat.id)) return false;
  const mentioned = chat.record.unread_mention_count > 0;
  if (folder.exclude_muted && isMuted && !mentioned) return false;
  if (folder.exclude_read && !chat.isUnread) return false;
  if (folder.exclude_archived && chat.home === "archive") return false;
  return {
    contact: folder.include_contacts,
    nonContact: folder.include_non_contacts,
    bot: folder.include_bots,
    group: folder.include_groups,
    channel: folder.include_channels,
  }[kind];
}

interface Share {
  readonly messages: number;
  readonly muted: boolean;
  readonly marked: boolean;
}

/** Unread counts of one list, kept up to date by what each chat adds to them. */
export class UnreadTally {
  private readonly shares = new Map<number, Share>();
  private messages = 0;
  private unmutedMessages = 0;
  private chats = 0;
  private unmutedChats = 0;
  private markedChats = 0;
  private unmutedMarkedChats = 0;

  has(chat: Chat): boolean {
    return this.shares.has(chat.id);
  }

  set(chat: Chat, isInList: boolean, isMuted: boolean): void {
    const old = this.shares.get(chat.id);
    if (old) this.add(old, -1);
    if (!isInList) {
      this.shares.delete(chat.id);
      return;
    }
    const share: Share = {
      messages: chat.record.unread_count,
      muted: isMuted,
      marked: chat.record.is_marked_as_unread,
    };
    this.shares.set(chat.id, share);
    this.add(share, 1);
  }

  private add(share: Share, sign: 1 | -1): void {
    const unread = share.messages > 0 || share.marked ? sign : 0;
    const marked = share.marked && share.messages === 0 ? sign : 0;
    this.messages += sign * share.messages;
    this.chats += unread;
    this.markedChats += marked;
    if (share.muted) return;
    this.unmutedMessages += sign * share.messages;
    this.unmutedChats += unread;
    this.unmutedMarkedChats += marked;
  }

  updates(key: ListKey): [td.updateUnreadMessageCount, td.updateUnreadChatCount] {
    const chat_list = listOfKey(key);
    return [
      {
        "@type": "updateUnreadMessageCount",
        chat_list,
        unread_count: this.messages,
        unread_unmuted_count: this.unmutedMessages,
      },
      {
        "@type": "updateUnreadChatCount",
        chat_list,
        total_count: this.shares.size,
        unread_count: this.chats,
        unread_unmuted_count: this.unmutedChats,
        marked_as_unread_count: this.markedChats,
        marked_as_unread_unmuted_count: this.unmutedMarkedChats,
      },
    ];
  }
}
