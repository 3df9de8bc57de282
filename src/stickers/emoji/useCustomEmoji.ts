import { useCallback, useEffect } from "react";
import { useFollowed } from "../../base/useFollowed.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { CustomEmojiSticker } from "./CustomEmojiSticker.ts";

/** How the emoji is drawn, once that is known; showing an emoji is what asks for it. */
export function useCustomEmoji(id: bigint): CustomEmojiSticker | undefined {
  const center = useAccount().customEmoji;
  const follow = useCallback(
    (onChange: () => void) => center.onResolved.listen((resolved) => resolved === id && onChange()),
    [center, id],
  );
  useEffect(() => center.request(id), [center, id]);
  return useFollowed(follow, () => center.get(id));
}
