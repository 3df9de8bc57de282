import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import type { OpenChatMemory } from "../../chat/screen/state/OpenChatMemory.ts";
import { ChatListController } from "../../chats/model/ChatListController.ts";
import type { ChatListSelection } from "../../chats/model/ChatListSelection.ts";
import type { DrawerController } from "../../components/DrawerController.ts";
import type { ChatDeepLinkController } from "../../navigation/ChatDeepLinkController.ts";
import { layoutChange } from "../../navigation/layoutChange.ts";
import { appNavigator, Navigator } from "../../navigation/Navigator.ts";
import type { ChatTarget, PageRef } from "../../navigation/Pages.ts";
import type { LogicalScreen } from "../../theme/root/LogicalScreen.ts";
import { usesTabletSplit } from "../../theme/root/usesTabletSplit.ts";
import type { ThemeController } from "../../theme/ThemeController.ts";
import type { BadgeCount } from "../badge/BadgeCount.ts";
import { closeLayers } from "../closeOverPages.ts";
import { type MainTabItem, messagesTab, tabs } from "./tabs.ts";

interface MainViewServices {
  readonly theme: ThemeController;
  readonly drawer: DrawerController;
  readonly badge: BadgeCount;
  readonly chatDeepLinks: ChatDeepLinkController;
  readonly screen: LogicalScreen;
  readonly openChats: Pick<OpenChatMemory, "addListener" | "keep" | "present" | "recall">;
}

/** Which tab is shown and what is open in each, on phones over the tab and on tablets beside it. */
export class MainViewState extends ChangeNotifier {
  readonly chatList = new ChatListController();
  /** The chat beside the list on tablets. */
  selection: ChatListSelection | null = null;
  private selectedId = messagesTab;
  private shownTabs: readonly MainTabItem[];
  /** By tab id: over the tab, and beside it. */
  private readonly stacks = tabs.map(() => new Navigator());
  private readonly details = tabs.map(() => new Navigator());
  private readonly connections = new DisposableStore();
  private wasSplit: boolean;

  constructor(private readonly services: MainViewServices) {
    super();
    this.shownTabs = this.tabsToShow();
    this.wasSplit = this.isSplit;
  }

  connect(): void {
    const { theme, chatDeepLinks, screen, openChats } = this.services;
    this.connections.add(screen.addListener(() => this.followScreen()));
    this.connections.add(theme.addListener(() => this.followTheme()));
    this.connections.add(chatDeepLinks.addListener(() => this.openPendingChat()));
    this.openPendingChat();
    this.reopenChat();
    this.connections.add(this.addListener(() => this.keepOpenChat()));
    this.connections.add(openChats.addListener(() => this.notifyListeners()));
    for (const stack of [this.stackOf(messagesTab), this.detailOf(messagesTab)])
      this.connections.add(stack.addListener(() => this.notifyListeners()));
  }

  override dispose(): void {
    this.connections.dispose();
    // The user went to another account, and comes back to the list of chats.
    this.services.openChats.keep(null);
    for (const navigator of [...this.stacks, ...this.details]) navigator.dispose();
    this.chatList.dispose();
    super.dispose();
  }

  /** A new list object only when it changes. */
  get visibleTabs(): readonly MainTabItem[] {
    return this.shownTabs;
  }

  get selectedTab(): MainTabItem {
    return tabs[this.selectedId]!;
  }

  stackOf(tabId: number): Navigator {
    return this.stacks[tabId]!;
  }

  detailOf(tabId: number): Navigator {
    return this.details[tabId]!;
  }

  /** A tap on a tab. The second one returns to its beginning, and the chat list goes to what is unread. */
  select({ id }: MainTabItem): void {
    if (id !== this.selectedId) this.selectedId = id;
    else {
      this.stackOf(id).popToRoot();
      if (this.isSplit) this.clearDetail(id);
    }
    this.notifyListeners();
    if (id === messagesTab) this.chatList.toggleFirstUnreadOrTop(this.services.badge.value > 0);
  }

  /** Closes what was opened last; false when only the tabs themselves are left. */
  back(): boolean {
    const { drawer } = this.services;
    if (drawer.isOpen) {
      drawer.close();
      return true;
    }
    if (!this.isSplit) return this.stackOf(this.selectedId).back();
    if (this.detailOf(this.selectedId).back()) return true;
    if (this.selectedId !== messagesTab || !this.selection) return false;
    this.closeChat();
    return true;
  }

  openChatBeside = (selection: ChatListSelection): void => {
    this.detailOf(messagesTab).restart();
    this.selection = selection;
    this.notifyListeners();
  };

  closeChat = (): void => {
    this.clearDetail(messagesTab);
    this.notifyListeners();
  };

  /** Nothing is left to see in a deleted chat, nor on the pages about it. */
  closeDeleted = (chatId: number): void => {
    for (const stack of [this.stackOf(messagesTab), this.detailOf(messagesTab)])
      for (const entry of stack.entries)
        if (entry.page && "chatId" in entry.page.input && entry.page.input.chatId === chatId)
          stack.close(entry);
    if (!this.selection || this.services.openChats.present(this.selection).chatId !== chatId) return;
    this.selection = null;
    this.notifyListeners();
  };

  openMessagesPage = (page: PageRef): void => this.openPageBeside(messagesTab, page);

