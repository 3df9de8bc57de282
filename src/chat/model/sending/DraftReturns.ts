import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { Drafts } from "./Drafts.ts";

/** Texts on their way back to the drafts of a chat, whose fields are closed: one after the other. */
export class DraftReturns {
  static readonly of = perAccount((_: TdAccount, __: number) => new DraftReturns());

  /** The input fields that are open: the chat's own, without a topic, and those of its topics. */
  readonly fields = new Map<number | undefined, Pick<Drafts, "keepAside">>();
  /** Until all of them are back. */
  underWay: Promise<void> | undefined;

  run(task: () => Promise<void>): Promise<void> {
    const done = this.underWay ? this.underWay.then(task) : task();
    const end = () => {
      if (this.underWay === settled) this.underWay = undefined;
    };
    const settled: Promise<void> = done.then(end, end);
    this.underWay = settled;
    return done;
  }
}
