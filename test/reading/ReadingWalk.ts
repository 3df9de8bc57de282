import type { Page } from "playwright-core";
import type { Handles } from "../chat/screenPage.tsx";
import { SeededWalk } from "../support/SeededWalk.ts";
import { type Deed, deeds } from "./deeds.ts";
import { judge, judgeFinished } from "./judge.ts";
import type { Others } from "./Others.ts";
import { type Conversation, Reader, type State } from "./Reader.ts";

declare const handles: Handles;
declare const others: Others;

/** A private chat, a small group, a large one, a channel and a topic. */
const conversations: readonly Conversation[] = [
  { title: "Ben Okafor" },
  { title: "Lindqvists" },
  { title: "Canal Street 14" },
  { title: "City Trams" },
  { title: "Community Garden", topic: 2 },
];

/** The numbers of the reader's own words follow this one. */
export const firstOwn = 9000;

/** Where the reader is: before the conversation, or elsewhere. */
export type Place = "reading" | "away" | "covered" | "closed";

/** Somebody reads a conversation while others write, and what they see and what counts as read is right all the time. */
export class ReadingWalk extends SeededWalk {
  reader!: Reader;
  place: Place = "closed";
  readonly chat: Conversation;
  readonly opensAtNewest: boolean;
  /** The program is locked while the reader is away. */
  readonly hasLock: boolean;
  /** Telegram gives no history. */
  isRefused = false;
  /** The newest message when the reader last had done with all of them by a deed of their own. */
  finished = 0;
  /** What moved until then was judged, or was to move. */
  judgedUntil = 0;
  /** The newest message when the reader last had the end in view, as long as they haven't gone elsewhere. */
  sawNewest = 0;
  /** Something before the reader may take less room than before. */
  shrinks = false;
  /** What was in view when the reader left the window. */
  left: readonly string[] = [];
  /** That one has another size since. */
  wasResized = false;
  steps = 0;
  private ownWords = firstOwn;
  private readonly start = performance.now();

  constructor(
    seed: number,
    /** Deeds that it leaves out, and steps by their number. */
    private readonly without: ReadonlySet<string> = new Set(),
  ) {
    super(seed);
    this.chat = this.pick(conversations);
    this.opensAtNewest = this.random() < 0.2;
    this.hasLock = this.random() < 0.3;
  }

  nextOwn(): number {
    this.ownWords += 1;
    return this.ownWords;
  }

  get page(): Page {
    return this.reader.page;
  }

  protected override clock(): string {
    return `${((performance.now() - this.start) / 1000).toFixed(1)} ${this.steps}:`;
  }

  async go(steps: number): Promise<void> {
    this.reader = await Reader.sitDown(this.chat, this.seed, this.opensAtNewest);
    this.page.on("pageerror", (error) => this.fault(`Thrown: ${error.stack}`));
    try {
      const unread = this.pick([0, 0, 3, 12, 60, 250, 1100]);
      this.note(
        `${this.chat.title}, ${unread} unread${this.opensAtNewest ? ", opens at the newest" : ""}${this.hasLock ? ", with a PIN" : ""}`,
      );
      await this.page.evaluate((count) => others.begin(30, count), unread);
      if (this.hasLock) await this.page.evaluate(() => handles.protect());
      this.finished = (await this.reader.look()).lastRead;
      while (this.steps < steps && this.faults.length === 0) await this.step();
    } catch (problem) {
      this.fault(`Thrown: ${(problem as Error).stack}`);
    } finally {
      await this.page.context().close();
    }
  }

  /** What it does depends on its number, and not on what the steps before it drew: so they can be left out. */
  private async step(): Promise<void> {
    this.steps += 1;
    this.draws = this.steps * 1000;
    if (this.without.has(String(this.steps))) return;
    const possible = deeds.filter(({ name, at }) => at.includes(this.place) && !this.without.has(name));
    const deed = this.pick(possible.flatMap((one) => Array<Deed>(one.often).fill(one)));
    await deed.act(this);
    if (this.faults.length === 0) await judge(this);
  }

  /** Waits until everything stands; what moved until then was asked for. */
  async arrive(): Promise<State> {
    if (!(await this.reader.settle(this.place === "reading"))) this.fault("Never comes to rest");
    const state = await this.reader.look();
    this.judgedUntil = await this.page.evaluate(() => performance.now());
    return state;
  }

  /** The reader goes to the newest message by a deed of their own, if they can: they have done with the others. */
  async finish(how: string, act: () => Promise<unknown>): Promise<void> {
    const { newest: wanted } = await this.reader.look();
    if ((await act()) === false) return;
    this.note(how);
    const reached = await this.reader.reach(wanted);
    const state = await this.arrive();
    if (reached !== undefined) {
      this.finished = reached;
      await judgeFinished(this, state, wanted);
    } else if (!this.isRefused) {
      const { inView } = state.eye;
      this.fault(`${how} doesn't lead to ${wanted?.word}, but to ${inView.join(" ") || "nothing"}`);
    }
  }

  async open(messageId?: number): Promise<void> {
    await this.page.evaluate(([{ title, topic }, id]) => handles.open(title, id, topic), [
      this.chat,
      messageId,
    ] as const);
    this.place = "reading";
  }
}
