import { shallowEqual } from "../../../base/useSelector.ts";
import type { ChatMessage } from "../../../tdlib/records/ChatMessage.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { TranscriptRow } from "../../transcript/TranscriptRow.ts";
import { buildEntries } from "../entries/buildEntries.ts";
import { estimateHeight } from "../entries/estimateHeight.ts";
import type { TranscriptEntry } from "../entries/TranscriptEntry.ts";

export type EntryRow = TranscriptRow<TranscriptEntry>;

/** The conversation's rows. They are made anew only when other messages are loaded, and unchanged ones stay. */
export class EntryList {
  rows: readonly EntryRow[] = [];
  private byKey = new Map<string, EntryRow>();
  private builtFrom: readonly ChatMessage[] | undefined;
  private dividerId: number | undefined;

  constructor(private readonly model: ChatViewModel) {}

  /** False when nothing changed. */
  update(dividerId: number | undefined): boolean {
    const { messages } = this.model;
    if (messages === this.builtFrom && dividerId === this.dividerId) return false;
    this.builtFrom = messages;
    this.dividerId = dividerId;
    const rowKey = (id: number) => this.model.rowKey(id);
    const before = this.byKey;
    this.rows = buildEntries(messages, { dividerId, rowKey }).map((entry) => {
      const old = before.get(entry.key);
      return old && isSameEntry(old.record, entry) ? old : this.rowOf(entry);
    });
    this.byKey = new Map(this.rows.map((row) => [row.id, row]));
    return true;
  }

  /** The row that shows a message. */
  keyOf(messageId: number): string | undefined {
    const single = `message-${this.model.rowKey(messageId)}`;
    if (this.byKey.has(single)) return single;
    return this.rows.find(({ record }) => record.messageIds.includes(messageId))?.id;
  }

  get(key: string): TranscriptEntry | undefined {
    return this.byKey.get(key)?.record;
  }

  private rowOf(record: TranscriptEntry): EntryRow {
    const estimate = (width: number) => {
      const messages = record.messageIds.flatMap((id) => this.model.message(id) ?? []);
      return estimateHeight(record, messages, width, this.model.isGroup);
    };
    return { id: record.key, record, estimate };
  }
}

function isSameEntry(a: TranscriptEntry, b: TranscriptEntry): boolean {
  return (
    shallowEqual({ ...a, messageIds: 0 }, { ...b, messageIds: 0 }) && shallowEqual(a.messageIds, b.messageIds)
  );
}
