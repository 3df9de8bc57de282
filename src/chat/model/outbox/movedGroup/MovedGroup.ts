import type { Message } from "../../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { TdError } from "../../../../tdlib/TdError.ts";
import { deleteReplaced } from "../deleteReplaced.ts";
import { entryAnew } from "../entryAnew.ts";
import { type FailedMessages, findFailed } from "../findFailed.ts";
import { notSent } from "../notSent.ts";
import type { OutboxEntry } from "../OutboxEntry.ts";
import type { OutboxList } from "../OutboxList.ts";
import { replaceMessages } from "../replaceMessages.ts";

/** The outbox of the group that a group became. */
interface NextOutbox {
  readonly chatId: number;
  take(entry: OutboxEntry): void;
}

/** A group that became another one. Nobody looks into it any more: what wasn't sent goes on in the new one. */
export class MovedGroup {
  next: NextOutbox | undefined;
  /** TDLib may still show failed messages in the old group. */
  hasLeftovers = false;

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly list: OutboxList,
  ) {}

  leadTo(next: NextOutbox): void {
    this.next = next;
    this.hasLeftovers = true;
    for (const entry of this.list.entries)
      if (entry.state === "refused" && !isReplacing(entry)) this.moveOn(entry);
    this.list.changed();
  }

  /** Does nothing as long as the group is the same. */
  moveOn(entry: OutboxEntry): void {
    if (!this.next) return;
    this.list.remove(entry);
    this.next.take({ ...entry, replyTo: undefined, after: undefined });
  }

  /** Brings over what TDLib shows as failed messages. Fails when the library died before. */
  async moveLeftovers(): Promise<void> {
    this.hasLeftovers = false;
    for (const entry of this.list.entries) {
      if (entry.state !== "failed") continue;
      entry.state = "refused";
      replaceMessages(entry);
    }
    for (const entry of this.list.entries.filter(isReplacing)) await this.moveReplacing(entry);
    const isKnown = ({ id }: Message) =>
      this.list.entries.some(({ parts }) =>
        parts.some(({ failedId, replaces }) => (failedId ?? replaces) === id),
      );
    for (const failed of await findFailed(this.td, this.chatId)) {
      if (failed.some(isKnown)) continue;
      const entry = this.anew(failed);
      if (!entry) continue;
      this.list.add([entry]);
      this.list.changed();
      await this.moveReplacing(entry);
    }
  }

  private async moveReplacing(entry: OutboxEntry): Promise<void> {
    // What is still there would be found and moved once more.
    for (const part of entry.parts) await deleteReplaced(this.td, this.chatId, part);
    this.moveOn(entry);
    this.list.changed();
    const error = new TdError(400, entry.reason ?? "");
    notSent(this.td).add({ chatId: this.next?.chatId ?? this.chatId, error });
  }

  private anew(failed: FailedMessages): OutboxEntry | undefined {
    const { sending_state, forward_info } = failed[0];
    // Of what the user only passed on, nobody knows the source any more: it would go out as their own words.
    if (sending_state?.["@type"] !== "messageSendingStateFailed" || forward_info) return undefined;
    try {
      const { message: reason } = sending_state.error;
      return { ...entryAnew(this.td.clock, failed), state: "refused", reason };
    } catch {
      // Its file is gone.
      return undefined;
    }
  }
}

/** Failed messages whose place it takes may still be there. */
const isReplacing = ({ state, parts }: OutboxEntry) =>
  state !== "asked" && parts.some(({ replaces }) => replaces !== undefined);
