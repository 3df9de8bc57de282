import type { stickerSetInfo } from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { thumbnailRef } from "../../records/parse/media/fileRef.ts";
import { installedSets } from "./installedSets.ts";
import { LazyAccountStore } from "./LazyAccountStore.ts";
import { parseStickers } from "./parseStickers.ts";
import type { StickerItem } from "./StickerItem.ts";

interface StickerPack {
  /** TDLib's set id, or `StickerStore.recentId`. */
  readonly id: bigint;
  readonly title: string;
  readonly cover?: StickerItem;
  /** Empty until `loaded`. */
  readonly stickers: readonly StickerItem[];
  readonly loaded: boolean;
}

/** The user's recent stickers and installed sets. */
export class StickerStore extends LazyAccountStore {
  static readonly recentId = -1n;

  /** Recent stickers first, when there are any. */
  packs: readonly StickerPack[] = [];
  loading = false;

  /** Fetches the stickers of one set; does nothing when they are here. */
  async loadPack(id: bigint): Promise<void> {
    if (!this.isMissing(id)) return;
    const set = await this.td.ask({ "@type": "getStickerSet", set_id: id });
    // One that can't be had is asked for again when the user next opens it.
    if (!set || !this.isMissing(id)) return;
    const stickers = parseStickers(set.stickers);
    this.packs = this.packs.map((pack) => (pack.id === id ? { ...pack, stickers, loaded: true } : pack));
    this.notifyListeners();
  }

  protected override async load(): Promise<void> {
    this.loading = true;
    this.notifyListeners();
    const recent = await this.recentPack();
    const installed = await installedSets(this.td, "stickerTypeRegular").catch(() => []);
    this.packs = [
      ...recent,
      ...installed.map(({ id, title, info }) => ({
        id,
        title,
        cover: coverItem(info),
        stickers: [],
        loaded: false,
      })),
    ];
    this.loading = false;
    this.notifyListeners();
    const [first] = this.packs;
    if (first) await this.loadPack(first.id);
  }

  private isMissing(id: bigint): boolean {
    return this.packs.some((pack) => pack.id === id && !pack.loaded);
  }

  private async recentPack(): Promise<StickerPack[]> {
    const reply = await this.td.ask({ "@type": "getRecentStickers", is_attached: false });
    const stickers = parseStickers(reply?.stickers);
    const [cover] = stickers;
    const title = AppStrings.t("stickerStoreRecent");
    return cover ? [{ id: StickerStore.recentId, title, cover, stickers, loaded: true }] : [];
  }
}

function coverItem(info: stickerSetInfo): StickerItem | undefined {
  const [cover] = parseStickers(info.covers.slice(0, 1));
  if (cover) return cover;
  const thumbnail = thumbnailRef(info.thumbnail);
  if (!thumbnail) return undefined;
  const format = info.thumbnail?.format?.["@type"];
  return {
    fileId: thumbnail.id,
    width: 100,
    height: 100,
    emoji: "",
    isTgs: format === "thumbnailFormatTgs",
    isWebm: format === "thumbnailFormatWebm",
    thumbnail,
    customEmojiId: 0n,
  };
}
