import { useMemo } from "react";
import { useSelector } from "../base/useSelector.ts";
import { useAccount } from "../models/useAccount.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";

/** The messages without those that the user doesn't want to see. */
export function useWanted(messages: readonly ChatMessage[]): readonly ChatMessage[] {
  const { unwanted } = useAccount();
  const revision = useSelector(unwanted, (all) => all.revision);
  return useMemo(() => messages.filter((message) => !unwanted.has(message)), [messages, unwanted, revision]);
}
