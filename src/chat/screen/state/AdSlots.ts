import { type Disposable, DisposableStore } from "../../../base/Disposable.ts";
import { shallowEqual } from "../../../base/useSelector.ts";
import type { AppModels } from "../../../models/AppModels.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { TranscriptRow } from "../../transcript/TranscriptRow.ts";
import type { AdEntry, TranscriptEntry } from "../entries/TranscriptEntry.ts";
import type { EntryRow } from "./EntryList.ts";
import type { TranscriptView } from "./TranscriptView.ts";

export type ConversationRow = TranscriptRow<TranscriptEntry | AdEntry>;
export type TranscriptAds = Pick<
  NonNullable<AppModels["ads"]>,
  "isOff" | "offers" | "request" | "openChannel" | "addListener"
>;

/** Rows of messages from one ad to the next. */
const distance = 8;
const inlineSlots = [1, 2, 3, 4, 5, 6, 7];
/** Of the ad after the newest message. */
const endSlot = 0;
const adHeight = 352;
/** What lies so near to the view may be in it at once. In layout pixels. */
const margin = 200;

/** A row of messages; the one that it begins with names it. */
interface Post {
  readonly row: string;
  readonly messageId: number;
}

/**
 * Puts ads between a channel's posts. Each stays below the post that it was put under, whatever is loaded before it:
 * an ad comes, goes or moves only where the reader doesn't look.
 */
export class AdSlots implements Disposable {
  rows: readonly ConversationRow[] = [];
  private readonly adRows = [endSlot, ...inlineSlots].map(rowOf);
  /** The message above the ad of each slot. */
  private messageAbove: ReadonlyMap<number, number> = new Map();
  private builtFrom: readonly EntryRow[] | undefined;
  private hadEnd = false;
  private readonly subscriptions = new DisposableStore();
  private isOpen = false;

  constructor(
    private readonly ads: TranscriptAds,
    private readonly model: Pick<ChatViewModel, "isChannel" | "hasNewerMessages" | "messages">,
    onChange: () => void,
  ) {
    const change = () => {
      this.builtFrom = undefined;
      onChange();
    };
    this.subscriptions.add(ads.addListener(change));
  }

  dispose(): void {
    this.subscriptions.dispose();
  }

  /** False when nothing changed. Without a view nobody has seen these rows yet, and every slot is free. */
  update(rows: readonly EntryRow[], view?: TranscriptView | null): boolean {
    const { isChannel, hasNewerMessages, messages } = this.model;
    if (isChannel) {
      if (!this.isOpen) this.subscriptions.add(this.ads.openChannel());
      this.isOpen = true;
      this.ads.request(1 + Math.floor(messages.length / distance));
    }
    if (rows === this.builtFrom && !hasNewerMessages === this.hadEnd) return false;
    this.builtFrom = rows;
    this.hadEnd = !hasNewerMessages;
    const slots = isChannel && !this.ads.isOff ? this.choose(rows, view) : new Map<string, number>();
    const next = rows.flatMap((row) => {
      const slot = slots.get(row.id);
      return slot === undefined ? row : [row, this.adRows[slot]!];
    });
    if (shallowEqual(next, this.rows)) return false;
    this.rows = next;
    return true;
  }

  /** How much of what lies below the newest message is an ad. */
  footHeight(view: TranscriptView): number {
    const last = this.rows.at(-1);
    const box = last && "adSlot" in last.record ? view.boxOf(last.id) : undefined;
    return box ? box.bottom - box.top : 0;
  }

  /** The slots by the rows that their ads follow. */
  private choose(rows: readonly EntryRow[], view?: TranscriptView | null): Map<string, number> {
    const posts = rows.flatMap(({ id, record }): Post[] =>
      "messageIds" in record ? [{ row: id, messageId: record.messageIds[0]! }] : [],
    );
    const last = posts.length - 1;
    const isSeen = (row: string) => {
      const box = view?.boxOf(row);
      return box !== undefined && box.bottom > -margin && box.top < view!.height + margin;
    };
    const taken = new Map<number, number>();
    for (const [slot, messageId] of this.messageAbove) {
      const index = posts.findLastIndex((post) => post.messageId <= messageId);
      const isStillBelow = slot === endSlot ? index === last && this.hadEnd : index < last;
      const isWanted = isStillBelow && this.ads.offers(slot);
      if (index >= 0 && (isWanted || isSeen(this.adRows[slot]!.id))) taken.set(index, slot);
    }
    const isFree = (slot: number) => this.ads.offers(slot) && ![...taken.values()].includes(slot);
    for (let index = 0, rowsAbove = 1; index < last; index++, rowsAbove++) {
      if (taken.has(index)) rowsAbove = 0;
      if (rowsAbove < distance || isSeen(posts[index]!.row)) continue;
      if ([...taken.keys()].some((other) => other > index && other < last && other - index < distance))
        continue;
      const slot = inlineSlots.find(isFree);
      if (slot === undefined) break;
      taken.set(index, slot);
      rowsAbove = 0;
    }
    const isEndSeen = !!view && view.distanceToEnd < margin;
    if (last >= 0 && this.hadEnd && !isEndSeen && !taken.has(last) && isFree(endSlot))
      taken.set(last, endSlot);
    this.messageAbove = new Map([...taken].map(([index, slot]) => [slot, posts[index]!.messageId]));
    return new Map([...taken].map(([index, slot]) => [posts[index]!.row, slot]));
  }
}

function rowOf(adSlot: number): TranscriptRow<AdEntry> {
  const key = `ad-${adSlot}`;
  return { id: key, record: { key, adSlot }, estimate: () => adHeight };
}
