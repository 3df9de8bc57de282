import type { MessageContent } from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";

/** What a row says of its last message. */
export function lastMessageText(
  message: ChatMessage | undefined,
  content: MessageContent | undefined,
  unwanted: UnwantedMessages,
  isChannel = false,
): string {
  if (!message || !content) return "";
  if (unwanted.silences(message)) return AppStrings.t("chatListBlockedPlaceholder");
  return TDParse.messageText(content, isChannel);
}
