import { showToast } from "../components/overlay/showToast.ts";
import { waitText } from "../l10n/refusalText.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import { agreesToStars } from "./agreesToStars.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";

/**
 * Whether so many messages can go out now: the user may write here, and pays what they cost. Says why not. `answered` is what
 * they answer, or stand beside, if it isn't what the input field answers.
 */
export async function maySend(vm: ChatViewModel, messageCount = 1, answered?: ChatMessage): Promise<boolean> {
  const reason = whyNotNow(vm, answered);
  if (reason) {
    showToast(reason);
    return false;
  }
  const { paidMessageStarCount } = vm;
  if (paidMessageStarCount <= 0) return true;
  return !vm.isDisposed && (await agreesToStars(paidMessageStarCount * messageCount)) && !vm.isDisposed;
}

/** Empty when something can go out. */
export function whyNotNow(vm: ChatViewModel, answered?: ChatMessage): string {
  return vm.hurdle(answered) ?? waitText(vm.slowModeEnd - vm.account.td.clock.now, "chatSlowModeWait");
}
