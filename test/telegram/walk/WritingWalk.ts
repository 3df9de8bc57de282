import { sample } from "../../../simulator/media/sample.ts";
import { delay } from "../../../src/base/timing.ts";
import { ReadersEye } from "../../support/ReadersEye.ts";
import { SeededWalk } from "../../support/SeededWalk.ts";
import { TelegramProgram } from "../program/TelegramProgram.ts";
import type { Query } from "../scheme/Tl.ts";
import { Telegram } from "../Telegram.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { type BusyTown, busyTown } from "./BusyTown.ts";
import type { Barrier } from "./barriers.ts";
import { messagesIn, type Place } from "./Place.ts";
import { patienceFor } from "./patienceFor.ts";
import { ReadMessages } from "./ReadMessages.ts";
import { readPassage } from "./readPassage.ts";
import { type ShownWords, WrittenWords, wordsIn } from "./WrittenWords.ts";
import { isOutside, openComments, openPlace, wordsInField } from "./writing.ts";
import { writingDeeds } from "./writingDeeds.ts";

/**
 * How long the program may take until everything is where it belongs. The library tries for a minute to send what
 * Telegram has already, and then the next one.
 */
const patienceMs = 100_000;

/** So long it mostly takes until everything has arrived that can. */
const arrivalMs = 15_000;

/** Somebody writes in a hurry, while Telegram refuses, lines break, hours pass without them and the program ends. */
export class WritingWalk extends SeededWalk {
  readonly telegram = new Telegram();
  readonly program = new TelegramProgram(this.telegram);
  readonly mia = this.program.user;
  readonly written = new WrittenWords();
  readonly read = new ReadMessages(() => this.telegram.accounts);
  readonly towns: BusyTown[] = [];
  /** Whose chats are shown. */
  town!: BusyTown;
  picture!: Buffer;
  /** Where the field is. */
  here: Place | null = null;
  night: { end: () => void } | null = null;
  barrier: Barrier | null = null;
  /** Resolves when the line holds again. */
  flapping = Promise.resolve();
  /** What was there when the user last read everything. */
  private known: ReadonlySet<ServerMessage> = new Set();
  /** The last message before the oldest that still stood as not sent then. */
  private readonly unsentAfter = new Map<Place, number>();
  private eye: ReadersEye | undefined;
  private wordCount = 0;

  constructor(seed: number) {
    super(seed);
    if (this.random() < 0.5) this.mia.pin = "1234";
    if (this.random() < 0.3) this.program.diskMs = 700;
  }

  async start(): Promise<void> {
    this.picture = Buffer.from(await sample("photos/cake-0.jpg").read());
    for (const user of ["Mia", "Mia at work"])
      this.towns.push(busyTown(this.telegram, user, this.picture, () => this.newWords()));
    this.town = this.towns[0]!;
    this.known = new Set(this.places.flatMap(messagesIn));
    this.read.takeUnread(this.read.counted);
    for (const { account } of this.towns) account.onAsked = (query) => this.noteCall(query);
    this.note(`begins with ${this.mia.pin ? "a" : "no"} PIN and a disk that takes ${this.program.diskMs} ms`);
    await this.startProgram();
  }

  /** What the program changes at Telegram. */
  private noteCall({ _, ...fields }: Query): void {
    if (!/\.(send|forward|edit|delete|read)/.test(_)) return;
    const shown = JSON.stringify(fields, (name, value) =>
      typeof value === "bigint" ? String(value) : /hash|media|entities/.test(name) ? undefined : value,
    );
    this.note(`    ${_} ${shown.slice(0, 300)}`);
  }

  async startProgram(): Promise<void> {
    await this.program.start();
    const { page } = this.mia;
    const watch = async () => {
      this.eye = await ReadersEye.open(page, /m\d+\./);
    };
    page.on("domcontentloaded", () => watch().catch(() => {}));
    await watch();
    await this.findAccount();
  }

  async end(how: "politely" | "abruptly"): Promise<void> {
    await this.lookBack();
    this.here = null;
    await this.program.end(how);
  }

  /** To a page that was loaded anew. */
  async comeIn(): Promise<void> {
    this.here = null;
    await this.mia.comeIn();
    await this.findAccount();
  }

  private async findAccount(): Promise<void> {
    await this.mia.page.getByRole("heading", { name: this.town.user, exact: true }).waitFor();
  }

  get places(): readonly Place[] {
    return this.towns.flatMap(({ places }) => places);
  }

  /** Rather where the user is; not where they were put out. */
  somePlace(town?: BusyTown): Place {
    if (!town && this.here) return this.here;
    return this.pick((town ?? this.town).places.filter(({ chat }) => !isOutside(this, chat)));
  }

  /** Each is there only once. */
  newWords(): string {
    this.wordCount += 1;
    return `m${this.wordCount}.`;
  }

  /** Whoever has a PIN may be locked out at any moment, and goes on where they were. */
  async mayBeLockedOut(): Promise<void> {
    if (!this.mia.pin || this.random() > 0.1) return;
    const milliseconds = this.pick([0, 0, 300, 2000]);
    this.note(`  is locked out for ${milliseconds} ms`);
    await this.mia.beLockedOut(milliseconds);
  }

