import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { StoredValue } from "../platform/StoredValue.ts";
import { ReadLaterItem } from "./ReadLaterItem.ts";

/** The messages that the user of an account put aside, the latest first. */
export class ReadLaterStore extends ChangeNotifier {
  private readonly stored: StoredValue<readonly ReadLaterItem[]>;

  constructor(preferences: Preferences) {
    super();
    this.stored = new StoredValue<readonly ReadLaterItem[]>(preferences, "readLater", ReadLaterItem.listOf);
  }

  /** A new list object after each change. */
  get items(): readonly ReadLaterItem[] {
    return this.stored.value;
  }

  get unreadCount(): number {
    return this.items.filter((item) => !item.read).length;
  }

  contains(chatId: number, messageId: number): boolean {
    return this.items.some(isOf(chatId, messageId));
  }

  /** False when the message is in the list already. */
  async add(item: ReadLaterItem): Promise<boolean> {
    if (this.contains(item.chatId, item.messageId)) return false;
    await this.replace([item, ...this.items]);
    return true;
  }

  addMessage(...message: Parameters<typeof ReadLaterItem.fromMessage>): Promise<boolean> {
    return this.add(ReadLaterItem.fromMessage(...message));
  }

  async remove(chatId: number, messageId: number): Promise<void> {
    const isRemoved = isOf(chatId, messageId);
    const rest = this.items.filter((item) => !isRemoved(item));
    if (rest.length < this.items.length) await this.replace(rest);
  }

  async markRead(chatId: number, messageId: number): Promise<void> {
    const isMeant = isOf(chatId, messageId);
    if (!this.items.some((item) => isMeant(item) && !item.read)) return;
    await this.replace(this.items.map((item) => (isMeant(item) ? { ...item, read: true } : item)));
  }

  private async replace(items: readonly ReadLaterItem[]): Promise<void> {
    const saved = this.stored.set(items);
    this.notifyListeners();
    await saved;
  }
}

function isOf(chatId: number, messageId: number): (item: ReadLaterItem) => boolean {
  return (item) => item.chatId === chatId && item.messageId === messageId;
}
