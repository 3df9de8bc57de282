import { useEffect, useRef, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { type SpokenLine, SpokenLines } from "../../components/labels/SpokenLines.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { BubbleIds } from "../model/sending/BubbleIds.ts";
import { useChatScreen } from "./ChatScreen.ts";
import { messageLabel } from "./entries/messageLabel.ts";

/** Tells screen readers what became of what the user sent: others see its mark change. */
export function OutcomeReader() {
  const { model, state } = useChatScreen();
  const underWay = useSelector(
    model,
    ({ messages }) => messages.flatMap(({ id, isSending }) => (isSending ? id : [])),
    shallowEqual,
  );
  const known = useRef<readonly number[]>([]);
  const [lines, setLines] = useState<readonly SpokenLine[]>([]);
  useEffect(() => {
    const ended = known.current
      .flatMap((id) => (underWay.includes(id) ? [] : (model.message(id) ?? [])))
      .filter(({ isSending }) => !isSending);
    known.current = underWay;
    // What is refused at once, or out of sight, everybody is told.
    const failed = ended.filter(({ id, isFailed }) => isFailed && !BubbleIds.has(id) && state.showsEnd);
    const sent = ended.findLast(({ isFailed }) => !isFailed);
    const news = failed.map((message) => ({
      id: message.id,
      text: messageLabel([message], { chatTitle: model.title, isRead: false }),
    }));
    if (sent) news.push({ id: sent.id, text: AppStrings.t("messageStateSent") });
    if (news.length > 0) setLines(news);
  }, [model, state, underWay]);
  return <SpokenLines lines={lines} />;
}
