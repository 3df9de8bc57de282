import { useCallback, useEffect } from "react";
import { useFollowed } from "../../base/useFollowed.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePeople } from "../../people/usePeople.ts";

/** How many seconds the user has to wait until they may write in a group again; 0 for none. It runs by itself. */
export function useSlowModeWait(chatId: number): number {
  const { td, people } = useAccount();
  const end = usePeople(chatId, () => people.slowModeEnd(chatId));
  const follow = useCallback(
    (onTick: () => void) => {
      const timer = setInterval(() => {
        if (end <= td.clock.now) clearInterval(timer);
        onTick();
      }, 500);
      return { dispose: () => clearInterval(timer) };
    },
    [end, td],
  );
  const wait = useFollowed(follow, () => Math.max(0, end - td.clock.now));
  const isOver = end > 0 && wait === 0;
  useEffect(() => {
    // Whoever put the machine's clock right meanwhile has to wait on.
    if (isOver) void people.loadGroupInfo(chatId);
  }, [isOver, people, chatId]);
  return wait;
}
