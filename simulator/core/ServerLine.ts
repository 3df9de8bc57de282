import type { $FunctionName } from "../../protocol/generated/td.ts";
import type { AnswerRule, AnswerRules } from "../AnswerRules.ts";
import { chance, pick, seedOf } from "./random.ts";
import { Refusal } from "./requests.ts";
import type { Scheduler } from "./Scheduler.ts";

const usualErrors = [
  "429 Too Many Requests: retry after 5",
  "400 PEER_FLOOD",
  "500 Internal Server Error",
] as const;

const isQuestion = (name: string) => /^(get|search)/.test(name);

export interface ServerPlan {
  readonly milliseconds: number;
  readonly refusal: Refusal | null;
}

/** An account's line to Telegram's servers: how long they take, and what they refuse. */
export class ServerLine {
  private readonly counts = new Map<string, number>();
  /** The last change under way in each chat. */
  private readonly changes = new Map<unknown, Promise<unknown>>();
  private online: Promise<void> = Promise.resolve();
  private goOnline: (() => void) | null = null;

  constructor(
    private readonly scheduler: Scheduler,
    /** Looked up for each request: a test may change them while the account is in use. */
    private readonly rules: AnswerRules,
    private readonly latency: number,
  ) {}

  get isOnline(): boolean {
    return this.goOnline === null;
  }

  get whenOnline(): Promise<void> {
    return this.online;
  }

  cut(): void {
    this.online = new Promise((resolve) => {
      this.goOnline = resolve;
    });
  }

  connect(): void {
    this.goOnline?.();
    this.goOnline = null;
  }

  /**
   * Runs what Telegram does once its answer has come. Questions overtake each other; what changes a chat happens there
   * in the order in which it was asked for.
   */
  async ask<T>(name: string, chatId: unknown, run: () => T | Promise<T>): Promise<T> {
    const arrived = this.answer(name);
    const act = async (before?: Promise<unknown>) => {
      await before;
      const refusal = await arrived;
      if (refusal && !refusal.isDone) throw refusal;
      const result = await run();
      if (refusal) throw refusal;
      return result;
    };
    if (!chatId || isQuestion(name)) return act();
    const change = act(this.changes.get(chatId));
    this.changes.set(
      chatId,
      change.catch(() => {}),
    );
    return change;
  }

  /** Resolves when an answer to such a request could have come, with the refusal if it is one. `plan` is told at once. */
  async answer(name: string, onPlan = (_: ServerPlan) => {}): Promise<Refusal | null> {
    const plan = this.plan(name);
    onPlan(plan);
    const { milliseconds, refusal } = plan;
    if (milliseconds > 0) await this.scheduler.wait(milliseconds);
    await this.online;
    return refusal;
  }

  /** What becomes of the next such request; it takes `usual` when no rule says otherwise. */
  plan(name: string, usual = this.latency): ServerPlan {
    const turn = this.next(name);
    const rule = this.rule(name);
    const { takes = usual, refused = 0 } = rule;
    const [from, to] = typeof takes === "number" ? [takes, takes] : takes;
    const atOnce = name === "sendMessage" ? messagesRefusedAtOnce(rule) : 0;
    // A share of those that weren't turned down at once.
    const isRefused = refused > atOnce && draw(name, turn, 1, this.seed) < (refused - atOnce) / (1 - atOnce);
    return {
      milliseconds: from + (to - from) * draw(name, turn, 0, this.seed),
      refusal: isRefused ? this.refusal(rule, turn) : null,
    };
  }

  /** Why TDLib turns down a request that it works off without the servers. */
  refusalAtOnce(name: string): Refusal | null {
    const isMessage = name === "sendMessage";
    const rule = isMessage ? this.rule(name) : (this.rules[name as $FunctionName] ?? {});
    const share = isMessage ? messagesRefusedAtOnce(rule) : (rule.refused ?? 0);
    if (share === 0) return null;
    const turn = this.next(`${name} at once`);
    return draw(name, turn, 2, this.seed) < share ? this.refusal(rule, turn) : null;
  }

  private get seed(): number {
    return this.rules.seed ?? 1;
  }

  private rule(name: string): AnswerRule {
    return this.rules[name as $FunctionName] ?? this.rules["*"] ?? {};
  }

  private next(name: string): number {
    const turn = (this.counts.get(name) ?? 0) + 1;
    this.counts.set(name, turn);
    return turn;
  }

  private refusal({ error, done = 0 }: AnswerRule, turn: number): Refusal {
    const text = error ?? pick(usualErrors, this.seed, turn);
    const [, code = 400, message = text] = /^(\d{3}) (.*)$/s.exec(text) ?? [];
    return new Refusal(Number(code), message, draw("done", turn, 3, this.seed) < done);
  }
}

/** The same for each kind of request, whatever was asked in between. */
const draw = (name: string, turn: number, salt: number, seed: number) =>
  chance(seedOf(name) + seed, turn, salt);

const messagesRefusedAtOnce = ({ refused = 0, isRefusedAtOnce }: AnswerRule) =>
  isRefusedAtOnce === undefined ? refused / 2 : isRefusedAtOnce ? refused : 0;
