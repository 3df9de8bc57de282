import { showToast } from "../components/overlay/showToast.ts";
import { waitText } from "../l10n/refusalText.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import { agreesToStars } from "./agreesToStars.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";
import type { PostedKind } from "./model/header/PostingRights.ts";

interface Sending {
  /** One for each message. */
  readonly kinds?: readonly PostedKind[];
  readonly count?: number;
  /** What is answered, or said once more, if it isn't what the input field answers. */
  readonly answered?: ChatMessage;
  /** It waits for a date. Slow mode holds back only what goes out at once. */
  readonly isForLater?: boolean;
}

/** Whether messages can go out: the user may write here, and pays what they cost. Says why not. */
export async function maySend(
  vm: ChatViewModel,
  { kinds = [], count = kinds.length || 1, answered, isForLater = false }: Sending,
): Promise<boolean> {
  const isTaken = kinds.every((kind) => vm.allows(kind));
  const hurdle = isForLater ? vm.hurdle(answered) : whyNotNow(vm, answered);
  const reason = hurdle || (isTaken ? "" : "chatCannotSendThis");
  if (reason) {
    showToast(reason);
    return false;
  }
  const price = vm.paidMessageStarCount;
  if (price > 0 && (vm.isDisposed || !(await agreesToStars(price * count)) || vm.isDisposed)) return false;
  vm.agreeToPrice(price);
  return true;
}

/** Empty when something can go out. */
export function whyNotNow(vm: ChatViewModel, answered?: ChatMessage): string {
  return vm.hurdle(answered) ?? waitText(vm.slowModeEnd - vm.account.td.clock.now, "chatSlowModeWait");
}
