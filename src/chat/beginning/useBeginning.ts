import { useMemo, useState } from "react";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { Allowance } from "./Allowance.ts";
import { beginningOf } from "./beginningOf.ts";
import { useWholePost } from "./useWholePost.ts";

interface Beginning<T> {
  readonly shown: T;
  /** Absent when all is shown. */
  readonly showMore?: () => void;
}

/** What can be drawn at once of something that strangers made, and more of it whenever somebody asks for that. */
export function useAllowance<T>(whole: T, draw: (whole: T, allowance: Allowance) => T): Beginning<T> {
  const [steps, setSteps] = useState(1);
  return useMemo(() => {
    const allowance = new Allowance(steps);
    const shown = draw(whole, allowance);
    return allowance.isSpent ? { shown, showMore: () => setSteps(steps + 1) } : { shown: whole };
  }, [whole, draw, steps]);
}

/** What is drawn of messages that stand together, in one view. */
export function useBeginning(messages: readonly ChatMessage[]): Beginning<readonly ChatMessage[]> {
  const { whole, loadRest } = useWholePost(messages);
  const { shown, showMore = loadRest } = useAllowance(whole, beginnings);
  return { shown, showMore };
}

const beginnings = (messages: readonly ChatMessage[], allowance: Allowance) =>
  messages.map((message) => beginningOf(message, allowance));
