import type { Chat } from "../../simulator/state/Chat.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import type { Account } from "../../src/models/Account.ts";
import { SeededWalk } from "../support/SeededWalk.ts";
import { ChosenAnswers } from "./ChosenAnswers.ts";
import type { Deed } from "./deeds/Deed.ts";
import { deeds } from "./deeds/deeds.ts";
import { choosePlaces, strangersGroup } from "./deeds/places.ts";
import { faultOnScreen } from "./faultOnScreen.ts";
import { judge } from "./judge.ts";
import { type End, Machine } from "./Machine.ts";
import { VirtualTime } from "./VirtualTime.ts";
import { nameOf, type Place, Words } from "./Words.ts";
import { whereIs } from "./whereIs.ts";

/** Until a message that Telegram has took the place of the one that was on its way. */
const settlingMs = 3000;

/** What was said more than once in the same words. */
interface Said {
  readonly what: string;
  readonly place: Place;
  readonly count: number;
  readonly at: number;
  mayBeGone: number;
  /** The message that was passed on: once it is deleted, nobody can. */
  source?: () => unknown;
}

export interface Choice {
  readonly name: string;
  readonly user?: number;
  readonly isHere: boolean;
  readonly isOn: boolean;
  readonly at: number;
  mayBeGone: boolean;
}

/** An impatient person in virtual time, and what the program, the library and Telegram have of their words in the end. */
export class Walk extends SeededWalk {
  readonly words = new Words();
  readonly machine: Machine;
  readonly time: VirtualTime;
  steps = 0;
  /** Where the user writes. */
  readonly allPlaces: readonly Place[];
  place: Place;
  /** The open chat. */
  model: ChatViewModel | undefined;
  readonly saidAgain: Said[] = [];
  /** Settings that were changed, here or elsewhere. */
  readonly choices: Choice[] = [];
  readonly answers = new ChosenAnswers();
  /** When the open chat was. */
  private openedAt = 0;
  /** When the present run did. */
  begunAt = 0;
  /** When the second user was, last. */
  loggedOutAt = 0;
  private sendings = 0;

  constructor(
    seed: number,
    /** Deeds that it leaves out. */
    private readonly without: ReadonlySet<string> = new Set(),
    /** A word whose way the log tells. */
    private readonly followed?: string,
  ) {
    super(seed);
    this.time = new VirtualTime(Date.UTC(2026, 0, 5, 9) + 1, () => this.random());
    const users = !without.has("secondUser") && this.random() < 0.3 ? 2 : 1;
    this.machine = new Machine(this.time, (fault) => this.faults.push(`Simulator: ${fault}`), users);
    this.allPlaces = choosePlaces((from) => this.pick(from), users);
    this.place = this.allPlaces[0]!;
  }

  async go(steps: number): Promise<void> {
    const { debug, error } = console;
    const report = (...what: unknown[]) =>
      this.note(`  reported: ${what.map(String).join(" ").slice(0, 300)}`);
    Object.assign(console, { debug: report, error: report });
    try {
      this.chooseTelegram();
      this.chooseDisk();
      await this.machine.start();
      while (this.steps < steps && this.faults.length === 0) await this.step();
      if (this.faults.length === 0) await judge(this);
    } catch (problem) {
      this.fault(`Thrown: ${(problem as Error).stack}`);
    } finally {
      this.machine.run.end();
      this.time.end();
      Object.assign(console, { debug, error });
    }
  }

  /** Each walk has a Telegram of its own: quick or slow, willing or not. */
  private chooseTelegram(): void {
    const { answers } = this.machine;
    const takes = [0, this.pick([0, 50, 800, 3000])] as const;
    const refused = this.without.has("refusals") ? 0 : this.pick([0, 0, 0.2]);
    answers["*"] = { takes };
    // After a minute of errors the library gives up, also on what Telegram has.
    const refusal = this.pick([
      { error: "REFUSED" },
      { error: "429 Too Many Requests: retry after 32", done: 0.5 },
    ]);
    for (const name of ["sendMessage", "editMessageText"]) answers[name] = { takes, refused, ...refusal };
    if (!this.without.has("refusals") && this.random() < 0.2)
      answers.deleteMessages = { takes, refused: 0.5, error: "MESSAGE_DELETE_FORBIDDEN" };
    this.note(`Telegram takes up to ${takes[1]} ms and refuses ${refused} with ${refusal.error}`);
  }

  private chooseDisk(): void {
    if (!this.without.has("slowDisk")) this.machine.writeMs = this.pick([0, 0, 100, 700]);
    this.note(`The disk takes ${this.machine.writeMs} ms`);
  }

  /** Nobody can tell any more how much was said there. */
  forgetNumbers({ title, user }: Place): void {
    for (const said of this.saidAgain)
      if (said.place.title === title && said.place.user === user) said.mayBeGone = said.count;
  }