  async step(): Promise<void> {
    const possible = writingDeeds.filter(({ when }) => when?.(this) ?? true);
    const action = this.pick(possible.flatMap((one) => Array<typeof one>(one.often ?? 1).fill(one)));
    this.note(action.name);
    try {
      const what = await action.act(this);
      if (what) this.note(`  ${what}`);
    } catch (error) {
      // The page may have ended under the user's hands.
      this.note(`  fails: ${String(error).slice(0, 300)}`);
      this.here = null;
      await this.mia.page.keyboard.press("Escape").catch(() => {});
    }
    await delay(this.pick([0, 0, 30, 200, 800]));
  }

  /** Remembers what was on the screen. */
  async lookBack(): Promise<void> {
    // A page that is on its way out has no eye.
    if (this.eye) await this.read.take(this.eye, this.here).catch(() => {});
  }

  /** Everything answers again. Gives what isn't where it belongs in the end. */
  async rest(): Promise<readonly string[]> {
    this.note("rests");
    const { places } = this;
    for (const { account } of this.towns) account.rules.length = 0;
    this.night?.end();
    this.night = null;
    this.barrier?.end();
    this.barrier = null;
    await this.flapping;
    // What happened last is on its way.
    await delay(patienceFor(1000));
    const soon = Date.now() + patienceFor(arrivalMs);
    const isOnItsWay = (fault: string) => !fault.includes(", in the field,");
    while (Date.now() < soon && this.written.faults(places).some(isOnItsWay)) await delay(500);
    const wrong = [...(await this.findUnseen())];
    const limit = Date.now() + patienceFor(patienceMs);
    let shown = await this.readNews(wrong);
    let found = this.written.faults(places, shown);
    for (let tries = 0; found.length > 0 && Date.now() < limit; tries++) {
      await delay(4000);
      // What is open may be in the way of the rest. Each new page has the library begin its minute anew.
      if (tries === 0) {
        await this.mia.page.reload();
        await this.comeIn();
      }
      shown = await this.readNews(wrong, true);
      found = this.written.faults(places, shown);
    }
    this.known = new Set(places.flatMap(messagesIn));
    if (this.here?.chat.isBroadcast) this.here = null;
    if (found.length === 0) this.written.settled();
    for (const place of places) {
      if (!found.some((fault) => fault.includes(place.name))) continue;
      const own = messagesIn(place).filter(({ from }) => from === place.chat.me);
      const texts = own.slice(-30).map(({ id, text, media }) => `${id} ${media ? "a file " : ""}${text}`);
      this.note(`${place.name} has ${texts.join(", ")}`);
    }
    return [...wrong, ...found];
  }

  /** What Telegram takes for read though the user never had it before them. */
  private async findUnseen(): Promise<readonly string[]> {
    const { counted } = this.read;
    await this.lookBack();
    for (const place of this.places) {
      // Nothing is unread in a group that one doesn't belong to.
      if (place.post) this.read.finish({ chat: place.chat });
      // Who writes has done with what was there before.
      const last = messagesIn(place).findLast(({ from, forwarded }) => from === place.chat.me && !forwarded);
      if (last) this.read.finish(place, last.id);
    }
    const unseen = this.read.takeUnread(counted).map(({ text }) => text);
    return unseen.length > 0 ? [`Telegram takes for read what nobody saw: ${unseen.join(" ")}`] : [];
  }

  /**
   * Reads what came since the last time, first where the user is, and where something is missing. Tells what was shown
   * wrongly, and gives what the program has of what Telegram lacks.
   */
  private async readNews(wrong: string[], isOnlyMissing = false): Promise<ShownWords> {
    const { here, mia } = this;
    const words = new Set<string>();
    const failed = new Set<string>();
    const failedEchoes = new Map<Place, number>();
    const missing = this.written.faults(this.places);
    const order = [here, ...this.places.filter(({ town }) => town === this.town), ...this.places];
    for (const place of new Set(order)) {
      if (!place) continue;
      const isMissing = missing.some((fault) => fault.includes(place.name));
      if (place.post) {
        if (!isMissing) continue;
        const field = await openComments(this, place);
        for (const word of wordsIn(await field.inputValue())) words.add(word);
        continue;
      }
      const messages = messagesIn(place).filter(({ text }) => wordsIn(text).length > 0);
      const news = messages.findIndex((message) => !this.known.has(message));
      if (!isMissing && (news < 0 || isOnlyMissing)) continue;
      if (place !== this.here) await openPlace(this, place);
      const usual = messages.slice(0, news < 0 ? undefined : news).at(-5)?.id ?? 0;
      const from = Math.min(usual, this.unsentAfter.get(place) ?? usual);
      const before = messages.findLast(({ id }) => id <= from) ?? messages[0];
      const passage = await readPassage(mia, place, wordsIn(before?.text ?? "")[0]);
      if (passage.failed.size + passage.failedOthers > 0) this.unsentAfter.set(place, before?.id ?? 0);
      else this.unsentAfter.delete(place);
      wrong.push(...passage.faults);
      for (const word of passage.failed) failed.add(word);
      const inField = place.chat.isBroadcast ? [] : await wordsInField(this);
      for (const word of [...passage.failed, ...inField]) words.add(word);
      failedEchoes.set(place, passage.failedOthers);
      this.read.finish(place);
    }
    return { words, failed, failedEchoes };
  }
}
