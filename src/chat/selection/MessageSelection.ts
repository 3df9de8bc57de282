import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { backDispatcher } from "../../navigation/BackDispatcher.ts";
import type { ChatViewModel } from "../model/ChatViewModel.ts";

/** The messages that the user picks out to forward, save or delete them together. */
export class MessageSelection extends ChangeNotifier {
  /** The message that the selection began with; absent while nothing is being selected. */
  private anchor: number | undefined;
  private chosen: ReadonlySet<number> = new Set();
  private back: Disposable | undefined;
  private readonly subscription: Disposable;

  constructor(private readonly model: ChatViewModel) {
    super();
    this.subscription = model.addListener(() => this.follow());
  }

  override dispose(): void {
    this.subscription.dispose();
    this.back?.dispose();
    super.dispose();
  }

  get isActive(): boolean {
    return this.anchor !== undefined;
  }

  has(id: number): boolean {
    return this.chosen.has(id);
  }

  /** In the order of the conversation, also those that it doesn't show now. */
  get ids(): readonly number[] {
    return [...this.chosen].sort((a, b) => a - b);
  }

  get count(): number {
    return this.chosen.size;
  }

  /** With one message, or those of one album. */
  begin(...messageIds: readonly [number, ...number[]]): void {
    this.back ??= backDispatcher.add(() => {
      this.end();
      return true;
    });
    this.set(messageIds[0], new Set(messageIds));
  }

  end(): void {
    this.back?.dispose();
    this.back = undefined;
    this.set(undefined, new Set());
  }

  /** Takes in all of these messages, or leaves all out when all are in. None left ends the selection. */
  toggle(messageIds: readonly number[]): void {
    const next = new Set(this.chosen);
    const isIn = messageIds.every((id) => next.has(id));
    for (const id of messageIds) isIn ? next.delete(id) : next.add(id);
    if (next.size === 0) this.end();
    else this.set(this.anchor, next);
  }

  /** Takes in everything between the message that the selection began with and this one. */
  extendTo(messageId: number): void {
    const { messages } = this.model;
    const ends = [this.anchor, messageId].map((id) => messages.findIndex((message) => message.id === id));
    if (ends.includes(-1)) return;
    const between = messages.slice(Math.min(...ends), Math.max(...ends) + 1);
    const ids = between.flatMap(({ id, isService }) => (isService ? [] : id));
    this.set(this.anchor, new Set([...this.chosen, ...ids]));
  }

  private set(anchor: number | undefined, chosen: ReadonlySet<number>): void {
    this.anchor = anchor;
    this.chosen = chosen;
    this.notifyListeners();
  }

  /** Messages may be deleted, or get another id when they are sent. */
  private follow(): void {
    if (this.anchor === undefined) return;
    const { model } = this;
    // Who left, or was removed, can't read them any more.
    const isOver = !model.isMember && model.messages.length === 0;
    const present = (id: number) => model.message(id)?.id ?? (model.wasDeleted(id) ? undefined : id);
    const left = isOver ? [] : [...this.chosen].flatMap((id) => present(id) ?? []);
    if (left.length === 0) this.end();
    else if (left.length < this.chosen.size || left.some((id) => !this.chosen.has(id)))
      this.set(present(this.anchor) ?? this.anchor, new Set(left));
  }
}
