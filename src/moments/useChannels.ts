/*
 * Filters the main and archived chats down to joined channels, and loads both lists while a
 * component uses them.
 */
import { useEffect, useMemo } from "react";
import { emptyList } from "../base/emptyList.ts";
import { useSelector } from "../base/useSelector.ts";
import { useAccount } from "../models/useAccount.ts";
import type { ChatSummary } from "../records/ChatSummary.ts";

interface Channels {
  readonly channels: readonly ChatSummary[];
  /** No others can appear. */
  readonly isComplete: boolean;
}

/** Channels that the user joined, as far as they are known; all of them or the given ones. */
export function useChannels(channelIds: readonly number[] = emptyList): Channels {
  const { chats } = useAccount();
  const main = useSelector(chats, (store) => store.list("main"));
  const archived = useSelector(chats, (store) => store.list("archive"));
  const isComplete = useSelector(chats, (store) => store.isComplete("main") && store.isComplete("archive"));
  // The archive is asked for only after the main list. Unmounting turns `isWanted` false, which
  // the callbacks report to both loads.
  useEffect(() => {
    let isWanted = true;
    void chats.loadAll("main", () => isWanted).then(() => chats.loadAll("archive", () => isWanted));
    return () => {
      isWanted = false;
    };
  }, [chats]);
  // Callers may pass a new array at each render. The joined text, "5,9" for [5, 9], changes only
  // with the ids, so the memo below holds.
  const wanted = channelIds.join();
  const channels = useMemo(() => {
    // An empty set lets every channel through.
    const ids = new Set(channelIds);
    return [...main, ...archived].filter(
      ({ kind, isProxySponsored, chatId }) =>
        kind === "channel" && !isProxySponsored && (ids.size === 0 || ids.has(chatId)),
    );
  }, [main, archived, wanted]);
  return { channels, isComplete };
}
