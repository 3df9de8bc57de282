import { ChangeNotifier } from "../../base/ChangeNotifier.ts";

type Wish = "goToFirstUnread" | "markAllRead";

/** How the main view asks the chat list to act, and what outlives the list when the window takes another layout. */
export class ChatListController extends ChangeNotifier {
  /** The folder that the list shows, if it isn't all chats. */
  folderId: number | undefined;
  /** Whether anything was unread when the list was last asked to go to it. */
  hasUnread = false;
  private readonly wishes = new Set<Wish>();

  /** Asks to go to the first unread chat, and at the next time back to the top. */
  toggleFirstUnreadOrTop(hasUnread: boolean): void {
    this.hasUnread = hasUnread;
    this.wish("goToFirstUnread");
  }

  markAllRead(): void {
    this.wish("markAllRead");
  }

  /** Whether this is still to be done. A list that appears later does it, too, but no list does it again. */
  take(wish: Wish): boolean {
    return this.wishes.delete(wish);
  }

  private wish(wish: Wish): void {
    this.wishes.add(wish);
    this.notifyListeners();
  }
}
