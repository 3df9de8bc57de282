import type { messageRichMessage } from "../../../../protocol/generated/td.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

type Asking = Pick<TdAccount, "query">;

/** Of a very long post Telegram sends only the beginning, and the rest to whoever asks for it. */
export async function wholeContent(td: Asking, { id, chatId }: ChatMessage): Promise<messageRichMessage> {
  const message = await td.query({ "@type": "getFullRichMessage", chat_id: chatId, message_id: id });
  return { "@type": "messageRichMessage", message };
}

export const wholePost = async (td: Asking, message: ChatMessage): Promise<ChatMessage> =>
  message.isPart ? TDParse.applyContent(message, await wholeContent(td, message)) : message;
