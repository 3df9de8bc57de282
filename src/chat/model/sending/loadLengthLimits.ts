import { integerOption } from "../../../tdlib/integerOption.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Who pays for Telegram may write more. */
export async function loadLengthLimits(state: ConversationState, td: TdAccount): Promise<void> {
  const [text, caption] = await Promise.all([
    integerOption(td, "message_text_length_max"),
    integerOption(td, "message_caption_length_max"),
  ]);
  state.maxTextLength = text || state.maxTextLength;
  state.maxCaptionLength = caption || state.maxCaptionLength;
  state.notifySoon();
}
