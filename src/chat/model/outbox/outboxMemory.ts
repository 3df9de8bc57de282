import { Reader } from "../../../base/Reader.ts";
import type { PreferenceScope } from "../../../platform/PreferenceScope.ts";
import { putAside } from "../../../platform/putAside.ts";
import { readStored } from "../../../platform/readStored.ts";
import { remember } from "../../../platform/remember.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { MessageContentInput } from "../sending/contents.ts";
import type { TextEdit } from "./edits/TextEdit.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

/** As another version stored it. */
export interface ForeignOutbox {
  readonly entries: readonly unknown[];
  readonly edits: readonly unknown[];
}

interface StoredOutbox {
  readonly entries: readonly OutboxEntry[];
  readonly edits: readonly TextEdit[];
  /** What arrived while something else was under way: it can't be taken for that. */
  readonly arrived: readonly number[];
  /** What can't be read of the rest goes back to the disk as it was. */
  readonly foreign: ForeignOutbox;
}

/** Whose outboxes they are. */
interface Owner {
  readonly preferences: PreferenceScope;
}

const prefix = "outbox.";

const { text, number, flag, optional, list, fields, oneOf } = Reader;

const anything: Reader<unknown> = (value) => value;
const content = fields({ "@type": text }) as unknown as Reader<MessageContentInput>;
const readOutbox = fields({ entries: list(anything), edits: list(anything), arrived: list(number) });

/** The rest of an entry may be missing, and is only passed on. */
const readEntry = fields<Pick<OutboxEntry, "after" | "date" | "parts" | "replyTo" | "state" | "topicId">>({
  parts: list(fields<Pick<OutboxPart, "content" | "id">>({ content, id: optional(number) })) as Reader<
    OutboxPart[]
  >,
  replyTo: optional(number),
  topicId: optional(number),
  date: number,
  state: oneOf("asked", "failed", "held", "refused", "unsure", "waiting"),
  after: optional(number),
}) as Reader<OutboxEntry>;

const readEdit = fields<Pick<TextEdit, "content" | "date" | "isCaption" | "known" | "messageId">>({
  messageId: number,
  isCaption: flag,
  known: list(text),
  content,
  date: number,
});

/** What is on its way in each chat, for the next run. */
export const outboxMemory = {
  get({ preferences }: Owner, chatId: number): StoredOutbox | undefined {
    const key = prefix + chatId;
    const stored = readStored(preferences, key, readOutbox);
    if (!stored) {
      putAside(preferences, key);
      return undefined;
    }
    const [entries, otherEntries] = divided(stored.entries, readEntry);
    const [edits, otherEdits] = divided(stored.edits, readEdit);
    return { entries, edits, arrived: stored.arrived, foreign: { entries: otherEntries, edits: otherEdits } };
  },

  set({ preferences }: Owner, chatId: number, { entries, edits, arrived, foreign }: StoredOutbox): void {
    const all = {
      entries: [...entries, ...foreign.entries],
      edits: [...edits, ...foreign.edits],
      arrived,
    };
    const isEmpty = all.entries.length === 0 && all.edits.length === 0;
    remember(preferences, prefix + chatId, isEmpty ? undefined : TdJson.encode(all));
  },

  chatsOf({ preferences }: Owner): readonly number[] {
    const keys = preferences.keys().filter((key) => key.startsWith(prefix));
    return keys.map((key) => Number(key.slice(prefix.length)));
  },
};

/** What can be read, and the rest. */
function divided<T>(stored: readonly unknown[], read: Reader<T>): [known: T[], others: unknown[]] {
  const known: T[] = [];
  const others: unknown[] = [];
  for (const one of stored)
    try {
      known.push(read(one));
    } catch {
      others.push(one);
    }
  return [known, others];
}
