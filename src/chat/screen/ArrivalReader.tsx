import { useEffect, useRef, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { type SpokenLine, SpokenLines } from "../../components/labels/SpokenLines.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { useChatScreen } from "./ChatScreen.ts";
import { messageLabel } from "./entries/messageLabel.ts";

/** What comes closer together than this is told at once: albums, and groups where everybody talks. */
const pauseMs = 800;
/** Of more than these, only the number is told. */
const mostRead = 3;

/** Reads to screen readers what others write while the chat is open. */
export function ArrivalReader() {
  const { model } = useChatScreen();
  const newest = useSelector(model, newestReceived);
  const known = useRef<number>(undefined);
  const [lines, setLines] = useState<readonly SpokenLine[]>([]);
  useEffect(() => {
    if (known.current === undefined || newest === undefined) {
      known.current = newest;
      return;
    }
    const timer = setTimeout(() => {
      const arrived = model.messages.filter(({ id, isOutgoing }) => !isOutgoing && id > known.current!);
      known.current = Math.max(known.current!, newest);
      // None when the newest was deleted: then nothing of it stays here either.
      const { title: chatTitle } = model;
      setLines(
        arrived.length > mostRead
          ? [{ id: newest, text: AppStrings.t("chatNewMessagesCount", { value1: arrived.length }) }]
          : arrived.map((message) => ({
              id: message.id,
              text: messageLabel([message], { chatTitle, isRead: false }),
            })),
      );
    }, pauseMs);
    return () => clearTimeout(timer);
  }, [model, newest]);
  return <SpokenLines lines={lines} />;
}

/** Undefined while the end of the chat isn't there: what is loaded then isn't new. */
function newestReceived({
  isInitialLoadDone,
  hasNewerMessages,
  messages,
}: ChatViewModel): number | undefined {
  if (!isInitialLoadDone || hasNewerMessages) return undefined;
  return messages.findLast(({ isOutgoing }) => !isOutgoing)?.id ?? 0;
}
