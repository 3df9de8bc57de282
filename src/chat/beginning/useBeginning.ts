import { useMemo, useState } from "react";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { Allowance } from "./Allowance.ts";
import { beginningOf } from "./beginningOf.ts";

/** A tenth of a second on a usual machine; all that people write by hand stays far below it. */
const atOnce = 1000;

interface Beginning {
  readonly shown: readonly ChatMessage[];
  /** Absent when all is shown. */
  readonly showMore?: () => void;
}

/** What is drawn of messages that stand together, in one view: their beginning, and more when somebody asks for it. */
export function useBeginning(messages: readonly ChatMessage[]): Beginning {
  const [steps, setSteps] = useState(1);
  return useMemo(() => {
    const allowance = new Allowance(steps * atOnce);
    const shown = messages.map((message) => beginningOf(message, allowance));
    return allowance.isSpent ? { shown, showMore: () => setSteps(steps + 1) } : { shown: messages };
  }, [messages, steps]);
}
