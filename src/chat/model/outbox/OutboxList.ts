import { Broadcast } from "../../../base/Broadcast.ts";
import type { PreferenceScope } from "../../../platform/PreferenceScope.ts";
import { whenSaved } from "../../../platform/whenSaved.ts";
import type { TextEdit } from "./edits/TextEdit.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";
import { type ForeignOutbox, outboxMemory } from "./outboxMemory.ts";

/**
 * What a chat's outbox holds, in its order, and on the disk. It knows nothing of Telegram: whoever does changes the
 * entries, and says `changed`.
 */
export class OutboxList {
  readonly changes = new Broadcast<void>();
  entries: readonly OutboxEntry[];
  edits: readonly TextEdit[];
  /** What arrived while something else was under way: the next run mustn't take it for that. */
  arrived: readonly number[];
  /** What answers a message by an id from an earlier run, which may be another one's by now. */
  readonly olderAnswers: Set<OutboxEntry>;
  /** What only another version knows: it waits for that. */
  readonly foreign: ForeignOutbox;
  /** The chat's newest message; undefined while unknown. */
  newest: number | undefined;

  constructor(
    private readonly owner: { readonly preferences: PreferenceScope },
    private readonly chatId: number,
  ) {
    const stored = outboxMemory.get(owner, chatId);
    this.entries = stored?.entries.map(asLeft) ?? [];
    this.olderAnswers = new Set(
      this.entries.filter(({ state, replyTo }) => state === "unsure" && replyTo !== undefined),
    );
    this.edits = stored?.edits ?? [];
    this.arrived = stored?.arrived ?? [];
    this.foreign = stored?.foreign ?? { entries: [], edits: [] };
  }

  get isEmpty(): boolean {
    return this.entries.length === 0 && this.edits.length === 0;
  }

  /** Puts entries behind another one, or at the end. */
  add(entries: readonly OutboxEntry[], before?: OutboxEntry): void {
    const at = before ? this.entries.indexOf(before) + 1 : this.entries.length;
    this.entries = this.entries.toSpliced(at, 0, ...entries);
  }

  remove(entry: OutboxEntry): void {
    this.entries = this.entries.filter((other) => other !== entry);
  }

  /** An entry goes with its last part. */
  removePart(entry: OutboxEntry, part: OutboxPart): void {
    entry.parts = entry.parts.filter((other) => other !== part);
    if (entry.parts.length === 0) this.remove(entry);
  }

  /** What was sent or refused now stands behind this message. */
  noteNewest(id: number | undefined): void {
    if (id !== undefined) this.newest = Math.max(this.newest ?? 0, id);
  }

  noteArrived(messageId: number): void {
    this.arrived = [...this.arrived, messageId];
  }

  /** Stores what it holds, and tells whoever shows it. */
  changed(): void {
    if (this.isEmpty) this.newest = undefined;
    if (!this.entries.some(isUnderWay)) this.arrived = [];
    outboxMemory.set(this.owner, this.chatId, this);
    this.changes.add();
  }

  /** Resolves when it is on the disk as it is now. */
  whenSaved(): Promise<void> {
    return whenSaved(this.owner.preferences);
  }
}

const isUnderWay = ({ state, mayHaveArrived }: OutboxEntry) =>
  state === "asked" || state === "unsure" || mayHaveArrived;

/** As the next run finds it: what TDLib was told is known by what it came after. */
function asLeft(entry: OutboxEntry): OutboxEntry {
  const { state } = entry;
  if (state === "refused" || state === "failed") return entry;
  return state === "asked" || state === "unsure" || entry.mayHaveArrived
    ? { ...entry, state: "unsure", mayHaveArrived: undefined }
    : { ...entry, state: "unsure", after: undefined };
}
