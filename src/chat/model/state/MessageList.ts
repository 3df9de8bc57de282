import type { ChatMessage } from "../../../records/ChatMessage.ts";

/**
 * Messages in ascending order, by id unless told otherwise. Another record of the same message takes its
 * place in the same list object; a new list object means that other messages are in it. It is copied only
 * when somebody saw the old one.
 */
export class MessageList {
  private items: ChatMessage[] = [];
  private wasSeen = false;

  constructor(private readonly orderOf: (message: ChatMessage) => number = ({ id }) => id) {}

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
    const at = this.indexOf(this.orderOf(message));
    if (this.items[at]?.id === message.id) this.items[at] = message;
    else this.own().splice(at, 0, message);
  }

  /** The record must be the one that is in the list. */
  remove(message: ChatMessage): void {
    const at = this.indexOf(this.orderOf(message));
    if (this.items[at]?.id === message.id) this.own().splice(at, 1);
  }

  /** Those that don't come before this one in the order. */
  *from(order: number): Generator<ChatMessage> {
    for (let at = this.indexOf(order); at < this.items.length; at++) yield this.items[at]!;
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

  /** The index of the first message that doesn't come before this one. */
  private indexOf(order: number): number {
    const last = this.items.at(-1);
    if (!last || this.orderOf(last) < order) return this.items.length;
    let low = 0;
    let high = this.items.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (this.orderOf(this.items[middle]!) < order) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
