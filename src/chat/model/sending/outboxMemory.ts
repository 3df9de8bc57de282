import { readStored } from "../../../platform/readStored.ts";
import { remember } from "../../../platform/remember.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";

interface StoredOutbox {
  readonly entries: readonly OutboxEntry[];
  /** What arrived while something sent before it hadn't: it can't be taken for that. */
  readonly arrived: readonly number[];
}

const prefix = "outbox.";

/** What is on its way in each chat, for the next run. */
export const outboxMemory = {
  get(td: TdAccount, chatId: number): StoredOutbox | undefined {
    return readStored(td.preferences, prefix + chatId) as StoredOutbox | undefined;
  },

  set(td: TdAccount, chatId: number, stored: StoredOutbox | undefined): void {
    remember(td.preferences, prefix + chatId, stored && TdJson.encode(stored as never));
  },

  chatsOf(td: TdAccount): readonly number[] {
    const keys = td.preferences.keys().filter((key) => key.startsWith(prefix));
    return keys.map((key) => Number(key.slice(prefix.length)));
  },
};
