import { shallowEqual } from "../../../base/useSelector.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { TranscriptRow } from "../../transcript/TranscriptRow.ts";
import { buildEntries } from "../entries/buildEntries.ts";
import { estimateHeadingHeight, estimateHeight } from "../entries/estimateHeight.ts";
import { headingKey, type TranscriptEntry } from "../entries/TranscriptEntry.ts";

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
    return this.rows.find(({ record }) => "messageIds" in record && record.messageIds.includes(messageId))
      ?.id;
  }

  /** The row that says something above a message, or else the message's own. */
  headingOf(messageId: number): string | undefined {
    const key = this.keyOf(messageId);
    const heading = key && headingKey(key);
    return heading && this.byKey.has(heading) ? heading : key;
  }

  /** The first message in a row, or below it. */
  messageAt(key: string): number | undefined {
    const entry = this.byKey.get(key)?.record;
    return entry && ("above" in entry ? entry.above : entry.messageIds[0]);
  }

  private rowOf(record: TranscriptEntry): EntryRow {
    const estimate = (width: number) => {
      if ("above" in record) return estimateHeadingHeight(record);
      const messages = record.messageIds.flatMap((id) => this.model.message(id) ?? []);
      return estimateHeight(messages, width, this.model.isGroup);
    };
    return { id: record.key, record, estimate };
  }
}

function isSameEntry(a: TranscriptEntry, b: TranscriptEntry): boolean {
  if ("above" in a || "above" in b) return shallowEqual(a, b);
  return a.isRepeat === b.isRepeat && shallowEqual(a.messageIds, b.messageIds);
}
