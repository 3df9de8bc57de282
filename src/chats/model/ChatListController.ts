import { ChangeNotifier } from "../../base/ChangeNotifier.ts";

/**
 * How the main view asks the chat list to act. Each request is a counter that only grows: a list that
 * appears later still sees what was asked for.
 */
export class ChatListController extends ChangeNotifier {
  firstUnreadRequest = 0;
  markAllReadRequest = 0;
  /** Whether anything was unread when the list was last asked to go to it. */
  hasUnread = false;

  /** Asks to go to the first unread chat, and at the next time back to the top. */
  toggleFirstUnreadOrTop(hasUnread: boolean): void {
    this.hasUnread = hasUnread;
    this.firstUnreadRequest += 1;
    this.notifyListeners();
  }

  markAllRead(): void {
    this.markAllReadRequest += 1;
    this.notifyListeners();
  }
}
