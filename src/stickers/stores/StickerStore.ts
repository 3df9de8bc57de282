import type { stickerSetInfo } from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { thumbnailRef } from "../../records/parse/media/fileRef.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { type InstalledSet, installedSets, lists } from "./installedSets.ts";
import { LazyAccountStore } from "./LazyAccountStore.ts";
import { parseStickers } from "./parseStickers.ts";
import type { StickerItem } from "./StickerItem.ts";

export interface StickerPack {
  /** TDLib's set id, or `StickerStore.recentId`. */
  readonly id: bigint;
  readonly title: string;
  /** Its own picture, or its first sticker. TDLib tells some only with the stickers. */
  readonly cover?: StickerItem;
  /** Empty until `loaded`. */
  readonly stickers: readonly StickerItem[];
  readonly loaded: boolean;
  /** The latest attempt to fetch its stickers failed. */
  readonly hasFailed?: boolean;
}

/** The user's recent stickers and installed sets. */
export class StickerStore extends LazyAccountStore {
  static readonly recentId = -1n;

  /** Recent stickers first, when there are any. */
  packs: readonly StickerPack[] = [];
  loading = false;
  /** The installed sets couldn't be had. */
  hasFailed = false;
  private readonly underWay = new Set<bigint>();
  private readonly withoutCover = new Set<bigint>();
  private isLoadingCovers = false;

  /** Fetches the stickers of one set; does nothing when they are here or on their way. */
  async loadPack(id: bigint): Promise<void> {
    if (!this.isMissing(id) || this.underWay.has(id)) return;
    this.underWay.add(id);
    if (this.packs.some((pack) => pack.id === id && pack.hasFailed)) this.change(id, { hasFailed: false });
    const set = await this.td.ask({ "@type": "getStickerSet", set_id: id });
    this.underWay.delete(id);
    if (!this.isMissing(id)) return;
    const stickers = parseStickers(set?.stickers);
    const cover = this.packs.find((pack) => pack.id === id)?.cover ?? stickers[0];
    this.change(id, set ? { stickers, cover, loaded: true } : { hasFailed: true });
  }

  /**
   * Fetches a set for its picture's sake, until the returned function is called. Such sets come one after the other:
   * the stickers of all that are in view would stop the page.
   */
  wantCover(id: bigint): () => void {
    this.withoutCover.add(id);
    void this.loadCovers();
    return () => this.withoutCover.delete(id);
  }

  /** Also tries again after a failure. */
  override async load(): Promise<void> {
    if (this.loading) return;
    this.loading = true;
    this.notifyListeners();
    await this.showRecent();
    const installed = await installedSets(this.td, "stickerTypeRegular").catch(() => undefined);
    const known = this.packs.filter((pack) => !isRecent(pack));
    this.hasFailed = !installed && known.length === 0;
    // One may have been used meanwhile.
    const recent = this.packs.filter(isRecent);
    this.packs = [...recent, ...(installed?.map((set) => this.packOf(set)) ?? known)];
    this.loading = false;
    this.notifyListeners();
    const [first] = this.packs;
    if (first) await this.loadPack(first.id);
  }

  protected override follow(update: TdUpdate): void {
    if (update["@type"] === "updateRecentStickers" && !update.is_attached) {
      const shown = this.packs.find(isRecent)?.stickers.map(({ fileId }) => fileId) ?? [];
      if (!lists(update.sticker_ids, shown)) void this.showRecent();
    } else if (
      update["@type"] === "updateInstalledStickerSets" &&
      update.sticker_type["@type"] === "stickerTypeRegular"
    ) {
      const shown = this.packs.filter((pack) => !isRecent(pack)).map(({ id }) => String(id));
      if (!lists(update.sticker_set_ids, shown)) void this.load();
    }
  }

  private async showRecent(): Promise<void> {
    const recent = await this.recentPack();
    this.packs = [...recent, ...this.packs.filter((pack) => !isRecent(pack))];
    this.notifyListeners();
  }

  private async loadCovers(): Promise<void> {
    if (this.isLoadingCovers) return;
    this.isLoadingCovers = true;
    for (const id of this.withoutCover) {
      await this.loadPack(id);
      this.withoutCover.delete(id);
    }
    this.isLoadingCovers = false;
  }

  private change(id: bigint, change: Partial<StickerPack>): void {
    this.packs = this.packs.map((pack) => (pack.id === id ? { ...pack, ...change } : pack));
    this.notifyListeners();
  }

  private isMissing(id: bigint): boolean {
    return this.packs.some((pack) => pack.id === id && !pack.loaded);
  }

  /** What was fetched of a set stays when the list of sets is loaded anew. */
  private packOf({ id, title, info }: InstalledSet): StickerPack {
    const known = this.packs.find((pack) => pack.id === id);
    return { stickers: [], loaded: false, ...known, id, title, cover: coverItem(info) ?? known?.cover };
  }

  private async recentPack(): Promise<StickerPack[]> {
    const reply = await this.td.ask({ "@type": "getRecentStickers", is_attached: false });
    const stickers = parseStickers(reply?.stickers);
    const [cover] = stickers;
    const title = AppStrings.t("stickerStoreRecent");
    return cover ? [{ id: StickerStore.recentId, title, cover, stickers, loaded: true }] : [];
  }
}

const isRecent = ({ id }: StickerPack) => id === StickerStore.recentId;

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
