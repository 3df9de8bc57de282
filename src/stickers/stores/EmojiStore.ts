import { thumbnailRef } from "../../records/parse/media/fileRef.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { TdClient } from "../../tdlib/TdClient.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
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
  static readonly shared = new EmojiStore();

  isPremium = false;
  packs: readonly CustomEmojiPack[] = [];

  protected override async load(isCurrent: () => boolean): Promise<void> {
    const option = await TdClient.shared
      .query({ "@type": "getOption", name: "is_premium" })
      .catch(() => undefined);
    if (!isCurrent()) return;
    if (option) {
      this.isPremium = TdJson.boolean(option, "value") ?? false;
      this.notifyListeners();
    }
    const installed = await installedSets("stickerTypeCustomEmoji").catch(() => undefined);
    if (!installed) return;
    const packs: CustomEmojiPack[] = [];
    for (const set of installed) {
      if (!isCurrent()) return;
      packs.push(...(await loadPack(set).catch(() => [])));
    }
    if (!isCurrent()) return;
    this.packs = packs;
    this.notifyListeners();
  }

  protected override clear(): void {
    this.isPremium = false;
    this.packs = [];
  }
}

/** No pack when the set is empty. */
async function loadPack({ id, title, info }: InstalledSet): Promise<CustomEmojiPack[]> {
  const reply = await TdClient.shared.query({ "@type": "getStickerSet", set_id: id });
  const stickers = parseStickers(TdJson.objects(reply, "stickers"));
  const [first] = stickers;
  return first ? [{ id, title, cover: coverRef(info) ?? first.thumbnail, stickers }] : [];
}

function coverRef(info: TdObject): TdFileRef | undefined {
  const [cover] = parseStickers(TdJson.objects(info, "covers")?.slice(0, 1));
  return thumbnailRef(info, "thumbnail") ?? cover?.thumbnail;
}
