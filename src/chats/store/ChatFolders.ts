import type * as td from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TdUpdateOf } from "../../tdlib/TdUpdate.ts";
import type { ChatFilterOption } from "./ChatFilterOption.ts";
import { ChatListRef } from "./ChatListRef.ts";

interface Folder {
  readonly id: number;
  readonly title: string;
}

interface Counts {
  readonly unreadChatCount: number;
  readonly unreadMessageCount: number;
}

const noCounts: Counts = { unreadChatCount: 0, unreadMessageCount: 0 };

/** The account's chat folders, and how much is unread in each list. */
export class ChatFolders {
  private folders: readonly Folder[] = [];
  private readonly counts = new Map<ChatListRef, Counts>();
  private shownOptions: readonly ChatFilterOption[] = [];

  constructor(private readonly onChange: () => void) {
    this.build();
  }

  /** All chats first, then the folders in the user's order. */
  get options(): readonly ChatFilterOption[] {
    return this.shownOptions;
  }

  has(folderId: number): boolean {
    return this.folders.some((folder) => folder.id === folderId);
  }

  /** TDLib's whole list of folders. */
  replace({ chat_folders }: td.updateChatFolders): void {
    this.folders = chat_folders.map(({ id, name }) => ({ id, title: name.text.text }));
    this.build();
  }

  /** A folder that TDLib mentioned before it listed it; without a description it goes by its number. */
  add(id: number, folder?: td.chatFolder): void {
    const title = folder?.name.text.text ?? AppStrings.t("chatInfoFolderName", { value1: id });
    const named = { id, title };
    this.folders = this.has(id)
      ? this.folders.map((other) => (other.id === id ? named : other))
      : [...this.folders, named];
    this.build();
  }

  applyCount(update: td.updateUnreadChatCount | td.updateUnreadMessageCount): void {
    const list = ChatListRef.of(update.chat_list);
    if (list === undefined || list === "archive") return;
    const count = update.unread_unmuted_count;
    const isOfChats = update["@type"] === "updateUnreadChatCount";
    this.setCounts(list, isOfChats ? { unreadChatCount: count } : { unreadMessageCount: count });
  }

  /** The program itself read something, and tells before TDLib does. */
  applyDelta(update: TdUpdateOf<"zelkUnreadDelta">): void {
    const list = ChatListRef.of(update.chat_list);
    if (list === undefined || list === "archive") return;
    const { unreadChatCount, unreadMessageCount } = this.countsOf(list);
    this.setCounts(list, {
      unreadChatCount: Math.max(0, unreadChatCount + update.chat_delta),
      unreadMessageCount: Math.max(0, unreadMessageCount + update.message_delta),
    });
  }

  private countsOf(list: ChatListRef): Counts {
    return this.counts.get(list) ?? noCounts;
  }

  private setCounts(list: ChatListRef, change: Partial<Counts>): void {
    const old = this.countsOf(list);
    const next = { ...old, ...change };
    if (next.unreadChatCount === old.unreadChatCount && next.unreadMessageCount === old.unreadMessageCount)
      return;
    this.counts.set(list, next);
    this.build();
  }

  private build(): void {
    this.shownOptions = [
      { title: "topicChatAllFilter", ...this.countsOf("main") },
      ...this.folders.map(({ id, title }) => ({ title, folderId: id, ...this.countsOf(id) })),
    ];
    this.onChange();
  }
}
