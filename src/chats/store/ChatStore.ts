import type * as td from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { FrameTask } from "../../base/FrameTask.ts";
import { watchTexts } from "../../l10n/watchTexts.ts";
import type { People } from "../../people/People.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "../../tdlib/TdObject.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { ChatPartings } from "../partings/ChatPartings.ts";
import type { ChatFilterOption } from "./ChatFilterOption.ts";
import { ChatFolders } from "./ChatFolders.ts";
import { ChatListRef } from "./ChatListRef.ts";
import { ChatSwitches } from "./ChatSwitches.ts";
import { ChatTable } from "./ChatTable.ts";
import { ListLoader } from "./ListLoader.ts";
import type { Notice } from "./NotificationRules.ts";
import { QuietLoading } from "./QuietLoading.ts";

/**
 * The chats of one account, as TDLib tells them. It announces each only once, so this hears everything from the
 * start and every list of chats reads from here. Listeners are told at most once a frame.
 */
export class ChatStore extends ChangeNotifier {
  readonly switches: ChatSwitches;
  readonly partings: ChatPartings;
  private readonly table: ChatTable;
  private readonly folders: ChatFolders;
  private readonly loader: ListLoader;
  private readonly quietLoading: QuietLoading;
  private readonly publishing = new FrameTask(() => this.publish());
  private readonly connections = new DisposableStore();

  constructor(
    private readonly td: Pick<
      TdAccount,
      "ask" | "emitLocalUpdate" | "preferences" | "query" | "updates" | "whenUpToDate"
    >,
    private readonly people: People,
    /** What neither a row nor a search tells of. */
    readonly unwanted: UnwantedMessages,
  ) {
    super();
    const changed = () => this.publishing.schedule();
    this.table = new ChatTable(people, unwanted, changed);
    this.switches = new ChatSwitches(td, this.table);
    this.partings = new ChatPartings(td, people, this.table);
    this.folders = new ChatFolders(changed);
    this.loader = new ListLoader((request) => this.query(request), changed);
    this.quietLoading = this.connections.add(new QuietLoading(this.loader));
    const renewTexts = () => this.table.renewTexts();
    this.connections.add(unwanted.addListener(renewTexts));
    this.connections.add(watchTexts(renewTexts));
    this.connections.add(people.changes.listen((change) => this.table.follow(change)));
    this.connections.add(td.updates.listen((update) => handle(this.handlers, update)));
  }

  override dispose(): void {
    this.connections.dispose();
    this.publishing.dispose();
    super.dispose();
  }

  query<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdAnswer<K>> {
    return this.td.query(request);
  }

  get updates(): TdAccount["updates"] {
    return this.td.updates;
  }

  /** Visible chats in their order, as of the last notification. */
  list(ref: ChatListRef): readonly ChatSummary[] {
    return this.table.list(ref);
  }

  get filters(): readonly ChatFilterOption[] {
    return this.folders.options;
  }

  get savedMessages(): ChatSummary | undefined {
    return this.table.savedMessages;
  }

  find(chatId: number): ChatSummary | undefined {
    return this.table.get(chatId);
  }

  /** How the user wants to be told of the chat's messages, unless it is muted. */
  noticeOf(chatId: number): Notice {
    return this.table.noticeOf(chatId);
  }

  /** The chat, asked of TDLib when it never told of it; undefined when there is none. */
  async request(chatId: number): Promise<ChatSummary | undefined> {
    const known = this.find(chatId);
    if (known) return known;
    return this.query({ "@type": "getChat", chat_id: chatId }).then(
      (chat) => this.ingest(chat),
      () => undefined,
    );
  }

  /** Makes sure that the user's own chat is known, also when nothing was ever saved there. */
  async openSavedMessages(): Promise<void> {
    const { myId } = this.people;
    if (!this.savedMessages && myId > 0) await this.openPrivateChat(myId);
  }

  /** The chat with a user, which TDLib makes when it doesn't exist yet. Fails when it can't. */
  async openPrivateChat(userId: number): Promise<ChatSummary | undefined> {
    return this.ingest(await this.query({ "@type": "createPrivateChat", user_id: userId, force: false }));
  }

  /** Asks for more chats of a list; resolves when they are here or can't come. */
  async load(list: ChatListRef, limit: number): Promise<void> {
    await this.loader.load(list, limit);
  }

  /** Goes on in the background until every chat is known. */
  loadRest(): void {
    this.quietLoading.start();
  }

  /** False when some chats may be missing. */
  async loadAll(list: ChatListRef, isWanted: () => boolean): Promise<boolean> {
    while (isWanted() && !this.loader.isExhausted(list)) {
      const known = this.list(list).length;
      await this.load(list, 100);
      this.publish();
      // TDLib had nothing to give although more may exist, as without a connection.
      if (this.list(list).length === known) break;
    }
    return this.loader.isExhausted(list);
  }

  /** The first chats of a list are still on their way. */
  isOpening(list: ChatListRef): boolean {
    return !this.loader.hasTried(list);
  }

  /** Why chats may be missing that Telegram was asked for. */
  errorOf(list: ChatListRef): unknown {
    return this.loader.errorOf(list);
  }

  /** Every chat of the list is known. */
  isComplete(list: ChatListRef): boolean {
    return this.loader.isExhausted(list);
  }

  /** Shows at once what the next frame would have shown. */
  publish(): void {
    this.publishing.dispose();
    this.table.updateLists();
    this.notifyListeners();
  }

  /** Changes a chat ahead of TDLib; the next frame shows it, since many may change together. */
  change(chatId: number, change: Partial<ChatSummary>): void {
    this.table.change(chatId, change);
  }

  /** The user wants the chat in a folder, or not there; undefined once Telegram has answered. */
  chooseMember(chatId: number, folderId: number, isMember: boolean | undefined): void {
    this.table.chooseMember(chatId, folderId, isMember);
  }

