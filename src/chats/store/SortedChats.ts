import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { OrderedChat } from "./chatOrder.ts";

type Compare = (a: OrderedChat, b: OrderedChat) => number;

/**
 * One chat list in its order. Changed chats are noted at once and put into place together by `update`,
 * so the cost depends on how many changed, and hardly on how many there are.
 */
export class SortedChats {
  private ordered: readonly OrderedChat[] = [];
  private shown: readonly ChatSummary[] = [];
  private readonly known = new Map<number, OrderedChat>();
  private readonly changed: Set<number>;

  constructor(
    chatIds: Iterable<number>,
    /** The chat as it is now; undefined when it isn't in the list. */
    private readonly find: (chatId: number) => OrderedChat | undefined,
    /** Never 0 for two chats. */
    private readonly compare: Compare,
  ) {
    this.changed = new Set(chatIds);
    this.update();
  }

  /** As of the last update; a new list object when anything in it changed. */
  get rows(): readonly ChatSummary[] {
    return this.shown;
  }

  touch(chatId: number): void {
    this.changed.add(chatId);
  }

  update(): void {
    const left: number[] = [];
    const arrived: OrderedChat[] = [];
    for (const chatId of this.changed) {
      const old = this.known.get(chatId);
      const next = this.find(chatId);
      if (old) left.push(this.positionOf(old, this.ordered));
      if (next) {
        arrived.push(next);
        this.known.set(chatId, next);
      } else this.known.delete(chatId);
    }
    this.changed.clear();
    if (left.length + arrived.length === 0) return;

    left.sort((a, b) => a - b);
    arrived.sort(this.compare);
    const staying = without(this.ordered, left);
    const positions = arrived.map((chat) => this.positionOf(chat, staying));
    this.ordered = withInserted(staying, positions, arrived);
    const rows = arrived.map((chat) => chat.row);
    this.shown = withInserted(without(this.shown, left), positions, rows);
  }

  /** How many chats come before this one. */
  private positionOf(chat: OrderedChat, ordered: readonly OrderedChat[]): number {
    let low = 0;
    let high = ordered.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this.compare(ordered[middle]!, chat) < 0) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}

// Both copy whole stretches, which takes next to no time even for very long lists.

function without<T>(list: readonly T[], positions: readonly number[]): readonly T[] {
  let from = 0;
  const stretches = positions.map((position) => {
    const stretch = list.slice(from, position);
    from = position + 1;
    return stretch;
  });
  return list.slice(0, 0).concat(...stretches, list.slice(from));
}

/** Each item comes before the one that had its position. */
function withInserted<T>(
  list: readonly T[],
  positions: readonly number[],
  items: readonly T[],
): readonly T[] {
  let from = 0;
  const stretches = positions.flatMap((position, index) => {
    const stretch = list.slice(from, position);
    from = position;
    return [stretch, [items[index]!]];
  });
  return list.slice(0, 0).concat(...stretches, list.slice(from));
}
