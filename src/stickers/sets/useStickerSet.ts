import { useLoaded } from "../../base/useLoaded.ts";
import { useAccount } from "../../models/useAccount.ts";
import { parseStickers } from "../stores/parseStickers.ts";

/** A sticker set, fetched when the view appears; none for a sticker that belongs to no set. */
export function useStickerSet(setId: bigint | undefined) {
  const { td } = useAccount();
  return useLoaded(async () => {
    if (!setId) return;
    const found = await td.query({ "@type": "getStickerSet", set_id: setId });
    const { title, stickers, is_installed: isInstalled } = found;
    return { title, stickers: parseStickers(stickers), isInstalled };
  });
}
