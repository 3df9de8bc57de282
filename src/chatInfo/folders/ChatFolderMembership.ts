import type { Chat, chatFolder } from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import { LatestRun } from "../../base/LatestRun.ts";
import { Reader } from "../../base/Reader.ts";
import type { Account } from "../../models/Account.ts";
import { allTold } from "../../tdlib/choices/allTold.ts";
import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import { Unfinished } from "../../tdlib/Unfinished.ts";
import { withMembership } from "./withMembership.ts";

interface ListedFolder {
  readonly id: number;
  readonly title: string;
  readonly hasChat: boolean;
  /** False when TDLib doesn't say what is in it, and as long as Telegram hasn't made it. */
  readonly canEdit: boolean;
}

const unfinishedFolder = Unfinished.kind("folder", Reader.text);
/** TDLib takes a folder as a whole: two chats that change it at once would undo each other's place there. */
const edits = perAccount((_: TdAccount) => ({ last: Promise.resolve() }));

/** Which of the account's folders hold a chat. */
export class ChatFolderMembership extends ChangeNotifier {
  static readonly of = perAccount((account: Account, chatId: number) =>
    account.td.resources.add(new ChatFolderMembership(chatId, account)),
  );

  folders: readonly ListedFolder[] = emptyList;
  /** The name of a new folder that the user hasn't finished, or that Telegram didn't take. */
  readonly unfinishedName: Unfinished<string>;
  /** Folders that the user wants with this chat in them, by their names. */
  readonly newFolders: PendingChoices<Record<string, true>>;
  isLoading = true;
  hasFailed = false;
  private definitions: ReadonlyMap<number, chatFolder | undefined> = new Map();
  /** Where the chat stands, also by the folders' own rules. */
  private listedIn: ReadonlySet<number> = new Set();
  private readonly choices = new Map<number, PendingChoices<{ isMember: boolean }>>();
  private readonly following: Disposable;
  private readonly loading = new LatestRun();

  constructor(
    private readonly chatId: number,
    private readonly account: Pick<Account, "td" | "people" | "chats">,
  ) {
    super();
    this.unfinishedName = unfinishedFolder(account.td, chatId);
    this.newFolders = new PendingChoices<Record<string, true>>(account.td, `newFolder/${chatId}`, (names) =>
      allTold(Object.keys(names).map((name) => this.make(name))),
    );
    this.newFolders.addListener(() => this.show());
    this.following = account.td.updates.listen(
      (update) => update["@type"] === "updateChatFolders" && void this.load(),
    );
  }

  override dispose(): void {
    this.following.dispose();
    super.dispose();
  }

  async load(): Promise<void> {
    const { td, chats } = this.account;
    const isLatest = this.loading.next();
    if (this.hasFailed) {
      this.isLoading = true;
      this.hasFailed = false;
      this.notifyListeners();
    }
    const ids = chats.filters.flatMap(({ folderId }) => folderId ?? []);
    const [chat, ...folders] = await Promise.all([
      td.ask({ "@type": "getChat", chat_id: this.chatId }),
      ...ids.map((id) => td.ask({ "@type": "getChatFolder", chat_folder_id: id })),
    ]);
    // The folders changed meanwhile.
    if (!isLatest()) return;
    this.isLoading = false;
    this.hasFailed = chat === undefined;
    if (chat) {
      this.definitions = new Map(ids.map((id, index) => [id, folders[index]]));
      this.listedIn = foldersOf(chat);
    }
    this.show();
  }

  /** Telegram keeps no folder without chats: taking this one out deletes it. */
  isOnlyChatOf(folderId: number): boolean {
    const folder = this.definitions.get(folderId);
    if (!folder) return false;
    // Telegram may not know yet which ones the user has put in or taken out.
    const chosen = this.account.chats.chosenMembers(folderId);
    const all = [...folder.pinned_chat_ids, ...folder.included_chat_ids, ...chosen.keys()];
    const others = all.filter((id) => id !== this.chatId && (chosen.get(id) ?? true));
    return isEmpty({ ...folder, pinned_chat_ids: [], included_chat_ids: others });
  }

  /** Fails when Telegram refuses; the chat is where it was then. */
  setMember(folderId: number, isMember: boolean): Promise<void> {
    return this.choiceOf(folderId).choose({ isMember });
  }

  /** Whether the folder is to hold the chat, if Telegram doesn't know that yet. */
  choiceOf(folderId: number): PendingChoices<{ isMember: boolean }> {
    const known = this.choices.get(folderId);
    if (known) return known;
    const choice = new PendingChoices<{ isMember: boolean }>(
      this.account.td,
      `folder/${folderId}/${this.chatId}`,
      ({ isMember = false }) => this.editInTurn(folderId, isMember),
    );
    const show = () => this.account.chats.chooseMember(this.chatId, folderId, choice.value.isMember);
    show();
    choice.addListener(() => {
      show();
      this.show();
    });
    this.choices.set(folderId, choice);
    return choice;
  }

  /** A folder with this chat alone. Fails when Telegram refuses. */
  async create(name: string): Promise<void> {
    const making = this.newFolders.choose({ [name]: true });
    this.unfinishedName.keep(undefined);
    try {
      await making;
    } catch (error) {
      this.unfinishedName.keep(name);
      throw error;
    }
  }

