import { paddedDurationText } from "../../../l10n/paddedDurationText.ts";
import type { L10n } from "../../../l10n/useL10n.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";

type Call = Pick<ChatMessage, "isOutgoing" | "callDuration" | "callDiscardReason">;

/** The user let it ring, or turned it down. */
export function isUnansweredCall({ isOutgoing, callDuration, callDiscardReason }: Call): boolean {
  return (
    !isOutgoing &&
    callDuration < 1 &&
    (callDiscardReason === "callDiscardReasonDeclined" || callDiscardReason === "callDiscardReasonMissed")
  );
}

/** What became of a call. */
export function callText({ isOutgoing, callDuration, callDiscardReason }: Call, t: L10n["t"]): string {
  if (callDuration >= 1) {
    return t("messageBubbleCallDuration", { value1: paddedDurationText(callDuration) });
  }
  switch (callDiscardReason) {
    case "callDiscardReasonDeclined":
      return t(isOutgoing ? "messageBubbleCallDeclinedByOther" : "messageBubbleCallDeclined");
    case "callDiscardReasonMissed":
      return t(isOutgoing ? "messageBubbleCallNoAnswer" : "messageBubbleCallMissed");
    default:
      return t("messageBubbleCallCanceled");
  }
}
