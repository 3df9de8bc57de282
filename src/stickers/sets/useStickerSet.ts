import { useEffect, useState } from "react";
import { useAccount } from "../../models/useAccount.ts";
import { parseStickers } from "../stores/parseStickers.ts";
import type { StickerItem } from "../stores/StickerItem.ts";

interface StickerSet {
  readonly title: string;
  readonly stickers: readonly StickerItem[];
  readonly isInstalled: boolean;
}

interface LoadedSet {
  /** Undefined until it is here. */
  readonly set?: StickerSet;
  readonly hasFailed: boolean;
  readonly retry: () => void;
}

/** A sticker set, fetched when the view appears. */
export function useStickerSet(setId: bigint | undefined): LoadedSet {
  const { td } = useAccount();
  const [set, setSet] = useState<StickerSet>();
  const [hasFailed, setHasFailed] = useState(false);
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    if (!setId) return;
    let isWanted = true;
    setHasFailed(false);
    void td.ask({ "@type": "getStickerSet", set_id: setId }).then((found) => {
      if (!isWanted) return;
      if (!found) return setHasFailed(true);
      const { title, stickers, is_installed: isInstalled } = found;
      setSet({ title, stickers: parseStickers(stickers), isInstalled });
    });
    return () => {
      isWanted = false;
    };
  }, [td, setId, attempt]);
  return { set, hasFailed, retry: () => setAttempt((number) => number + 1) };
}
