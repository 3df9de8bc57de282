import type { MessageContent } from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { TDParse } from "../../records/TDParse.ts";

/** What a row says of its last message: nothing with words that the user doesn't want to see. */
export function lastMessageText(
  content: MessageContent | undefined,
  isBlocked: (text: string) => boolean,
  isChannel = false,
): string {
  if (!content) return "";
  if (isBlocked(TDParse.contentText(content).text)) return AppStrings.t("chatListBlockedPlaceholder");
  return TDParse.messageText(content, isChannel);
}
