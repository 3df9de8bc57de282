import type { stickerSetInfo } from "../../../protocol/generated/td.ts";
import { thumbnailRef } from "../../records/parse/media/fileRef.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { type InstalledSet, installedSets, lists } from "./installedSets.ts";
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
  /** The sets that TDLib named last, those too that can't be shown. */
  private known: readonly string[] = [];

  protected override async load(): Promise<void> {
    const option = await this.td.ask({ "@type": "getOption", name: "is_premium" });
    if (option) {
      this.isPremium = option["@type"] === "optionValueBoolean" && option.value;
      this.notifyListeners();
    }
    await this.loadPacks();
  }

  protected override follow(update: TdUpdate): void {
    if (update["@type"] === "updateOption" && update.name === "is_premium") {
      this.isPremium = update.value["@type"] === "optionValueBoolean" && update.value.value;
      this.notifyListeners();
    } else if (
      update["@type"] === "updateInstalledStickerSets" &&
      update.sticker_type["@type"] === "stickerTypeCustomEmoji" &&
      !lists(update.sticker_set_ids, this.known)
    ) {
      void this.loadPacks();
    }
  }

  private async loadPacks(): Promise<void> {
    const installed = await installedSets(this.td, "stickerTypeCustomEmoji").catch(() => undefined);
    if (!installed) return;
    const known = installed.map(({ id }) => String(id));
    this.known = known;
    const packs = new Map(this.packs.map((pack) => [pack.id, pack]));
    const show = () => {
      this.packs = installed.flatMap(({ id }) => packs.get(id) ?? []);
      this.notifyListeners();
    };
    show();
    // One after the other: the emoji of many sets at once would stop the page.
    for (const set of installed.filter(({ id }) => !packs.has(id))) {
      const pack = await this.loadPack(set);
      // The sets may have changed once more meanwhile.
      if (this.known !== known) return;
      if (!pack) continue;
      packs.set(set.id, pack);
      show();
    }
  }

  /** Undefined when the set is empty or can't be had. */
  private async loadPack({ id, title, info }: InstalledSet): Promise<CustomEmojiPack | undefined> {
    const set = await this.td.ask({ "@type": "getStickerSet", set_id: id });
    const stickers = parseStickers(set?.stickers);
    const [first] = stickers;
    return first && { id, title, cover: coverRef(info) ?? first.thumbnail, stickers };
  }
}

function coverRef(info: stickerSetInfo): TdFileRef | undefined {
  const [cover] = parseStickers(info.covers.slice(0, 1));
  return thumbnailRef(info.thumbnail) ?? cover?.thumbnail;
}
