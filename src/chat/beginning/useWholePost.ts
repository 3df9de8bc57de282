import { useContext, useMemo, useState } from "react";
import type { messageRichMessage } from "../../../protocol/generated/td.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { AccountContext } from "../../models/useAccount.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";
import { wholeContent } from "../model/actions/wholePost.ts";

interface LoadedPost {
  /** An edited post has another one. */
  readonly beginning: string;
  readonly content: messageRichMessage;
}

/** The messages, and the whole of a very long post among them once somebody wants it. */
export function useWholePost(messages: readonly ChatMessage[]) {
  const td = useContext(AccountContext)?.td;
  const [loaded, setLoaded] = useState<LoadedPost>();
  const part = messages.find(({ isPart }) => isPart);
  const content = part && part.text === loaded?.beginning ? loaded.content : undefined;
  const whole = useMemo(
    () => (content ? messages.map((one) => (one.isPart ? withRest(one, content) : one)) : messages),
    [messages, content],
  );
  if (!td || !part || content) return { whole };
  const loadRest = () => {
    const { text: beginning } = part;
    wholeContent(td, part).then((rest) => setLoaded({ beginning, content: rest }), showFailure);
  };
  return { whole, loadRest };
}

/** Its translation is one of the whole. */
function withRest(part: ChatMessage, content: messageRichMessage): ChatMessage {
  const { translationText, translationEntities, translationLanguageCode, isTranslating } = part;
  const translation = { translationText, translationEntities, translationLanguageCode, isTranslating };
  return { ...TDParse.applyContent(part, content), ...translation };
}
