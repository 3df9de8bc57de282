import { sample } from "../../../simulator/media/sample.ts";
import { delay } from "../../../src/base/timing.ts";
import { type Movement, ReadersEye } from "../../support/ReadersEye.ts";
import { SeededWalk } from "../../support/SeededWalk.ts";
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
import { ReadMessages } from "./ReadMessages.ts";
import { readShownPage } from "./shownPage.ts";
import { sorting } from "./sorting.ts";

/** How long the program may take until it shows what Telegram knows. */
const patienceMs = 15_000;

/** So long the page may go on with what somebody did there, in milliseconds. */
const longestGlide = 500;

/** What a user's devices share. */
class Day {
  readonly log: string[] = [];
  readonly telegram = new Telegram();
  readonly towns: BusyTown[] = [];
  readonly read = new ReadMessages(() => this.telegram.accounts);
  readonly walks: ReadingWalk[] = [];
  night: { end: () => void } | null = null;
  /** In seconds; the programs hear at once of what is written later. */
  connectedAt = 0;
  private wordCount = 0;

  /** Each text is there only once. */
  newWords(): string {
    this.wordCount += 1;
    return `m${this.wordCount}.`;
  }

  /** What counts as read though it was on none of the user's screens. */
  async findUnseen(): Promise<readonly string[]> {
    const { counted } = this.read;
    for (const walk of this.walks) await walk.lookBack();
    const unseen = this.read.takeUnread(counted).map(({ text }) => text);
    return unseen.length > 0 ? [`Telegram takes for read what nobody saw: ${unseen.join(" ")}`] : [];
  }
}

/** Somebody with two accounts reads for a day, while others write, lines break and the program ends. */
export class ReadingWalk extends SeededWalk {
  readonly telegram: Telegram;
  readonly towns: BusyTown[];
  /** Whose chats are shown. */
  town!: BusyTown;
  readonly program: TelegramProgram;
  readonly mia: Somebody;
  open: Place | "topics" | "moments" | "archive" | null = null;
  /** Which of the user's folders the chat list shows, if it isn't all chats. */
  folderId: number | undefined;
  private eye!: ReadersEye;
  private knownMovements = 0;
  /** What Mia did has no effect any more, by the clock of her page. */
  private restsFrom = 0;

  constructor(
    seed: number,
    private readonly day = new Day(),
    private readonly device = "",
  ) {
    super(seed, day.log);
    this.telegram = day.telegram;
    this.towns = day.towns;
    this.program = new TelegramProgram(day.telegram);
    this.mia = this.program.user;
    day.walks.push(this);
  }

  /** The same user on one more device. */
  onAnotherDevice(): ReadingWalk {
    return new ReadingWalk(this.seed + 1, this.day, "On the other device:");
  }

  async start(): Promise<void> {
    const picture = Buffer.from(await sample("photos/cake-0.jpg").read());
    if (this.towns.length === 0)
      for (const user of ["Mia", "Mia at work"])
        this.towns.push(busyTown(this.telegram, user, picture, () => this.newWords()));
    this.read.takeUnread(this.read.counted);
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
    this.eye = await ReadersEye.open(this.mia.page, /m\d+\./);
    this.knownMovements = 0;
    this.restsFrom = 0;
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

  get read(): ReadMessages {
    return this.day.read;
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

  upTo(most: number): number {
    return 1 + Math.floor(this.random() * most);
  }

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

  protected override clock(): string {
    return `${super.clock()} ${this.device}`;
  }

  /** Does one thing, and tells what the program shows wrongly then. */
  async step(): Promise<readonly string[]> {
    const possible = [...happenings, ...deeds, ...sorting].filter(({ when }) => when?.(this) ?? true);
    const action = this.pick(possible.flatMap((one) => Array<typeof one>(one.often ?? 1).fill(one)));
    this.read.learnWords();
    const { below } = await this.mia.page.evaluate(readShownPage);
    // What came before may still be on its way into the view.
    const stands = below > 100 && (await this.eye.movements()).length === this.knownMovements;
    let what: string | undefined;
    try {
      what = await action.act(this);
    } catch (error) {
      return [`"${action.name}" fails: ${error}`];
    }
    this.note(`${action.name}${what ? `: ${what}` : ""}`);
    const found = [...(await this.compare()), ...(await this.day.findUnseen())];
    const moved = await this.takeMovements();
    if (!happenings.includes(action))
      this.restsFrom = (await this.mia.page.evaluate(() => performance.now())) + longestGlide;
    else if (stands)
      for (const { words, by, at } of moved) found.push(`${words} moved by ${by} under the eye at ${at}`);
    return found;
  }

  /** Remembers what was on this screen. */
  async lookBack(): Promise<void> {
    await this.read.take(this.eye, this.here);
  }

  /** The messages before Mia. */
  inView(): Promise<readonly string[]> {
    return this.eye.inView();
  }

  /** What went from its place under Mia's eye since the last time. */
  private async takeMovements(): Promise<readonly Movement[]> {
    const all = await this.eye.movements();
    const moved = all.slice(this.knownMovements).filter(({ isWhole, at }) => isWhole && at > this.restsFrom);
    this.knownMovements = all.length;
    return moved;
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
