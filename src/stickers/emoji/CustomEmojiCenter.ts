import { Broadcast, type BroadcastView } from "../../base/Broadcast.ts";
import { TdClient } from "../../tdlib/TdClient.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { type CustomEmojiSticker, parseCustomEmoji } from "./CustomEmojiSticker.ts";

/** Views that appear together ask within this time, and share the request. */
const gatherMs = 40;
/** More than this TDLib refuses. */
const batchSize = 200;

/** Knows the custom emoji of the active account, and fetches those that views ask for. */
export class CustomEmojiCenter {
  static readonly shared = new CustomEmojiCenter();

  private readonly cache = new Map<bigint, CustomEmojiSticker>();
  private readonly pending = new Set<bigint>();
  private readonly resolved = new Broadcast<bigint>();
  private isFlushScheduled = false;
  private generation = 0;

  /** The ids that have just become known. */
  get onResolved(): BroadcastView<bigint> {
    return this.resolved;
  }

  get(id: bigint): CustomEmojiSticker | undefined {
    return this.cache.get(id);
  }

  request(id: bigint): void {
    if (id === 0n || this.cache.has(id)) return;
    this.pending.add(id);
    if (this.isFlushScheduled) return;
    this.isFlushScheduled = true;
    setTimeout(() => void this.flush(), gatherMs);
  }

  reset(): void {
    this.generation += 1;
    this.cache.clear();
    this.pending.clear();
    this.isFlushScheduled = false;
  }

  private async flush(): Promise<void> {
    const { generation } = this;
    const ids = [...this.pending];
    this.pending.clear();
    this.isFlushScheduled = false;
    for (let start = 0; start < ids.length; start += batchSize) {
      const stickers = await fetchStickers(ids.slice(start, start + batchSize));
      if (generation !== this.generation) return;
      this.store(stickers);
    }
  }

  private store(stickers: readonly TdObject[]): void {
    const known = stickers.flatMap((sticker) => {
      const emoji = parseCustomEmoji(sticker);
      return emoji ? [emoji] : [];
    });
    for (const [id, emoji] of known) this.cache.set(id, emoji);
    for (const [id] of known) this.resolved.add(id);
  }
}

/** None when the request fails: the ids are asked for again by the next view that shows them. */
async function fetchStickers(ids: readonly bigint[]): Promise<readonly TdObject[]> {
  try {
    const reply = await TdClient.shared.query({
      "@type": "getCustomEmojiStickers",
      custom_emoji_ids: ids.map(String),
    });
    return TdJson.objects(reply, "stickers") ?? [];
  } catch {
    return [];
  }
}
