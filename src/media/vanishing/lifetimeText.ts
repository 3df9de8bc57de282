import { AppStrings } from "../../l10n/AppStrings.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";

/** Says of what vanishes once it is opened how long it stays then. */
export function lifetimeText(message: Partial<ChatMessage>): string | undefined {
  const { isVanishing, isSeenOnce, secondsOpen, voice, isOutgoing } = message;
  if (!voice && !isVanishing) return undefined;
  if (isSeenOnce && !voice) return AppStrings.t("messageSeenOnce");
  // What the user sent stays until the other side has heard it.
  if (isSeenOnce) return AppStrings.t(isOutgoing ? "messageOwnHeardOnce" : "messageHeardOnce");
  if (!secondsOpen) return undefined;
  const duration = AppStrings.t("tdMessageSecondsDuration", { value1: secondsOpen });
  return AppStrings.t("messageSecondsOpen", { value1: duration });
}
