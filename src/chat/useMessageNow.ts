import { useEffect, useState } from "react";
import { useAccount } from "../models/useAccount.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import { followMessages } from "../records/followMessages.ts";

/** The message that a page was opened with, as it has become since. One that is deleted stays as it was. */
export function useMessageNow(given: ChatMessage): ChatMessage {
  const { td } = useAccount();
  const [message, setMessage] = useState(given);
  useEffect(() => {
    const changes = followMessages(td.updates, (renew) => setMessage((now) => renew([now])[0] ?? now));
    return () => changes.dispose();
  }, [td]);
  return message;
}