  /** Whom the user wants in a folder, or not any more, and Telegram doesn't know it yet. */
  chosenMembers(folderId: number): ReadonlyMap<number, boolean> {
    return this.table.chosenIn(folderId);
  }

  /** Takes in a chat that a request answered with; its row, if the answer is a chat. */
  ingest(chat: td.chat): ChatSummary | undefined {
    const row = TDParse.chat(chat);
    if (!row) return undefined;
    this.table.put(row, chat);
    this.applyFolders(row.chatId, chat.positions);
    return this.find(row.chatId);
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateNewChat: ({ chat }) => this.ingest(chat),
    updateChatFolders: (update) => this.folders.replace(update),
    updateUnreadChatCount: (update) => this.folders.applyCount(update),
    updateUnreadMessageCount: (update) => this.folders.applyCount(update),
    zelkUnreadDelta: (update) => this.folders.applyDelta(update),

    updateChatLastMessage: (update) => this.applyLastMessage(update),
    updateChatPosition: ({ chat_id, position }) => {
      this.table.change(chat_id, positionedAt([position]));
      this.applyFolder(chat_id, position);
    },
    updateChatAddedToList: ({ chat_id, chat_list }) => this.applyAdded(chat_id, ChatListRef.of(chat_list)),
    updateChatRemovedFromList: ({ chat_id, chat_list }) =>
      this.applyRemoved(chat_id, ChatListRef.of(chat_list)),
    updateChatDraftMessage: ({ chat_id, draft_message, positions }) => {
      this.table.change(chat_id, {
        ...nowhere,
        ...positionedAt(positions),
        draftText: TDParse.draftText(draft_message),
      });
      this.applyFolders(chat_id, positions);
    },
    updateChatReadInbox: ({ chat_id, unread_count, last_read_inbox_message_id: lastReadInboxMessageId }) =>
      this.table.change(chat_id, { unreadCount: unread_count, lastReadInboxMessageId }),
    updateChatIsMarkedAsUnread: ({ chat_id, is_marked_as_unread }) =>
      this.table.change(chat_id, { isMarkedAsUnread: is_marked_as_unread }),
    updateChatNotificationSettings: ({ chat_id, notification_settings }) =>
      this.table.changeNotifications(chat_id, notification_settings),
    updateScopeNotificationSettings: (update) => this.table.changeScope(update),
  };

  private applyLastMessage({ chat_id, last_message, positions }: td.updateChatLastMessage): void {
    const lastMessage = last_message ? TDParse.message(last_message) : undefined;
    this.table.changeLastMessage(chat_id, last_message?.content, {
      ...nowhere,
      ...positionedAt(positions),
      lastMessage,
      lastMessageId: lastMessage?.id ?? 0,
      lastMessageDate: lastMessage?.date ?? 0,
    });
    this.applyFolders(chat_id, positions);
  }

  /** Takes all positions of a chat: it has left every folder that isn't named. */
  private applyFolders(chatId: number, positions: readonly td.chatPosition[]): void {
    for (const { folderId } of this.filters) {
      const isNamed = positions.some(({ list }) => ChatListRef.of(list) === folderId);
      if (folderId !== undefined && !isNamed) this.table.setFolderOrder(chatId, folderId, 0n);
    }
    for (const position of positions) this.applyFolder(chatId, position);
  }

  private applyFolder(chatId: number, position: td.chatPosition): void {
    const list = ChatListRef.of(position.list);
    if (typeof list !== "number") return;
    this.knowFolder(list);
    this.table.setFolderOrder(chatId, list, TdJson.int64(position, "order") ?? 0n);
  }

  private applyAdded(chatId: number, list: ChatListRef | undefined): void {
    this.table.setRemoved(chatId, false);
    // Its position comes separately, and may have come already.
    if (typeof list === "number" && !this.table.isInFolder(chatId, list)) {
      this.table.setFolderOrder(chatId, list, 1n);
    }
  }

  private applyRemoved(chatId: number, list: ChatListRef | undefined): void {
    if (list === "main") this.table.change(chatId, { mainOrder: 0n });
    else if (list === "archive") this.table.change(chatId, { archiveOrder: 0n });
    else if (list !== undefined) this.table.setFolderOrder(chatId, list, 0n);
  }

  private knowFolder(folderId: number): void {
    if (this.folders.has(folderId)) return;
    this.folders.add(folderId);
    this.query({ "@type": "getChatFolder", chat_folder_id: folderId }).then(
      (folder) => this.folders.has(folderId) && this.folders.add(folderId, folder),
      // It keeps its number as its name.
      () => {},
    );
  }
}

/** Where a chat stands that no position puts anywhere. */
const nowhere = { mainOrder: 0n, archiveOrder: 0n, isPinned: false, isProxySponsored: false };

/** What positions say of the main list and the archive. A chat is pinned in the one where it stands. */
function positionedAt(positions: readonly td.chatPosition[]): Partial<ChatSummary> {
  const fields: { -readonly [K in keyof ChatSummary]?: ChatSummary[K] } = {};
  for (const position of positions) {
    const list = ChatListRef.of(position.list);
    const order = TdJson.int64(position, "order");
    if (list === "archive" && order !== undefined) {
      fields.archiveOrder = order;
      if (order > 0n) fields.isPinned = position.is_pinned;
    }
    if (list !== "main") continue;
    const isProxySponsored = position.source?.["@type"] === "chatSourceMtprotoProxy";
    fields.mainOrder = order ?? 0n;
    fields.isProxySponsored = isProxySponsored;
    fields.isPinned = isProxySponsored || position.is_pinned || (fields.isPinned ?? false);
  }
  return fields;
}
