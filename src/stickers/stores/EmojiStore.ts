import type { stickerSetInfo } from "../../../protocol/generated/td.ts";
import { thumbnailRef } from "../../records/parse/media/fileRef.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { type InstalledSet, installedSets } from "./installedSets.ts";
import { LazyAccountStore } from "./LazyAccountStore.ts";
import { parseStickers } from "./parseStickers.ts";
import type { StickerItem } from "./StickerItem.ts";

export interface CustomEmojiPack {
  readonly id: bigint;
  readonly title: string;
  readonly cover?: TdFileRef;
  /** Never empty. */
  readonly stickers: readonly StickerItem[];
}

/** The installed sets of custom emoji, and whether the account may use them. */
export class EmojiStore extends LazyAccountStore {
  isPremium = false;
  packs: readonly CustomEmojiPack[] = [];

  protected override async load(): Promise<void> {
    const option = await this.td.ask({ "@type": "getOption", name: "is_premium" });
    if (option) {
      this.isPremium = option["@type"] === "optionValueBoolean" && option.value;
      this.notifyListeners();
    }
    const installed = await installedSets(this.td, "stickerTypeCustomEmoji").catch(() => undefined);
    if (!installed) return;
    const packs: CustomEmojiPack[] = [];
    for (const set of installed) packs.push(...(await this.loadPack(set)));
    this.packs = packs;
    this.notifyListeners();
  }

  /** No pack when the set is empty or can't be had. */
  private async loadPack({ id, title, info }: InstalledSet): Promise<CustomEmojiPack[]> {
    const set = await this.td.ask({ "@type": "getStickerSet", set_id: id });
    const stickers = parseStickers(set?.stickers);
    const [first] = stickers;
    return first ? [{ id, title, cover: coverRef(info) ?? first.thumbnail, stickers }] : [];
  }
}

function coverRef(info: stickerSetInfo): TdFileRef | undefined {
  const [cover] = parseStickers(info.covers.slice(0, 1));
  return thumbnailRef(info.thumbnail) ?? cover?.thumbnail;
}
