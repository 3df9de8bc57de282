import { isLackOfRights } from "../../../l10n/refusalText.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { failureOf } from "../../model/state/WindowEnd.ts";
import type { TranscriptRow } from "../../transcript/TranscriptRow.ts";
import type { EndEntry } from "../entries/TranscriptEntry.ts";
import type { ConversationRow } from "./AdSlots.ts";

type EndRow = TranscriptRow<EndEntry>;
export type ScreenRow = ConversationRow | EndRow;

const estimatedHeight = 130;

/** Puts a row at each end where the next messages were refused. */
export class EndRows {
  rows: readonly ScreenRow[] = [];
  private builtFrom: readonly ConversationRow[] = [];
  private older: EndRow | undefined;
  private newer: EndRow | undefined;
  private readonly known = new Map<string, EndRow>();

  constructor(
    private readonly model: Pick<ChatViewModel, "window" | "olderEnd" | "newerEnd" | "isMember" | "canJoin">,
  ) {}

  /** False when nothing changed. */
  update(rows: readonly ConversationRow[]): boolean {
    const older = this.rowAt("olderEnd", this.model.window.from);
    const newer = this.rowAt("newerEnd", this.model.window.to);
    if (rows === this.builtFrom && older === this.older && newer === this.newer) return false;
    Object.assign(this, { builtFrom: rows, older, newer });
    this.rows = older || newer ? [older ?? [], rows, newer ?? []].flat() : rows;
    return true;
  }

  /** Another row for each page: the list holds the text, not what stands at the end. */
  private rowAt(end: EndEntry["end"], index: number): EndRow | undefined {
    const failure = failureOf(this.model[end]);
    if (!failure) return undefined;
    const { isMember, canJoin } = this.model;
    // Who was removed reads so below, and can't have the rest however often they ask.
    if (!isMember && !canJoin && isLackOfRights(failure.error)) return undefined;
    const key = `${end}-${index}`;
    const row = this.known.get(key) ?? { id: key, record: { key, end }, estimate: () => estimatedHeight };
    this.known.set(key, row);
    return row;
  }
}
