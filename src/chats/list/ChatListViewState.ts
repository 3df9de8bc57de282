import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showPopupMenu } from "../../components/overlay/popup/showPopupMenu.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { PressPoint } from "../../components/pressable/usePressGestures.ts";
import type { SwipeActionItem } from "../../components/swipe/SwipeActionItem.ts";
import type { Navigator } from "../../navigation/Navigator.ts";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";
import { TopicGroupDisplayPreference } from "../../navigation/TopicGroupDisplayPreference.ts";
import { nameWithMark } from "../../people/nameWithMark.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { ChatListController } from "../model/ChatListController.ts";
import { ChatListSelection } from "../model/ChatListSelection.ts";
import type { ChatListViewModel } from "../model/ChatListViewModel.ts";
import { chatDisplayTitle } from "../model/chatDisplayTitle.ts";
import { FirstUnreadJump, type JumpTarget } from "./FirstUnreadJump.ts";

export interface ChatListOpeners {
  /** Shows a chat beside the list instead of over it. */
  readonly onOpenChat?: (selection: ChatListSelection) => void;
  /** The same for every other page. */
  readonly onOpenPage?: (page: PageRef) => void;
  /** A chat is gone, whether the user left it or not. */
  readonly onDeleted?: (chatId: number) => void;
}

/** What a chat list screen does besides showing its model: opening things, and the main view's wishes. */
export class ChatListViewState extends ChangeNotifier {
  /** The chat whose actions lie open; at most one. */
  openSwipeChatId: number | null = null;
  /** Follows the last properties of the view. */
  openers: ChatListOpeners = {};
  /** The drawn list, while there is one. */
  list: Pick<JumpTarget, "firstUnreadOffset" | "canScroll" | "scrollTo"> | null = null;
  private readonly connections = new DisposableStore();
  private readonly jump: FirstUnreadJump;

  constructor(
    readonly model: ChatListViewModel,
    private readonly navigator: Navigator,
    private readonly preferences: Preferences,
  ) {
    super();
    this.jump = new FirstUnreadJump({
      firstUnreadOffset: () => this.list?.firstUnreadOffset() ?? null,
      canScroll: () => this.list?.canScroll() ?? false,
      scrollTo: (offset) => this.list?.scrollTo(offset),
      loadMore: () => model.loadMore(),
    });
  }

  connect(): void {
    this.connections.add(this.jump);
    this.connections.add(this.model.addListener(() => this.followModel()));
    this.model.onAppear();
  }

  /** Carries out what the main view asks for, also what it asked for before this list existed. */
  follow(controller: ChatListController): void {
    if (controller.take("markAllRead")) this.model.markAllRead();
    if (controller.take("goToFirstUnread")) {
      this.model.selectAllFilter();
      this.jump.begin(controller.hasUnread);
    }
  }

  override dispose(): void {
    this.connections.dispose();
    this.model.dispose();
    super.dispose();
  }

  setOpenSwipe(chatId: number | null): void {
    this.openSwipeChatId = chatId;
    this.notifyListeners();
  }

  openPage(page: PageRef): void {
    if (this.openers.onOpenPage) this.openers.onOpenPage(page);
    else void this.navigator.open(page);
  }

  openChat(chat: ChatSummary): void {
    if (this.openSwipeChatId !== null) this.setOpenSwipe(null);
    this.model.takeMarkOff(chat);
    const { onOpenChat } = this.openers;
    if (onOpenChat) onOpenChat(ChatListSelection.fromChat(chat));
    else if (chat.viewAsTopics && this.showsForumsAsTopics()) this.openForum(chat);
    else {
      const { chatId, lastMessage: seedMessage } = chat;
      void this.navigator.push("chat", { chatId, title: chatDisplayTitle(chat), seedMessage });
    }
  }

  openSearch(): void {
    this.openPage(pageRef("search", { onOpenChat: this.openers.onOpenChat }));
  }

  openArchive(): void {
    this.openPage(pageRef("archivedChats", { onOpenChat: this.openers.onOpenChat }));
  }

  async openMenu(chat: ChatSummary, anchor: Element | PressPoint): Promise<void> {
    const chosen = await showPopupMenu(
      anchor,
      this.actionsFor(chat).map((item) => ({
        value: item,
        label: item.labelKey,
        icon: item.icon,
        isDestructive: item.labelKey === "chatDelete",
      })),
      nameWithMark(chat.chatId, chatDisplayTitle(chat)),
    );
    chosen?.onTap();
  }

  actionsFor(chat: ChatSummary): readonly SwipeActionItem[] {
    const { model } = this;
    const isUnread = chat.unreadCount > 0 || chat.isMarkedAsUnread;
    const mark: SwipeActionItem = {
      labelKey: isUnread ? "chatListMarkRead" : "chatListMarkUnread",
      icon: isUnread ? "checkDouble" : "chat",
      color: "#f5a623",
      onTap: () => (isUnread ? model.markRead(chat) : model.markUnread(chat)),
    };
    if (chat.isProxySponsored) {
      const join = () => model.joinSponsoredChat(chat);
      return [
        { labelKey: "chatListProxySponsorJoin", icon: "personAdd", color: "var(--brand-fill)", onTap: join },
        mark,
      ];
    }
    const togglePin = () => model.togglePin(chat);
    if (chat.isPinned) {
      return [mark, { labelKey: "chatListUnpin", icon: "unpin", color: "#8e8e93", onTap: togglePin }];
    }
    const remove = () => void this.confirmDeleteChat(chat);
    return [
      { labelKey: "chatInfoPin", icon: "pin", color: "#3c8cf0", onTap: togglePin },
      mark,
      { labelKey: "chatDelete", icon: "trash", color: "#fa5151", onTap: remove },
    ];
  }

  async confirmDeleteChat(chat: ChatSummary): Promise<void> {
    const { partings } = this.model.store;
    const isStillHere = this.navigator.markPlace();
    const question = isLeft(chat) ? await partings.leavingQuestion(chat) : partings.deletionQuestion(chat);
    const isSure = isStillHere() && (await confirmDialog({ ...question, destructive: true }));
    if (!isSure || this.isDisposed) return;
    try {
      await (isLeft(chat) ? this.model.leaveAndDeleteChat(chat) : this.model.deleteChat(chat));
      this.openers.onDeleted?.(chat.chatId);
    } catch (error) {
      if (!this.isDisposed) showFailure(error);
    }
  }

  private openForum(selected: ChatSummary): void {
    const chats = new Map<number, ChatSummary>();
    for (const chat of [...this.model.chats, ...this.model.archivedChats]) chats.set(chat.chatId, chat);
    void this.navigator.push("forumTopics", { chats: [...chats.values()], selected });
  }

  private showsForumsAsTopics(): boolean {
    return TopicGroupDisplayPreference.load(this.preferences) === "channel";
  }

  private followModel(): void {
    const { notice } = this.model;
    if (notice !== null) {
      this.model.clearNotice();
      showToast(notice);
    }
    this.jump.tryNow();
  }
}

/** Whether the chat goes by leaving it: TDLib never deletes a channel for one member alone. */
function isLeft({ kind }: ChatSummary): boolean {
  return kind === "group" || kind === "channel";
}
