import { AppStrings } from "../../l10n/AppStrings.ts";
import { isTdObject, TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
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
  replace(update: TdObject): void {
    const entries =
      TdJson.objects(update, "chat_folders") ?? TdJson.objects(update, "chat_folder_infos") ?? [];
    this.folders = entries.flatMap((entry) => {
      const id = TdJson.integer(entry, "id") ?? TdJson.integer(entry, "chat_folder_id");
      return id === undefined ? [] : [{ id, title: titleOf(entry, id) }];
    });
    this.build();
  }

  /** A folder that TDLib mentioned before it listed it; without a description it goes by its number. */
  add(id: number, folder: TdObject = {}): void {
    const named = { id, title: titleOf(folder, id) };
    this.folders = this.has(id)
      ? this.folders.map((other) => (other.id === id ? named : other))
      : [...this.folders, named];
    this.build();
  }

  applyCount(update: TdObject): void {
    const list = ChatListRef.of(TdJson.obj(update, "chat_list"));
    if (list === undefined || list === "archive") return;
    const count = TdJson.integer(update, "unread_unmuted_count") ?? 0;
    const isOfChats = update["@type"] === "updateUnreadChatCount";
    this.setCounts(list, isOfChats ? { unreadChatCount: count } : { unreadMessageCount: count });
  }

  /** The program itself read something, and tells before TDLib does. */
  applyDelta(update: TdObject): void {
    const list = ChatListRef.of(TdJson.obj(update, "chat_list"));
    if (list === undefined || list === "archive") return;
    const { unreadChatCount, unreadMessageCount } = this.countsOf(list);
    const changed = (count: number, key: string) => Math.max(0, count + (TdJson.integer(update, key) ?? 0));
    this.setCounts(list, {
      unreadChatCount: changed(unreadChatCount, "chat_delta"),
      unreadMessageCount: changed(unreadMessageCount, "message_delta"),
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

function titleOf(folder: TdObject, id: number): string {
  const name = TdJson.obj(TdJson.obj(folder, "name"), "text");
  const candidates = [name?.text, isTdObject(folder.title) ? folder.title.text : folder.title, folder.name];
  const title = candidates.find((candidate) => typeof candidate === "string");
  return typeof title === "string" ? title : AppStrings.t("chatInfoFolderName", { value1: id });
}
