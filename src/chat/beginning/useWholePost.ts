import { useContext, useMemo, useState } from "react";
import type { messageRichMessage } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { AccountContext } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";

interface LoadedPost {
  /** An edited post has another one. */
  readonly beginning: string;
  readonly content: messageRichMessage;
}

/** Of a very long post Telegram sends only the beginning, and the rest to whoever asks for it. */
export function useWholePost(messages: readonly ChatMessage[]) {
  const td = useContext(AccountContext)?.td;
  const [loaded, setLoaded] = useState<LoadedPost>();
  const part = messages.find(({ isPart }) => isPart);
  const content = part && part.text === loaded?.beginning ? loaded.content : undefined;
  const whole = useMemo(
    () =>
      content ? messages.map((one) => (one.isPart ? TDParse.applyContent(one, content) : one)) : messages,
    [messages, content],
  );
  if (!td || !part || content) return { whole };
  const loadRest = () => {
    const { id: message_id, chatId: chat_id, text: beginning } = part;
    td.query({ "@type": "getFullRichMessage", chat_id, message_id }).then(
      (message) => setLoaded({ beginning, content: { "@type": "messageRichMessage", message } }),
      showFailure,
    );
  };
  return { whole, loadRest };
}