  private async step(): Promise<void> {
    this.steps += 1;
    await this.findField();
    await this.choose().act(this);
    await this.time.pass(this.pick([0, 0, 1, 10, 100, 900, 5000]));
    if (this.followed) this.note(`  ${this.followed} is in ${whereIs(this, this.followed)}`);
    if (this.machine.run.isDead) await this.end("machine");
    else await this.lookAtScreen();
    if (this.model?.successorId) this.goOnIn(this.model.successorId);
  }

  /** Nobody writes where they may not, which shows a moment after the chat was opened. */
  private async findField(): Promise<void> {
    do {
      if (!this.model || this.model.hurdle()) this.open(this.pick(this.places));
      if (this.place.title === strangersGroup && this.time.now === this.openedAt) await this.time.pass(1000);
    } while (this.model!.hurdle());
  }

  /** The open group became another one, or the topic is gone. */
  private goOnIn(chatId: number): void {
    this.model!.moveWriting(chatId);
    if (this.isGone(this.place)) this.close();
    else this.open(this.place);
  }

  /** Those that are there now. */
  get places(): readonly Place[] {
    return this.allPlaces.filter((place) => this.machine.run.users.has(place.user) && !this.isGone(place));
  }

  /** Somebody deleted the topic. */
  isGone(place: Place): boolean {
    const { topics } = this.chatAt(place);
    return place.topic !== undefined && topics.size > 0 && !topics.has(place.topic);
  }

  private choose(): Deed {
    const possible = deeds.filter(({ name }) => !this.without.has(name));
    return this.pick(possible.flatMap((deed) => Array<Deed>(deed.often).fill(deed)));
  }

  /** A message may be on its way from one bubble to another. */
  private async lookAtScreen(): Promise<void> {
    if (!faultOnScreen(this)) return;
    await this.time.pass(settlingMs);
    const fault = this.machine.run.isDead ? undefined : faultOnScreen(this);
    if (fault) this.fault(fault);
  }

  /** What is sent for later, or came back and is sent again, stands behind what was written after it. */
  markSent(text: string, isLate = false): void {
    this.sendings += 1;
    this.words.touch(this.place, this.time.now, false);
    this.answers.forget(this.place);
    const { identities, paidMessageStarCount } = this.model!;
    this.model!.agreeToPrice(paidMessageStarCount);
    for (const word of this.words.in(text)) {
      if (word.place === this.place) {
        if (identities.canChoose) word.speaker = identities.selected?.id;
        word.price = paidMessageStarCount;
      }
      word.isLate ||= isLate || word.sent !== undefined;
      word.sent = this.sendings;
      word.takenBackAt = undefined;
    }
  }

  /** Something that can't be told from others like it: only its number counts. */
  say(what: string, place: Place, count: number): Said {
    const said = { what, place, count, at: this.time.now, mayBeGone: 0 };
    this.saidAgain.push(said);
    return said;
  }

  // The open chat

  chatAt({ title, user }: Place): Chat {
    return this.machine.chat(title, user);
  }

  accountAt({ user }: Place): Account {
    return this.machine.run.users.accountOf(user);
  }

  open(place: Place): void {
    this.close();
    this.place = place;
    this.openedAt = this.time.now;
    this.note(`opens ${nameOf(place)}`);
    const { run } = this.machine;
    run.users.show(place.user);
    const options = { topicId: place.topic, openAtLatest: true };
    this.model = run.open(this.chatAt(place).id, options, this.accountAt(place));
  }

  close(): void {
    this.model?.onDisappear();
    this.model?.dispose();
    this.model = undefined;
  }

  // The runs of the program

  async end(wanted: End): Promise<void> {
    const { machine, time } = this;
    this.note(`ends: ${wanted}`);
    const how = await machine.end(wanted, this.pick([0, 30]));
    this.model = undefined;
    if ((how === "library" || how === "machine") && this.random() < 0.3) machine.forgetNewest();
    this.excuseUntold(how === "machine" ? 2 * machine.writeMs : 0);
    if (how === "machine") this.excuseUnsaved();
    await machine.start(this.pick([0, 0, 5, 50, 300]));
    this.begunAt = this.time.now;
    this.note("begins anew");
    await time.settle();
  }

  /** What was taken back in the run's last moment may be at Telegram, and the library not know of it. */
  private excuseUntold(writingMs: number): void {
    const last = this.machine.run.diedAt! - 20 - writingMs;
    for (const word of this.words)
      if (word.takenBackAt && word.takenBackAt > last) word.takenBackAt = undefined;
  }

  /** What was written in the very moment in which everything stopped may not be on the disk yet. */
  private excuseUnsaved(): void {
    const { disk, run, writeMs } = this.machine;
    const isNew = (at: number, ms: number) => run.diedAt! - at < ms + 2 * writeMs;
    const stored = [...disk.values()].join();
    for (const word of this.words)
      if (isNew(word.at, 1000) && !stored.includes(word.text)) word.mayBeGone = true;
    this.answers.forgetSince(run.diedAt! - 20 - 2 * writeMs);
    for (const choice of this.choices) if (isNew(choice.at, 20)) choice.mayBeGone = choice.isHere;
    for (const said of this.saidAgain) if (isNew(said.at, 20)) said.mayBeGone = said.count;
  }
}
