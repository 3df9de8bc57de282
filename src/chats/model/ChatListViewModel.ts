import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import type { ReadReceiptPolicy } from "../../chat/model/ChatModelServices.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { pinErrorNotice } from "../../l10n/pinErrorNotice.ts";
import type { Account } from "../../models/Account.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { ChatFilterOption } from "../store/ChatFilterOption.ts";
import type { ChatListRef } from "../store/ChatListRef.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import { ChatListActions } from "./ChatListActions.ts";
import type { ChatListController } from "./ChatListController.ts";

const firstPage = 36;
const laterPage = 100;
const archiveAfterMs = 1_500;
const restAfterMs = 5_000;

/** A list of chats on a screen: which folder it shows, and what the user does there. The account's chats are shared. */
export class ChatListViewModel extends ChangeNotifier {
  /** A key or text that the screen shows once. */
  notice: string | null = null;
  readonly store: ChatStore;
  private readonly actions: ChatListActions;
  private readonly connections = new DisposableStore();
  private isActive = false;

  constructor(
    account: Pick<Account, "chats" | "td" | "topics">,
    ghostMode: ReadReceiptPolicy,
    /** Which folder is shown. */
    private readonly choice: Pick<ChatListController, "folderId"> = { folderId: undefined },
  ) {
    super();
    this.store = account.chats;
    this.actions = new ChatListActions(account, ghostMode);
  }

  /** Starts loading and following the chats, until `dispose`. */
  onAppear(): void {
    if (this.isActive) return;
    this.isActive = true;
    this.connections.add(this.store.addListener(() => this.follow()));
    void this.store.load(this.activeList, firstPage);
    this.after(archiveAfterMs, () => void this.store.load("archive", laterPage));
    this.after(restAfterMs, () => this.store.loadRest());
  }

  override dispose(): void {
    this.isActive = false;
    this.connections.dispose();
    super.dispose();
  }

  /** Visible chats of the selected filter; a new list object when anything in it changed. */
  get chats(): readonly ChatSummary[] {
    return this.store.list(this.activeList);
  }

  get archivedChats(): readonly ChatSummary[] {
    return this.store.list("archive");
  }

  /** All chats first, then the user's folders. */
  get filters(): readonly ChatFilterOption[] {
    return this.store.filters;
  }

  get selectedFilter(): ChatFilterOption {
    const { filters } = this;
    return filters.find((option) => option.folderId === this.choice.folderId) ?? filters[0]!;
  }

  get isAllFilter(): boolean {
    return this.choice.folderId === undefined;
  }

  /** There is nothing to show yet, and it isn't known whether there will be. */
  get isInitialLoading(): boolean {
    return this.chats.length === 0 && this.store.isOpening(this.activeList);
  }

  /** Why there is nothing to show: it couldn't be loaded. */
  get loadError(): unknown {
    return this.chats.length === 0 ? this.store.errorOf(this.activeList) : undefined;
  }

  selectFilter({ folderId }: ChatFilterOption): void {
    if (folderId === this.choice.folderId) return;
    this.choice.folderId = folderId;
    this.loadMore();
    this.notifyListeners();
  }

  selectAllFilter(): void {
    this.selectFilter(this.filters[0]!);
  }

  loadMore(): void {
    void this.store.load(this.activeList, laterPage);
  }

  markRead(chat: ChatSummary): void {
    this.actions.markRead(chat).catch(showFailure);
  }

  /** For whoever chooses a chat in a list: a conversation that is open already takes no mark off by itself. */
  takeMarkOff(chat: ChatSummary): void {
    if (chat.isMarkedAsUnread && chat.unreadCount === 0 && !chat.viewAsTopics) this.markRead(chat);
  }

  markUnread(chat: ChatSummary): void {
    this.actions.markUnread(chat).catch(showFailure);
  }

  markAllRead(): void {
    const lists = [this.actions.markListRead("main"), this.actions.markListRead("archive")];
    Promise.all(lists).catch(showFailure);
  }

  markArchiveRead(): void {
    this.actions.markListRead("archive").catch(showFailure);
  }

  togglePin(chat: ChatSummary): void {
    this.actions.togglePin(chat).catch((error: unknown) => {
      this.notice = pinErrorNotice(error);
      this.notifyListeners();
    });
  }

  deleteChat(chat: ChatSummary): Promise<void> {
    return this.actions.deleteChat(chat);
  }

  leaveAndDeleteChat(chat: ChatSummary): Promise<void> {
    return this.actions.leaveAndDeleteChat(chat);
  }

  joinSponsoredChat(chat: ChatSummary): void {
    this.actions.joinSponsoredChat(chat).catch(showFailure);
  }

  clearNotice(): void {
    this.notice = null;
    this.notifyListeners();
  }

  private get activeList(): ChatListRef {
    return this.choice.folderId ?? "main";
  }

  private follow(): void {
    const isGone = !this.filters.some((option) => option.folderId === this.choice.folderId);
    if (isGone) this.selectAllFilter();
    else this.notifyListeners();
  }

  private after(ms: number, run: () => void): void {
    const timer = setTimeout(run, ms);
    this.connections.addCallback(() => clearTimeout(timer));
  }
}
