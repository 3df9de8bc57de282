import { Reader } from "../../base/Reader.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { readStored } from "../../platform/readStored.ts";
import { remember } from "../../platform/remember.ts";

interface Step {
  /** Everything is read up to this message. */
  readonly to: number;
  /** How many unread messages that were. */
  readonly count: number;
}

const readSteps = Reader.list(Reader.fields<Step>({ to: Reader.number, count: Reader.number }));

/** What the user read of a topic before Telegram's count follows, or in secret. */
export class EarlyReads {
  private steps: readonly Step[];
  /** The last message of it; 0 before the first one. */
  readTo: number;
  private isSecret: boolean;

  constructor(
    private readonly preferences: Preferences,
    private readonly key: string,
  ) {
    this.steps = readStored(preferences, key, readSteps) ?? [];
    this.readTo = Math.max(0, ...this.steps.map(({ to }) => to));
    this.isSecret = this.steps.length > 0;
  }

  /** How far the user read without telling Telegram; 0 when it knows all. */
  get secretTo(): number {
    return this.isSecret ? this.readTo : 0;
  }

  add(to: number, count: number): void {
    this.readTo = Math.max(this.readTo, to);
    this.steps = [...this.steps, { to, count }];
  }

  /** Telegram isn't told. So the next run has to know it from here. */
  keepSecret(): void {
    this.isSecret = this.steps.length > 0;
    if (this.isSecret) remember(this.preferences, this.key, JSON.stringify(this.steps));
  }

  /** The topic is gone. */
  forget(): void {
    this.after(Number.POSITIVE_INFINITY);
  }

  /** How much of it lies behind the message to which Telegram knows the topic read. */
  after(toldTo: number): number {
    this.steps = this.steps.filter(({ to }) => to > toldTo);
    if (this.isSecret && this.steps.length === 0) {
      this.isSecret = false;
      remember(this.preferences, this.key, undefined);
    }
    return this.steps.reduce((sum, { count }) => sum + count, 0);
  }
}
