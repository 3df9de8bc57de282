import type { callStateDiscarded, error } from "../../../protocol/generated/td.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { TdError } from "../../tdlib/TdError.ts";
import type { ActiveCall } from "./ActiveCall.ts";

/** Nobody took the call in time. */
const timeoutCode = 4005000;

/** Why the call is over, where the user doesn't know; a text or its key. */
export function callEndText(call: ActiveCall, { reason }: callStateDiscarded): TextKey | undefined {
  if (reason["@type"] === "callDiscardReasonDisconnected") return "callConnectionLost";
  if (!call.isOutgoing || call.startedAt !== undefined) return undefined;
  if (reason["@type"] === "callDiscardReasonDeclined") return "messageBubbleCallDeclinedByOther";
  // Telegram says the same of a program that speaks other versions.
  return reason["@type"] === "callDiscardReasonMissed" ? "callNoAnswer" : undefined;
}

/** Why Telegram refused the call; a text or its key. */
export function callRefusalText({ code, message }: Pick<error, "code" | "message">): string {
  if (code === timeoutCode) return "callNoAnswer";
  if (/^(CALL_PROTOCOL_|PARTICIPANT_VERSION_OUTDATED)/.test(message)) return "callOtherApp";
  if (/^USER_(PRIVACY_RESTRICTED|IS_BLOCKED)/.test(message)) return "callNotAllowed";
  // Whoever called has given up, or the user has answered on another device.
  if (/^CALL_ALREADY_/.test(message)) return "callNotConnected";
  return refusalText(new TdError(code, message));
}
