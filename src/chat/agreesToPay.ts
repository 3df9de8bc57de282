import { agreesToStars } from "./agreesToStars.ts";
import type { ChatViewModel } from "./model/ChatViewModel.ts";

/** Asks before messages that cost Stars; others need no question. */
export async function agreesToPay(vm: ChatViewModel, messageCount = 1): Promise<boolean> {
  const { paidMessageStarCount } = vm;
  if (paidMessageStarCount <= 0) return true;
  return !vm.isDisposed && (await agreesToStars(paidMessageStarCount * messageCount)) && !vm.isDisposed;
}