  openPageBeside(tabId: number, page: PageRef): void {
    const detail = this.detailOf(tabId);
    detail.popToRoot();
    // That one lies below all others.
    if (page.name !== tabs[tabId]!.detail?.name) void detail.open(page);
  }

  /** Pages of the drawer: beside the chat list where there is room, else over everything. */
  openFromDrawer(page: PageRef): void {
    if (!this.isSplit) {
      void appNavigator.open(page);
      return;
    }
    this.services.drawer.close();
    this.selectedId = messagesTab;
    if (page.name === "chat") {
      this.openChatBeside(page.input);
      return;
    }
    this.selection = null;
    // There is nothing below it that one could go back to.
    this.openPageBeside(messagesTab, withBack(page, false));
    this.notifyListeners();
  }

  private get isSplit(): boolean {
    return usesTabletSplit(this.services.screen.size);
  }

  /** Whoever turns the device or resizes the window goes on with the same chat, and the pages opened over it. */
  private followScreen(): void {
    const { isSplit } = this;
    if (isSplit === this.wasSplit) return;
    this.wasSplit = isSplit;
    layoutChange.isRunning = true;
    for (const tab of tabs) if (tab.id !== messagesTab) this.moveTab(tab);
    const stack = this.stackOf(messagesTab);
    const detail = this.detailOf(messagesTab);
    const { openChats } = this.services;
    if (isSplit) {
      const open = stack.entries.findLast(({ page }) => page?.name === "chat");
      if (open?.page?.name !== "chat") {
        if (stack.canPop) this.moveTab(tabs[messagesTab]!);
        return;
      }
      const { chatId, topicId, title, messageId } = openChats.present(open.page.input);
      this.openChatBeside({ chatId, topicId, title, messageId });
      stack.moveAbove(open, detail);
      stack.close(open);
    } else if (this.selection) {
      const present = openChats.present(this.selection);
      const { chatId, topicId, title, messageId } = present;
      const seedMessage = present === this.selection ? this.selection.summary?.lastMessage : undefined;
      void stack.push("chat", { chatId, topicId, title, messageId, seedMessage });
      detail.moveAbove(detail.entries[0]!, stack);
      this.closeChat();
    } else if (detail.canPop) this.moveTab(tabs[messagesTab]!);
  }

  /** What is open in a tab goes along. It needs a way back where it covers something. */
  private moveTab({ id, detail }: MainTabItem): void {
    const { isSplit } = this;
    const stack = this.stackOf(id);
    const beside = this.detailOf(id);
    const [from, to] = isSplit ? [stack, beside] : [beside, stack];
    to.popToRoot();
    // On phones, what always stands beside the tab is a page like others.
    const [, first] = from.entries;
    if (isSplit && detail && first?.page?.name === detail.name) from.close(first);
    if (!isSplit && detail && (from.canPop || id === this.selectedId)) void to.open(withBack(detail, true));
    const [bottom, moved] = from.entries;
    if (moved?.page) moved.page = withBack(moved.page, !isSplit || detail !== undefined);
    from.moveAbove(bottom!, to);
  }

  private clearDetail(tabId: number): void {
    this.detailOf(tabId).restart();
    if (tabId === messagesTab) this.selection = null;
  }

  private tabsToShow(): readonly MainTabItem[] {
    return tabs.filter((tab) => tab.isShown(this.services.theme));
  }

  private followTheme(): void {
    const next = this.tabsToShow();
    if (next.length === this.shownTabs.length && next.every((tab) => this.shownTabs.includes(tab))) return;
    // A tab that is hidden starts afresh when it comes back.
    for (const tab of this.shownTabs) {
      if (next.includes(tab)) continue;
      this.stackOf(tab.id).popToRoot();
      this.clearDetail(tab.id);
    }
    this.shownTabs = next;
    if (!next.includes(this.selectedTab)) this.selectedId = next.at(-1)!.id;
    this.notifyListeners();
  }

  /** The one that was open before the page was loaded anew. */
  private reopenChat(): void {
    const { openChats } = this.services;
    const chat = this.openChat ?? openChats.recall();
    if (chat && !this.openChat) this.showChat(chat);
    openChats.keep(chat);
  }

  private keepOpenChat(): void {
    this.services.openChats.keep(this.openChat);
  }

  /** It may have been opened from another one, or from a profile. */
  get openChat(): ChatTarget | null {
    const stack = this.isSplit ? this.detailOf(messagesTab) : this.stackOf(messagesTab);
    const chats = stack.entries.map(({ page }) => (page?.name === "chat" ? page.input : null));
    const open = chats.findLast((chat) => chat !== null) ?? this.selection;
    return open && this.services.openChats.present(open);
  }

  private openPendingChat(): void {
    const target = this.services.chatDeepLinks.consumePending();
    if (!target) return;
    this.services.drawer.close();
    closeLayers();
    this.selectedId = messagesTab;
    this.showChat(target);
  }

  private showChat(target: ChatTarget): void {
    if (this.isSplit) this.openChatBeside(target);
    else {
      const stack = this.stackOf(messagesTab);
      stack.popToRoot();
      void stack.push("chat", target);
      this.notifyListeners();
    }
  }
}

/** Pages that always have a way back take no notice. */
function withBack(page: PageRef, showsBack: boolean): PageRef {
  return { ...page, input: { ...page.input, showsBack } } as PageRef;
}
