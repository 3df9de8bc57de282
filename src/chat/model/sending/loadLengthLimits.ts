import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Who pays for Telegram may write more. */
export async function loadLengthLimits(state: ConversationState, td: TdAccount): Promise<void> {
  const read = async (name: string) => {
    const option = await td.ask({ "@type": "getOption", name });
    return option?.["@type"] === "optionValueInteger" ? Number(option.value) : 0;
  };
  const [text, caption] = await Promise.all([
    read("message_text_length_max"),
    read("message_caption_length_max"),
  ]);
  state.maxTextLength = text || state.maxTextLength;
  state.maxCaptionLength = caption || state.maxCaptionLength;
  state.notifySoon();
}
