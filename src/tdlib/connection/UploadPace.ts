import type { file } from "../../../protocol/generated/td.ts";
import { passedTime } from "../../base/passedTime.ts";
import { delay, withTimeout } from "../../base/timing.ts";
import type { TdAccount } from "../TdAccount.ts";

/** One more than TDLib has connections for uploads: the answers on all of them may come together. */
const countedAnswers = 9;
/** So long TDLib waits for an answer on each of them while the user is online. */
const patienceMs = 7_000;
/** No answer for so long is slow, whatever came before; `countedAnswers` within it are quick again. */
const silenceMs = 5_000;
const lookMs = 500;
/** What goes up may be in the way of a question. */
const deadMs = 30_000;
const pauseMs = 5_000;

/**
 * Whether an account's files go up so slowly that TDLib would take their connections for dead. Telegram answers to whole
 * parts of a file, and TDLib tells of each answer.
 */
export class UploadPace {
  isSlow = false;
  /** By file: how much of it Telegram has. */
  private readonly uploads = new Map<number, number>();
  /** When the last answers came, the oldest first. */
  private answers: number[] = [];
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isWatching = false;

  constructor(
    private readonly account: Pick<TdAccount, "resources" | "updates" | "whenAnswered">,
    private readonly onChange: () => void,
  ) {
    account.updates.listen((update) => {
      if (update["@type"] === "updateFile") this.follow(update.file);
    });
    account.resources.addCallback(() => {
      this.uploads.clear();
      this.look();
    });
  }

  private follow({ id, size, remote }: file): void {
    const isFirst = this.uploads.size === 0;
    const known = this.uploads.get(id) ?? 0;
    // What has arrived whole only waits for its message.
    if (remote.is_uploading_active && remote.uploaded_size < size) this.uploads.set(id, remote.uploaded_size);
    else if (!this.uploads.delete(id)) return;
    if (isFirst) this.begin();
    else if (remote.uploaded_size > known) this.answers = [...this.answers.slice(1), passedTime()];
    this.look();
  }

  private begin(): void {
    this.answers = Array<number>(countedAnswers).fill(passedTime());
  }

  private look(): void {
    clearTimeout(this.timer);
    const isMoving = this.uploads.size > 0;
    if (isMoving) this.timer = setTimeout(() => this.look(), lookMs);
    const hasPassed = (ms: number, answer: number | undefined) => passedTime() - answer! >= ms;
    const isSlow =
      isMoving &&
      (hasPassed(silenceMs, this.answers.at(-1)) ||
        hasPassed(this.isSlow ? silenceMs : patienceMs, this.answers[0]));
    if (isSlow === this.isSlow) return;
    this.isSlow = isSlow;
    this.onChange();
    void this.watchLine();
  }

  /** TDLib looks after the line only while the user is online. So they are for a moment, should nobody answer any more. */
  private async watchLine(): Promise<void> {
    if (this.isWatching) return;
    this.isWatching = true;
    while (this.isSlow) {
      await withTimeout(this.account.whenAnswered(), deadMs).catch(() => this.begin());
      await delay(pauseMs);
    }
    this.isWatching = false;
  }
}
