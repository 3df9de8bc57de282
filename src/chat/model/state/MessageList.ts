import type { ChatMessage } from "../../../tdlib/records/ChatMessage.ts";

/**
 * Messages by ascending id. Another record of the same message takes its place in the same list object;
 * a new list object means that other messages are in it. It is copied only when somebody saw the old one.
 */
export class MessageList {
  private items: ChatMessage[] = [];
  private wasSeen = false;

  get current(): readonly ChatMessage[] {
    this.wasSeen = true;
    return this.items;
  }

  get length(): number {
    return this.items.length;
  }

  get oldest(): ChatMessage | undefined {
    return this.items[0];
  }

  get newest(): ChatMessage | undefined {
    return this.items.at(-1);
  }

  put(message: ChatMessage): void {
    const at = this.place(message.id);
    if (this.items[at]?.id === message.id) this.items[at] = message;
    else this.own().splice(at, 0, message);
  }

  remove(id: number): void {
    const at = this.place(id);
    if (this.items[at]?.id === id) this.own().splice(at, 1);
  }

  /** The messages must be sorted. */
  reset(messages: ChatMessage[]): void {
    this.items = messages;
    this.wasSeen = false;
  }

  private own(): ChatMessage[] {
    if (this.wasSeen) this.reset([...this.items]);
    return this.items;
  }

  /** The index of the first message that isn't older than `id`. */
  private place(id: number): number {
    const last = this.items.at(-1);
    if (!last || last.id < id) return this.items.length;
    let low = 0;
    let high = this.items.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this.items[middle]!.id < id) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
