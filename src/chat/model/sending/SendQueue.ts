import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { Drafts } from "./Drafts.ts";

type Task = () => void | Promise<void>;

interface Waiting {
  readonly task: Task;
  readonly resolve: () => void;
  readonly reject: (error: unknown) => void;
}

/**
 * What the user does in a chat reaches TDLib in the order in which it was done, also when one thing needs
 * a file prepared or a question answered first. Without such a wait it goes out at once.
 */
export class SendQueue {
  /** The input fields that are open: the chat's own, without a topic, and those of its topics. */
  readonly fields = new Map<number | undefined, Pick<Drafts, "keepAside">>();
  private readonly tasks: Waiting[] = [];
  private waits = false;

  /** Whether something done in the chat isn't on its way yet. */
  get isWaiting(): boolean {
    return this.waits;
  }

  static readonly of = perAccount((_: TdAccount, __: number) => new SendQueue());
  /** What comes back to the chat's drafts waits for nothing that is being sent. */
  static readonly ofDrafts = perAccount((_: TdAccount, __: number) => new SendQueue());

  /** Resolves when the task has handed over what it sends. A task that fails doesn't hold up the next. */
  run(task: Task): Promise<void> {
    return new Promise((resolve, reject) => {
      this.tasks.push({ task, resolve, reject });
      if (!this.waits) this.work();
    });
  }

  /** For a request whose answer matters: the next task waits only until it is on its way. */
  async ask<T>(request: () => Promise<T>, prepare?: () => Promise<void>): Promise<T> {
    let answer: Promise<T> | undefined;
    const send = () => {
      answer = request();
      // Whoever called hears of a refusal below.
      answer.catch(() => {});
    };
    await this.run(prepare ? () => prepare().then(send) : send);
    return answer!;
  }

  /** Stops only for a task that has to wait for something. */
  private work(): void {
    for (let next = this.tasks.shift(); next; next = this.tasks.shift()) {
      const { task, resolve, reject } = next;
      try {
        const waiting = task();
        if (!waiting) {
          resolve();
          continue;
        }
        this.waits = true;
        waiting.then(resolve, reject).finally(() => {
          this.waits = false;
          this.work();
        });
        return;
      } catch (error) {
        reject(error);
      }
    }
  }
}
