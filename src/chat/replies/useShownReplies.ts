/*
 * Filters a thread's answers through the keyword blocker, keeping the user's own, and follows
 * changes in both models.
 */
import { useMemo } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useModels } from "../../models/useModels.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageThread } from "./MessageThread.ts";

/** The answers in a thread without those that the keyword blocker hides. */
export function useShownReplies(thread: MessageThread): readonly ChatMessage[] {
  const { keywordBlocker } = useModels();
  const replies = useSelector(thread, (model) => model.replies);
  const rules = useSelector(keywordBlocker, ({ keywords, filteringEnabled }) =>
    filteringEnabled ? keywords : undefined,
  );
  // The rules aren't passed to matches(); they stand among the dependencies so that changed
  // keywords filter the answers anew.
  return useMemo(
    () =>
      rules ? replies.filter(({ isOutgoing, text }) => isOutgoing || !keywordBlocker.matches(text)) : replies,
    [replies, rules, keywordBlocker],
  );
}
