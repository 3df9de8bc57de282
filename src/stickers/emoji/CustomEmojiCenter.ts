import type { sticker } from "../../../protocol/generated/td.ts";
import { Broadcast, type BroadcastView } from "../../base/Broadcast.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { untilAnswered } from "../../tdlib/untilAnswered.ts";
import { type CustomEmojiSticker, parseCustomEmoji } from "./CustomEmojiSticker.ts";

/** Views that appear together ask within this time, and share the request. */
const gatherMs = 40;
/** More than this TDLib refuses. */
const batchSize = 200;

/** Knows the custom emoji of an account, and fetches those that views ask for. */
export class CustomEmojiCenter {
  private readonly cache = new Map<bigint, CustomEmojiSticker>();
  private readonly pending = new Set<bigint>();
  private readonly resolved = new Broadcast<bigint>();
  private isFlushScheduled = false;

  constructor(private readonly td: Pick<TdAccount, "query">) {}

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
    setTimeout(() => this.flush(), gatherMs);
  }

  private flush(): void {
    const ids = [...this.pending];
    this.pending.clear();
    this.isFlushScheduled = false;
    for (let start = 0; start < ids.length; start += batchSize) {
      const custom_emoji_ids = ids.slice(start, start + batchSize).map(String);
      const ask = () => this.td.query({ "@type": "getCustomEmojiStickers", custom_emoji_ids });
      // When it fails for good, the next view that shows them asks again.
      untilAnswered(ask, () => true).then(
        ({ stickers }) => this.store(stickers),
        () => {},
      );
    }
  }

  private store(stickers: readonly sticker[]): void {
    const known = stickers.flatMap((sticker) => {
      const emoji = parseCustomEmoji(sticker);
      return emoji ? [emoji] : [];
    });
    for (const [id, emoji] of known) this.cache.set(id, emoji);
    for (const [id] of known) this.resolved.add(id);
  }
}