  private async make(name: string): Promise<void> {
    const { td, chats } = this.account;
    const namesakes = chats.filters.filter(({ title }) => title === name);
    const folders = await Promise.all(
      namesakes.map(({ folderId: id = 0 }) => td.ask({ "@type": "getChatFolder", chat_folder_id: id })),
    );
    // The program ended before it heard that there is one.
    if (folders.some((folder) => folder?.included_chat_ids.includes(this.chatId))) return;
    await td.query({
      "@type": "createChatFolder",
      folder: {
        "@type": "chatFolder",
        name: { "@type": "chatFolderName", text: { "@type": "formattedText", text: name } },
        color_id: -1,
        included_chat_ids: [this.chatId],
      },
    });
  }

  private editInTurn(folderId: number, isMember: boolean): Promise<void> {
    const turns = edits(this.account.td);
    const editing = turns.last.then(() => this.edit(folderId, isMember));
    turns.last = editing.catch(() => {});
    return editing;
  }

  private async edit(folderId: number, isMember: boolean): Promise<void> {
    const { td } = this.account;
    // It may have been changed elsewhere: TDLib is told so, and only then asks Telegram how.
    await td.whenUpToDate();
    const present = await td.query({ "@type": "getChatFolder", chat_folder_id: folderId });
    const isTakenIn = this.isTakenIn(present);
    let folder = withMembership(present, this.chatId, isMember, isTakenIn);
    if (isEmpty(folder)) {
      // It would be gone before the turn of those that the user has put there since.
      const coming = [...this.account.chats.chosenMembers(folderId)].filter(([, isChosen]) => isChosen);
      folder = { ...folder, included_chat_ids: coming.map(([id]) => id) };
    }
    if (isEmpty(folder)) {
      await td.query({ "@type": "deleteChatFolder", chat_folder_id: folderId, leave_chat_ids: [] });
      return;
    }
    await td.query({ "@type": "editChatFolder", chat_folder_id: folderId, folder });
    this.definitions = new Map(this.definitions).set(folderId, folder);
    const listedIn = new Set(this.listedIn);
    if (isMember && isTakenIn) listedIn.add(folderId);
    else listedIn.delete(folderId);
    this.listedIn = listedIn;
  }

  /** Whether the folder takes in the chat by itself, as it is now: one that lists what is unread has no read ones to leave out. */
  private isTakenIn(folder: chatFolder): boolean {
    const { chats, people } = this.account;
    const summary = chats.find(this.chatId);
    const isRead = !summary?.unreadCount && !summary?.isMarkedAsUnread;
    if ((folder.exclude_read && isRead) || (folder.exclude_muted && summary?.isMuted)) return false;
    if (folder.exclude_archived && (summary?.archiveOrder ?? 0n) > 0n) return false;
    if (summary?.kind === "group") return folder.include_groups;
    if (summary?.kind === "channel") return folder.include_channels;
    const person = people.person(summary?.userId ?? 0);
    if (person?.isBot) return folder.include_bots;
    const isKnown = person?.isContact || person?.id === people.myId;
    return isKnown ? folder.include_contacts : folder.include_non_contacts;
  }

  private show(): void {
    const made = this.account.chats.filters.flatMap(({ folderId: id, title }) => {
      if (id === undefined || !this.definitions.has(id)) return [];
      const folder = this.definitions.get(id);
      const hasChat = this.choiceOf(id).value.isMember ?? this.holdsChat(id, folder);
      return { id, title, hasChat, canEdit: folder !== undefined };
    });
    const waiting = Object.keys(this.newFolders.value).filter((name) =>
      made.every(({ title }) => title !== name),
    );
    const unmade = waiting.map((title, index) => ({ id: -1 - index, title, hasChat: true, canEdit: false }));
    this.folders = [...made, ...unmade];
    this.notifyListeners();
  }

  private holdsChat(id: number, folder: chatFolder | undefined): boolean {
    const { pinned_chat_ids = [], included_chat_ids = [], excluded_chat_ids = [] } = folder ?? {};
    const isNamed = [...pinned_chat_ids, ...included_chat_ids].includes(this.chatId);
    return isNamed || (this.listedIn.has(id) && !excluded_chat_ids.includes(this.chatId));
  }
}

/** It names no chat, and takes in none by itself. */
function isEmpty(folder: chatFolder): boolean {
  const { include_contacts, include_non_contacts, include_bots, include_groups, include_channels } = folder;
  const rules = [include_contacts, include_non_contacts, include_bots, include_groups, include_channels];
  return !rules.includes(true) && folder.pinned_chat_ids.length + folder.included_chat_ids.length === 0;
}

function foldersOf({ chat_lists, positions }: Chat): ReadonlySet<number> {
  const held = positions.filter((position) => (TdJson.int64(position, "order") ?? 0n) > 0n);
  const lists = [...chat_lists, ...held.map(({ list }) => list)];
  return new Set(lists.flatMap((list) => (list["@type"] === "chatListFolder" ? list.chat_folder_id : [])));
}
