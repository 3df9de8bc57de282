import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { debugLog } from "../base/debugLog.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { isTdObject } from "../tdlib/TdJson.ts";
import { ReadLaterItem } from "./ReadLaterItem.ts";

const storageKey = "zelk.readLater.items";
/** Keeps a list that couldn't be read, so that the next save doesn't destroy it. */
const unreadableKey = "zelk.readLater.unreadable";

/** The messages that the user put aside, of all accounts, the latest first. */
export class ReadLaterStore extends ChangeNotifier {
  private entries: readonly ReadLaterItem[];

  constructor(private readonly preferences: Preferences) {
    super();
    this.entries = load(preferences);
  }

  /** A new list object after each change. */
  get items(): readonly ReadLaterItem[] {
    return this.entries;
  }

  get unreadCount(): number {
    return this.entries.filter((item) => !item.read).length;
  }

  contains(chatId: number, messageId: number): boolean {
    return this.entries.some(isOf(chatId, messageId));
  }

  /** False when the message is in the list already. */
  async add(item: ReadLaterItem): Promise<boolean> {
    if (this.contains(item.chatId, item.messageId)) return false;
    await this.replace([item, ...this.entries]);
    return true;
  }

  addMessage(...message: Parameters<typeof ReadLaterItem.fromMessage>): Promise<boolean> {
    return this.add(ReadLaterItem.fromMessage(...message));
  }

  async remove(chatId: number, messageId: number): Promise<void> {
    const isRemoved = isOf(chatId, messageId);
    const rest = this.entries.filter((item) => !isRemoved(item));
    if (rest.length < this.entries.length) await this.replace(rest);
  }

  async markRead(chatId: number, messageId: number): Promise<void> {
    const isMeant = isOf(chatId, messageId);
    if (!this.entries.some((item) => isMeant(item) && !item.read)) return;
    await this.replace(this.entries.map((item) => (isMeant(item) ? { ...item, read: true } : item)));
  }

  private async replace(entries: readonly ReadLaterItem[]): Promise<void> {
    this.entries = entries;
    await this.preferences.set(storageKey, JSON.stringify(entries));
    this.notifyListeners();
  }
}

function isOf(chatId: number, messageId: number): (item: ReadLaterItem) => boolean {
  return (item) => item.chatId === chatId && item.messageId === messageId;
}

function load(preferences: Preferences): ReadLaterItem[] {
  const text = preferences.getString(storageKey);
  if (!text) return [];
  try {
    const stored: unknown = JSON.parse(text);
    if (!Array.isArray(stored)) throw new TypeError("not a list");
    return stored
      .flatMap((entry) => (isTdObject(entry) ? (ReadLaterItem.fromJson(entry) ?? []) : []))
      .sort((a, b) => b.addedAt - a.addedAt);
  } catch (error) {
    debugLog(`ReadLater load failed: ${error}`);
    preferences.set(unreadableKey, text).catch((failure) => debugLog(`ReadLater backup failed: ${failure}`));
    return [];
  }
}
