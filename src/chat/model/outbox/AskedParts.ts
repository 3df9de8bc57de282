import type { Message } from "../../../../protocol/generated/td.ts";
import type { OutboxPart } from "./OutboxEntry.ts";

let lastNumber = 0;

/** Knows which message TDLib makes of which part: both bear the number under which it was asked. */
export class AskedParts {
  private readonly asked = new Map<
    number,
    { readonly parts: readonly OutboxPart[]; readonly named: Map<number, OutboxPart> }
  >();

  /** `onNamed` hears of each part once. */
  constructor(private readonly onNamed: (part: OutboxPart, messageId: number) => void) {}

  /** Gives the number under which to ask for them. */
  add(parts: readonly OutboxPart[]): number {
    lastNumber += 1;
    this.asked.set(lastNumber, { parts: [...parts], named: new Map() });
    return lastNumber;
  }

  /** TDLib has answered. */
  remove(sendingId: number): void {
    this.asked.delete(sendingId);
  }

  /** Whoever asks gets the same answer. */
  partOf({ id, sending_state }: Message): OutboxPart | undefined {
    const sendingId = sending_state?.["@type"] === "messageSendingStatePending" && sending_state.sending_id;
    const asked = sendingId ? this.asked.get(sendingId) : undefined;
    if (!asked) return undefined;
    const known = asked.named.get(id);
    if (known) return known;
    // Those of an album come in their order.
    const part = asked.parts[asked.named.size];
    if (!part) return undefined;
    asked.named.set(id, part);
    this.onNamed(part, id);
    return part;
  }
}
