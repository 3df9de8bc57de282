import { chance } from "../../../simulator/core/random.ts";
import { sample } from "../../../simulator/media/sample.ts";
import { delay } from "../../../src/base/timing.ts";
import { TelegramProgram } from "../program/TelegramProgram.ts";
import { Telegram } from "../Telegram.ts";
import { type BusyTown, busyTown } from "./BusyTown.ts";
import type { Barrier } from "./barriers.ts";
import { messagesIn, type Place } from "./Place.ts";
import { patienceFor } from "./patienceFor.ts";
import { echo, type ShownWords, WrittenWords, wordsIn } from "./WrittenWords.ts";
import { openPlace, wordsInField, writingDeeds } from "./writingDeeds.ts";

/** How long the program may take until everything is where it belongs. */
const patienceMs = 45_000;

/** Somebody writes in a hurry, while Telegram refuses, lines break and the program ends. */
export class WritingWalk {
  readonly log: string[] = [];
  readonly telegram = new Telegram();
  readonly program = new TelegramProgram(this.telegram);
  readonly mia = this.program.user;
  readonly written = new WrittenWords();
  town!: BusyTown;
  picture!: Buffer;
  /** Where the field is. */
  here: Place | null = null;
  night: { end: () => void } | null = null;
  barrier: Barrier | null = null;
  private draws = 0;
  private wordCount = 0;

  constructor(private readonly seed: number) {
    if (chance(seed, 0) < 0.5) this.mia.pin = "1234";
  }

  async start(): Promise<void> {
    this.picture = Buffer.from(await sample("photos/cake-0.jpg").read());
    this.town = busyTown(this.telegram, "Mia", this.picture, () => this.newWords());
    await this.program.start();
  }

  /** From 0 up to 1. */
  random(): number {
    this.draws += 1;
    return chance(this.seed, this.draws);
  }

  readonly pick = <T>(from: readonly T[]): T => from[Math.floor(this.random() * from.length)]!;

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

  note(what: string): void {
    this.log.push(`${new Date().toISOString().slice(11, 23)} ${what}`);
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

  /** Everything answers again. Gives what isn't where it belongs in the end. */
  async rest(): Promise<readonly string[]> {
    this.note("rests");
    const { account, places } = this.town;
    account.rules.length = 0;
    this.night?.end();
    this.night = null;
    this.barrier?.end();
    this.barrier = null;
    const limit = Date.now() + patienceFor(patienceMs);
    let found = this.written.faults(places);
    while (found.length > 0 && Date.now() < limit) {
      await delay(4000);
      found = this.written.faults(places);
      // The program may have the rest, as something that failed or isn't finished.
      if (found.length > 0 && found.every((fault) => / is missing in | echoes in /.test(fault)))
        found = this.written.faults(places, await this.readShown(found));
    }
    if (found.length === 0) this.written.settled();
    for (const place of places) {
      if (!found.some((fault) => fault.includes(place.name))) continue;
      const own = messagesIn(place).filter(({ from }) => from === place.chat.me);
      const texts = own.slice(-30).map(({ id, text, media }) => `${id} ${media ? "a file " : ""}${text}`);
      this.note(`${place.name} has ${texts.join(", ")}`);
    }
    return found;
  }

  /** What fields and failed messages say in the places where something is missing. */
  private async readShown(missing: readonly string[]): Promise<ShownWords> {
    const words = new Set<string>();
    const failedEchoes = new Map<Place, number>();
    // Whatever is open would be in the way.
    await this.mia.page.reload();
    await this.mia.comeIn();
    for (const place of this.town.places) {
      if (place.post || !missing.some((fault) => fault.includes(` in ${place.name}`))) continue;
      await openPlace(this, place);
      await this.mia.bubbles.last().waitFor();
      const failed = (await this.mia.texts()).filter((label) => label.includes("not sent"));
      for (const word of [...failed.flatMap(wordsIn), ...(await wordsInField(this))]) words.add(word);
      failedEchoes.set(place, failed.filter((label) => new RegExp(`\\b${echo}\\b`).test(label)).length);
    }
    return { words, failedEchoes };
  }
}
