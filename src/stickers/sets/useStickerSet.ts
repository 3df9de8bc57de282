/*
 * Loads a sticker set by its id and loads it again whenever TDLib reports a change to that set.
 */
import { useEffect } from "react";
import { useLoaded } from "../../base/useLoaded.ts";
import { useAccount } from "../../models/useAccount.ts";
import { parseStickers } from "../stores/parseStickers.ts";

/** A sticker set as it is by now; none for a sticker that belongs to no set. */
export function useStickerSet(setId: bigint | undefined) {
  const { td } = useAccount();
  const set = useLoaded(async () => {
    // Catches 0n as well as undefined, so neither is sent to TDLib.
    if (!setId) return;
    const found = await td.query({ "@type": "getStickerSet", set_id: setId });
    const { title, stickers, is_installed: isInstalled } = found;
    return { title, stickers: parseStickers(stickers), isInstalled };
  });
  const { reload } = set;
  useEffect(() => {
    const news = td.updates.listen((update) => {
      // TDLib writes 64-bit ids as strings in JSON, hence the comparison as text; an undefined
      // setId becomes "undefined", which matches no set.
      if (update["@type"] === "updateStickerSet" && update.sticker_set.id === String(setId)) void reload();
    });
    return () => news.dispose();
  }, [td, setId, reload]);
  return set;
}
