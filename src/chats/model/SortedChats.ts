import type { ChatSummary } from "../../tdlib/records/ChatSummary.ts";

type Compare = (a: ChatSummary, b: ChatSummary) => number;

/**
 * One chat list in its order. Changed chats are noted at once and put into place together by `update`,
 * so the cost depends on how many changed and not on how often.
 */
export class SortedChats {
  private sorted: readonly ChatSummary[] = [];
  private readonly changed: Set<number>;

  constructor(
    chatIds: Iterable<number>,
    /** The chat as it is now; undefined when it isn't in the list. */
    private readonly find: (chatId: number) => ChatSummary | undefined,
    private readonly compare: Compare,
  ) {
    this.changed = new Set(chatIds);
    this.update();
  }

  /** As of the last update; a new list object when anything in it changed. */
  get rows(): readonly ChatSummary[] {
    return this.sorted;
  }

  touch(chatId: number): void {
    this.changed.add(chatId);
  }

  update(): void {
    if (this.changed.size === 0) return;
    const { changed } = this;
    const staying = this.sorted.filter((row) => !changed.has(row.chatId));
    const moved = [...changed].flatMap((chatId) => this.find(chatId) ?? []).sort(this.compare);
    changed.clear();
    if (moved.length > 0 || staying.length < this.sorted.length) {
      this.sorted = merge(staying, moved, this.compare);
    }
  }
}

function merge(staying: readonly ChatSummary[], moved: readonly ChatSummary[], compare: Compare) {
  const merged: ChatSummary[] = [];
  let next = 0;
  for (const row of moved) {
    while (next < staying.length && compare(staying[next]!, row) < 0) merged.push(staying[next++]!);
    merged.push(row);
  }
  while (next < staying.length) merged.push(staying[next++]!);
  return merged;
}
