import type { PreferenceScope } from "../../../platform/PreferenceScope.ts";
import { readStored } from "../../../platform/readStored.ts";
import { remember } from "../../../platform/remember.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TextEdit } from "./edits/TextEdit.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

interface StoredOutbox {
  readonly entries: readonly OutboxEntry[];
  readonly edits: readonly TextEdit[];
  /** What arrived while something else was under way: it can't be taken for that. */
  readonly arrived: readonly number[];
}

interface OldPart extends OutboxPart {
  readonly isTakenBack?: boolean;
}

interface OldEntry extends OutboxEntry {
  readonly parts: OldPart[];
  readonly edited?: Omit<TextEdit, "content" | "date">;
}

/** As it was stored once: edits stood among the rest. */
interface OldOutbox extends Pick<StoredOutbox, "arrived"> {
  readonly entries: readonly OldEntry[];
}

/** Whose outboxes they are. */
interface Owner {
  readonly preferences: PreferenceScope;
}

const prefix = "outbox.";

/** What is on its way in each chat, for the next run. */
export const outboxMemory = {
  get({ preferences }: Owner, chatId: number): StoredOutbox | undefined {
    const stored = readStored(preferences, prefix + chatId) as OldOutbox | StoredOutbox | undefined;
    return !stored || "edits" in stored ? stored : renewed(stored);
  },

  set({ preferences }: Owner, chatId: number, stored: StoredOutbox | undefined): void {
    remember(preferences, prefix + chatId, stored && TdJson.encode(stored as never));
  },

  chatsOf({ preferences }: Owner): readonly number[] {
    const keys = preferences.keys().filter((key) => key.startsWith(prefix));
    return keys.map((key) => Number(key.slice(prefix.length)));
  },
};

function renewed({ entries, arrived }: OldOutbox): StoredOutbox {
  return {
    arrived,
    entries: entries
      .filter(({ edited }) => !edited)
      .map((entry) => ({ ...entry, parts: entry.parts.map(asTakenBack(entry)) })),
    edits: entries.flatMap(({ edited, parts, date }) =>
      edited ? parts.map(({ content }) => ({ ...edited, known: edited.known ?? [], content, date })) : [],
    ),
  };
}

const asTakenBack =
  ({ date }: OldEntry) =>
  ({ isTakenBack, ...part }: OldPart): OutboxPart =>
    isTakenBack ? { ...part, takenBackAt: date } : part;
