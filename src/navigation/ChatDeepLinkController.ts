import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { ChatTarget } from "./Pages.ts";

/**
 * Lets code that is no view open a chat. The request waits until the account is shown in a main view; a newer one
 * replaces it.
 */
export class ChatDeepLinkController extends ChangeNotifier {
  private pending: ChatTarget | null = null;

  openChat(target: ChatTarget): void {
    this.pending = target;
    this.notifyListeners();
  }

  consumePending(): ChatTarget | null {
    const { pending } = this;
    this.pending = null;
    return pending;
  }
}
