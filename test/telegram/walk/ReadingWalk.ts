import { chance } from "../../../simulator/core/random.ts";
import { sample } from "../../../simulator/media/sample.ts";
import { delay } from "../../../src/base/timing.ts";
import type { Somebody } from "../program/Somebody.ts";
import { TelegramProgram } from "../program/TelegramProgram.ts";
import { Telegram } from "../Telegram.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { now } from "../world/time.ts";
import { type BusyTown, busyTown } from "./BusyTown.ts";
import type { Folder } from "./compareLists.ts";
import { changeAccount, deeds } from "./deeds.ts";
import { differences } from "./differences.ts";
import { happenings } from "./happenings.ts";
import { messagesIn, type Place } from "./Place.ts";
import { patienceFor } from "./patienceFor.ts";
import { readShownPage } from "./shownPage.ts";
import { sorting } from "./sorting.ts";

/** How long the program may take until it shows what Telegram knows. */
const patienceMs = 15_000;

/** What a user's devices share. */
class Day {
  readonly log: string[] = [];
  readonly telegram = new Telegram();
  readonly towns: BusyTown[] = [];
  night: { end: () => void } | null = null;
  /** In seconds; the programs hear at once of what is written later. */
  connectedAt = 0;
  private wordCount = 0;

  /** Each text is there only once. */
  newWords(): string {
    this.wordCount += 1;
    return `m${this.wordCount}.`;
  }
}

/** Somebody with two accounts reads for a day, while others write, lines break and the program ends. */
export class ReadingWalk {
  readonly log: string[];
  readonly telegram: Telegram;
  readonly towns: BusyTown[];
  /** Whose chats are shown. */
  town!: BusyTown;
  readonly program: TelegramProgram;
  readonly mia: Somebody;
  open: Place | "topics" | "moments" | "archive" | null = null;
  /** Which of the user's folders the chat list shows, if it isn't all chats. */
  folderId: number | undefined;
  private draws = 0;

  constructor(
    private readonly seed: number,
    private readonly day = new Day(),
    private readonly device = "",
  ) {
    this.log = day.log;
    this.telegram = day.telegram;
    this.towns = day.towns;
    this.program = new TelegramProgram(day.telegram);
    this.mia = this.program.user;
  }

  /** The same user on one more device. */
  onAnotherDevice(): ReadingWalk {
    return new ReadingWalk(this.seed + 1, this.day, "On the other device: ");
  }

  async start(): Promise<void> {
    const picture = Buffer.from(await sample("photos/cake-0.jpg").read());
    if (this.towns.length === 0)
      for (const user of ["Mia", "Mia at work"])
        this.towns.push(busyTown(this.telegram, user, picture, () => this.newWords()));
    this.town = this.towns[0]!;
    await this.startProgram();
    // The library only learns how much is unread in a chat when it first hears of it in a list.
    for (const _ of this.towns) {
      await changeAccount(this);
      await this.compare();
    }
  }

  async startProgram(): Promise<void> {
    await this.program.start();
    await this.mia.page.getByRole("heading", { name: this.town.user, exact: true }).waitFor();
    this.open = null;
    this.folderId = undefined;
    this.connectedAt = now();
  }

  get night(): Day["night"] {
    return this.day.night;
  }

  set night(night) {
    this.day.night = night;
  }

  get connectedAt(): number {
    return this.day.connectedAt;
  }

  set connectedAt(time) {
    this.day.connectedAt = time;
  }

  get folders(): readonly Folder[] {
    return this.town.account.folders as readonly Folder[];
  }

  get folder(): Folder | undefined {
    return this.folders.find(({ id }) => id === this.folderId);
  }

  /** The chat or topic that Mia looks at. */
  get here(): Place | undefined {
    return typeof this.open === "string" || !this.open || this.open.post ? undefined : this.open;
  }

  /** Rather where she is. */
  somePlace(): Place {
    if (this.here && this.random() < 0.5) return this.here;
    return this.pick((this.random() < 0.8 ? this.town : this.pick(this.towns)).places);
  }

  /** From 0 up to 1. */
  random(): number {
    this.draws += 1;
    return chance(this.seed, this.draws);
  }

  upTo(most: number): number {
    return 1 + Math.floor(this.random() * most);
  }

  readonly pick = <T>(from: readonly T[]): T => from[Math.floor(this.random() * from.length)]!;

  newWords(): string {
    return this.day.newWords();
  }

  /** Near the end, more often than not. */
  someMessage(place: Place): ServerMessage | undefined {
    const messages = messagesIn(place).filter(({ action }) => !action);
    const { length } = messages;
    const back = this.random() < 0.7 ? this.upTo(20) : this.upTo(length);
    return messages[Math.max(0, length - back)];
  }

  note(what: string): void {
    this.log.push(`${new Date().toISOString().slice(11, 23)} ${this.device}${what}`);
  }

  /** Does one thing, and tells what the program shows wrongly then. */
  async step(): Promise<readonly string[]> {
    const possible = [...happenings, ...deeds, ...sorting].filter(({ when }) => when?.(this) ?? true);
    const action = this.pick(possible.flatMap((one) => Array<typeof one>(one.often ?? 1).fill(one)));
    let what: string | undefined;
    try {
      what = await action.act(this);
    } catch (error) {
      return [`"${action.name}" fails: ${error}`];
    }
    this.note(`${action.name}${what ? `: ${what}` : ""}`);
    return this.compare();
  }

  /** Where the program shows something else than Telegram knows. */
  async compare(): Promise<readonly string[]> {
    if (this.night) return [];
    return this.settle(async () => differences(this, await this.mia.page.evaluate(readShownPage)));
  }

  /** Waits until nothing wrong is found any more, or gives what is still wrong at last. */
  async settle(find: () => Promise<readonly string[]>): Promise<readonly string[]> {
    const limit = Date.now() + patienceFor(patienceMs);
    for (;;) {
      const found = await find();
      if (found.length === 0 || Date.now() > limit) return found;
      await delay(50);
    }
  }
}
