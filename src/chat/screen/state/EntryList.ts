import { changedPart } from "../../../base/changedPart.ts";
import { shallowEqual } from "../../../base/useSelector.ts";
import { currentLocalization } from "../../../l10n/currentLocalization.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import type { TranscriptRow } from "../../transcript/TranscriptRow.ts";
import { buildEntries } from "../entries/buildEntries.ts";
import { estimateHeadingHeight, estimateHeight } from "../entries/estimateHeight.ts";
import { headingKey, type MessageEntry, type TranscriptEntry } from "../entries/TranscriptEntry.ts";

export type EntryRow = TranscriptRow<TranscriptEntry>;

/** A row, and the message that it begins with, by their indexes. */
interface Boundary {
  readonly row: number;
  readonly message: number;
}

/** The conversation's rows. They are made anew only when other messages are loaded, and unchanged ones stay. */
export class EntryList {
  rows: readonly EntryRow[] = [];
  private readonly byKey = new Map<string, EntryRow>();
  private builtFrom: readonly ChatMessage[] | undefined;
  private dividerId: number | undefined;
  /** In another time zone, other messages begin a day. */
  private calendar = currentLocalization.value;

  constructor(private readonly model: Pick<ChatViewModel, "messages" | "message" | "rowKey" | "isGroup">) {}

  /** False when nothing changed. */
  update(dividerId: number | undefined): boolean {
    const { messages } = this.model;
    const isSame = dividerId === this.dividerId && this.calendar === currentLocalization.value;
    if (messages === this.builtFrom && isSame) return false;
    // A history of ten thousand messages grows by thirty at a time: the other rows stay as they are.
    const old = isSame ? (this.builtFrom ?? []) : [];
    const { start, oldEnd } = changedPart(old, messages);
    // What a row says depends on the message before it, and on being the last one.
    const from = this.rowBefore(old.length === 0 ? 0 : start);
    const to = old.length === 0 ? { row: this.rows.length, message: 0 } : this.rowAfter(from, oldEnd);
    const options = { dividerId, from: from.message, to: to.message + messages.length - old.length };
    const entries = buildEntries(messages, { ...options, rowKey: (id) => this.model.rowKey(id) });
    const replaced = new Map(this.rows.slice(from.row, to.row).map((row) => [row.id, row]));
    const rows = entries.map((entry) => {
      const row = replaced.get(entry.key);
      return row && isSameEntry(row.record, entry) ? row : this.rowOf(entry);
    });
    for (const id of replaced.keys()) this.byKey.delete(id);
    for (const row of rows) this.byKey.set(row.id, row);
    this.rows = [...this.rows.slice(0, from.row), ...rows, ...this.rows.slice(to.row)];
    this.builtFrom = messages;
    this.dividerId = dividerId;
    this.calendar = currentLocalization.value;
    return true;
  }

  /** The last row that begins with an earlier message. */
  private rowBefore(message: number): Boundary {
    let found: Boundary = { row: 0, message: 0 };
    for (const boundary of this.boundaries(found)) {
      if (boundary.message >= message) break;
      found = boundary;
    }
    return found;
  }

  /** The first row that begins with a later message. */
  private rowAfter(from: Boundary, message: number): Boundary {
    let found = from;
    for (found of this.boundaries(from)) if (found.message > message) break;
    return found;
  }

  /** Where rows begin, each with what is said above it, and where the last one ends. */
  private *boundaries({ row, message }: Boundary): Generator<Boundary> {
    for (let at = row, next = message, begin = row; at < this.rows.length; at++) {
      const { record } = this.rows[at]!;
      if ("above" in record) continue;
      yield { row: begin, message: next };
      next += record.messageIds.length;
      begin = at + 1;
      if (begin === this.rows.length) yield { row: begin, message: next };
    }
  }

  /** The row that shows a message. */
  keyOf(messageId: number): string | undefined {
    const single = `message-${this.model.rowKey(messageId)}`;
    if (this.byKey.has(single)) return single;
    return this.rows.find(({ record }) => "messageIds" in record && record.messageIds.includes(messageId))
      ?.id;
  }

  /** A message and those that are shown in one row with it. */
  messagesWith(messageId: number): MessageEntry["messageIds"] {
    const ids = this.messagesIn(this.keyOf(messageId) ?? "");
    return ids.length > 0 ? ids : [messageId];
  }

  /** None in a row that only says something. */
  messagesIn(key: string): MessageEntry["messageIds"] {
    const entry = this.byKey.get(key)?.record;
    return entry && "messageIds" in entry ? entry.messageIds : [];
  }

  /** The row that says something above a message, or else the message's own. */
  headingOf(messageId: number): string | undefined {
    const key = this.keyOf(messageId);
    const heading = key && headingKey(key);
    return heading && this.byKey.has(heading) ? heading : key;
  }

  /** About how much of the transcript lies between a message and what was read before it, once a line says that. */
  headingHeight(messageId: number): number {
    const heading = this.byKey.get(this.headingOf(messageId) ?? "")?.record;
    const time = heading && "above" in heading ? heading.time : undefined;
    return estimateHeadingHeight({ hasUnreadDivider: true, time });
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
