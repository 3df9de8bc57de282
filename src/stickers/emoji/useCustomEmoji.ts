import { useCallback, useEffect, useSyncExternalStore } from "react";
import { useAccount } from "../../models/useAccount.ts";
import type { CustomEmojiSticker } from "./CustomEmojiSticker.ts";

/** How the emoji is drawn, once that is known; showing an emoji is what asks for it. */
export function useCustomEmoji(id: bigint): CustomEmojiSticker | undefined {
  const center = useAccount().customEmoji;
  const subscribe = useCallback(
    (onChange: () => void) => {
      const subscription = center.onResolved.listen((resolved) => {
        if (resolved === id) onChange();
      });
      return () => subscription.dispose();
    },
    [center, id],
  );
  const read = () => center.get(id);
  useEffect(() => center.request(id), [center, id]);
  return useSyncExternalStore(subscribe, read, read);
}
