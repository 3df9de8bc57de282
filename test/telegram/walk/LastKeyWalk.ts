/*
 * Types numbered words into fields of the program, ends it in some way and checks what survived.
 * start prepares the chats and must come before the first evening. In an evening, write records
 * each key with its time, the program ends and mostly starts again, and finish compares each field
 * with those keys, sends what it finds and counts the words in Telegram's chats. Sending leaves
 * the fields ready for the next evening.
 */
import type { Locator } from "playwright-core";
import { sample } from "../../../simulator/media/sample.ts";
import { delay } from "../../../src/base/timing.ts";
import { OwnBrowser } from "../../support/OwnBrowser.ts";
import { SeededWalk } from "../../support/SeededWalk.ts";
import { addPhoto } from "../methods/files.ts";
import { postStory } from "../methods/stories.ts";
import { TelegramProgram } from "../program/TelegramProgram.ts";
import { smallTown } from "../smallTown.ts";
import { addDiscussion } from "../world/addDiscussion.ts";
import { addForum } from "../world/addForum.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { patienceFor } from "./patienceFor.ts";
import { programEnds } from "./programEnds.ts";
import { type WritingField, writingFields } from "./writingFields.ts";

interface Key {
  readonly letter: string;
  /** When it was pressed, in milliseconds. */
  readonly at: number;
}

/** What somebody wrote in one place before the program ended. */
interface Written {
  readonly field: WritingField;
  /** For each of its inputs, what was there before … */
  readonly before: readonly string[];
  /** … and what was typed. */
  readonly keys: readonly (readonly Key[])[];
  /** It went out in the last moment. */
  readonly isSent: boolean;
}

/**
 * The full stop closes the number, so a search for "k1." does not find "k12.".
 */
const writtenWord = /k\d+\./g;

/** Somebody writes in all of the program's fields, and it ends right after the last key. */
export class LastKeyWalk extends SeededWalk {
  private readonly town = smallTown();
  /**
   * Fields are set from top to bottom: the program needs the town, and `mia` needs the program.
   */
  readonly program = new TelegramProgram(this.town.telegram, new OwnBrowser());
  private readonly mia = this.program.user;
  /** How the last evening ended in each field. */
  private readonly ends = new Map<WritingField, string>();
  private fields: readonly WritingField[] = [];
  /** What Telegram had before, and stays as it is. */
  private old: ReadonlySet<ServerMessage> = new Set();
  /**
   * Goes on over all evenings, so no word is typed twice and a second find means it was sent
   * twice.
   */
  private wordCount = 0;

  async start(): Promise<void> {
    const { account, ana, bob } = this.town;
    const members = [ana.id, bob.id, account.me];
    account.people.get(account.me)!.isPremium = true;
    const { forum, short } = addForum(account, 603, members);
    addDiscussion(account, 610, members);
    const garden = account.openChat("channel", 620, { title: "Mia's garden" }, [account.me]);
    account.addMessage(garden, -garden.id, "Tomatoes");
    for (const [index, title] of ["Choir", "Band", "Chess", "Bakery", "Garden club"].entries())
      account.addMessage(account.openChat("group", 630 + index, { title }, members), ana.id, "Who sings?");
    const picture = Buffer.from(await sample("photos/cake-0.jpg").read());
    postStory(account, ana, addPhoto(account, picture), { caption: "Bread" });
    // Taken before the two "Our plan" messages are added, so messagesWith looks at those as well
    // and finds words written into them.
    this.old = new Set(account.allChats.flatMap(({ messages }) => messages));
    account.addMessage(bob, account.me, "Our plan");
    account.addMessage(forum, account.me, "Our plan", { thread: forum.threadOf(short.id) });
    this.fields = writingFields(picture);
    await this.startProgram();
  }

  private async startProgram(): Promise<void> {
    await this.program.start();
    const { page } = this.mia;
    page.context().setDefaultTimeout(patienceFor(10_000));
    // With a listener, Playwright leaves each dialog to it, and an unanswered one would block the
    // page. The answer may fail when the page closes meanwhile.
    page.on("dialog", (dialog) => void dialog.accept().catch(() => {}));
  }

  /** Writes here and there until the program ends, and looks for everything the next time. */
  async evening(): Promise<void> {
    const { line } = this.town.telegram;
    const last = this.pick(this.fields);
    // Earlier fields are left without sending, so one that covers the rest until sent can only be
    // the last.
    const others = this.fields.filter((field) => field !== last && field.covers !== "until sent");
    const written: Written[] = [];
    // The set drops a field picked twice, which would otherwise still hold its first words when
    // opened again.
    for (const field of new Set(Array.from({ length: this.pick([0, 1, 2]) }, () => this.pick(others)))) {
      written.unshift(await this.write(field));
      await this.leave(field);
    }
    const hasLine = this.random() < 0.7;
    let tunnel: { end: () => void } | undefined;
    const enter = () => {
      if (!hasLine) tunnel = line.breakDown();
    };
    // The line breaks only once the last field is open, since opening may need Telegram. Being put
    // in front, this field is also the first to be checked.
    written.unshift(await this.write(last, enter, this.random() < 0.2));

    const end = this.pick(programEnds);
    const waitMs = this.pick([0, 0, 300, 1000]);
    await delay(waitMs);
    const { diskMs } = this.program;
    const disk = diskMs > 0 ? "on a slow disk, " : "";
    const how = `${end.name} ${waitMs} ms later, ${disk}with${hasLine ? "" : "out"} a line`;
    this.note(how);
    // Taken before the end begins, as that takes time itself. If the end forgets 1000 ms and comes
    // at 5000, a key from 3900 must survive, while one from 4100 may be lost.
    const knownUntil = performance.now() - (end.forgetsMs?.(this.program) ?? 0);
    await end.act(this.program);
    tunnel?.end();
    if (!end.goesOn) {
      this.program.diskMs = this.pick([0, 0, 1500]);
      await this.startProgram();
    }
    for (const one of written) await this.finish(one, knownUntil, how);
    // What was sent has left the disk.
    await delay(2.5 * this.program.diskMs);
  }

  private async write(field: WritingField, onceOpen = () => {}, isSent = false): Promise<Written> {
    const { mia } = this;
    const inputs = await field.open(mia);
    await inputs[0]!.waitFor();
    onceOpen();
    const before: string[] = [];
    const keys: (readonly Key[])[] = [];
    for (const input of inputs) {
      const text = await textIn(input);
      // Each evening sends what it finds, so older words here were left behind. Texts from "Our
      // plan" on are excepted, because a changed message keeps its words.
      if (writtenWord.test(text) && !text.startsWith("Our plan"))
        this.fault(`${field.name} still has "${text}" since ${this.ends.get(field)}`);
      before.push(text);
      await input.click();
      await mia.page.keyboard.press("Control+End");
      keys.push(await this.type(this.random() < 0.1 ? 8000 : 0));
    }
    this.note(`${field.name}: ${keys.map(textOf).join(" | ")}${isSent ? ", sent" : ""}`);
    if (isSent) await this.send(field, inputs);
    return { field, before, keys, isSent };
  }

  /** Some words in one go, or as many as fit into a time without any pause. */
  private async type(forMs: number): Promise<readonly Key[]> {
    const keys: Key[] = [];
    // Without a time, the picked count alone decides. With 8000 ms, typing goes on past that
    // count, and the last word is still finished.
    const until = performance.now() + forMs;
    let left = this.pick([1, 2, 4]);
    while (left > 0 || performance.now() < until) {
      left -= 1;
      this.wordCount += 1;
      for (const letter of `${keys.length > 0 ? " " : ""}k${this.wordCount}.`) {
        await this.mia.page.keyboard.type(letter);
        // The time is taken after the key went in, so a key counted as known was surely pressed by
        // then.
        keys.push({ letter, at: performance.now() });
        if (forMs > 0) await delay(80);
      }
    }
    return keys;
  }

  private async send(field: WritingField, inputs: readonly Locator[]): Promise<void> {
    await (field.send?.(this.mia) ?? inputs[0]!.press("Enter"));
  }

  private async leave({ covers }: WritingField): Promise<void> {
    if (covers) await this.mia.page.keyboard.press("Escape");
  }

  /** Looks what is left, and sends it. */
  private async finish(written: Written, knownUntil: number, how: string): Promise<void> {
    const { field, before, keys, isSent } = written;
    this.ends.set(field, how);
    const fault = (what: string) => this.fault(`${field.name} ${what}, when ${how}`);
    const all = keys.flatMap((some) => textOf(some).match(writtenWord) ?? []);
    let words: readonly string[] = all;
    // Sent words that arrive need no look at the field. Otherwise they are expected in it, like
    // unsent ones.
    if (!isSent || !(await this.arrives(all))) {
      const inputs = await (field.comeBack ?? field.open)(this.mia);
      const isThere = inputs[0]!.waitFor().then(
        () => true,
        () => false,
      );
      if (!(await isThere)) {
        // A missing field is fine as long as none of its inputs had a key early enough to be
        // known.
        if (keys.some(([first]) => first!.at < knownUntil)) fault("is gone");
        return;
      }
      // Stories go on unless somebody is answering them.
      await inputs[0]!.click();
      const found: string[] = [];
      for (const [index, input] of inputs.entries()) {
        const known = textOf(keys[index]!.filter(({ at }) => at < knownUntil));
        // After "Our plan", the keys "k7. k8." make "Our plank7. k8." the whole. If only "k7." is
        // known, "Our plank7. k" passes and "Our plan" is too short. With no known key the least
        // is empty.
        const whole = `${before[index]}${textOf(keys[index]!)}`.trim();
        const least = known && `${before[index]}${known}`.trim();
        const text = await settledText(input, whole);
        if (!whole.startsWith(text)) fault(`has "${text}" in place of "${whole}"`);
        else if (text.length < least.length) fault(`has only "${text}" of "${whole}"`);
        found.push(...(text.match(writtenWord) ?? []));
        // Gives an empty input something to send.
        if (text === "") await input.fill("?");
      }
      await this.send(field, inputs);
      // Only words that were found must arrive, since late keys may be lost. With none found,
      // arrives is true at once.
      words = found;
    }
    if (!(await this.arrives(words))) fault(`sent ${words} ${this.timesOf(words)} times`);
    else if (words.length > 0 && field.isWhole?.(this.messagesWith(words[0]!)[0]!) === false)
      fault("sent nothing but the words");
    await this.leave(field);
  }

  /** Telegram has each of them once. */
  private async arrives(words: readonly string[]): Promise<boolean> {
    const until = performance.now() + patienceFor(10_000);
    const isDone = () => this.timesOf(words).every((times) => times === 1);
    // Looks again every 50 ms, because messages come in while the program runs. A word found twice
    // fails just like a missing one.
    while (!isDone() && performance.now() < until) await delay(50);
    return isDone();
  }

  private timesOf(words: readonly string[]): readonly number[] {
    return words.map((word) => this.messagesWith(word).length);
  }

  private messagesWith(word: string): readonly ServerMessage[] {
    // Scheduled messages count too, as some fields may send for later.
    const all = this.town.account.allChats.flatMap(({ messages, scheduled }) => [...messages, ...scheduled]);
    return all.filter((message) => !this.old.has(message) && contentOf(message).includes(word));
  }
}

const textOf = (keys: readonly Key[]) => keys.map(({ letter }) => letter).join("");

/**
 * JSON.stringify throws on a bigint, so those become strings. Media and polls are included to find
 * words in captions and answers.
 */
const contentOf = ({ text, media, poll }: ServerMessage) =>
  JSON.stringify([text, media, poll], (_, value) => (typeof value === "bigint" ? String(value) : value));

const textIn = (input: Locator) =>
  input.evaluate((element) => ("value" in element ? String(element.value) : (element.textContent ?? "")));

/** Drafts come a little later than their chat. */
async function settledText(input: Locator, expected: string): Promise<string> {
  // Returns early only on the whole text. If keys were lost, it waits the full time and gives the
  // last text it read.
  const until = performance.now() + patienceFor(4000);
  let text = "";
  do {
    text = (await textIn(input)).trim();
    if (text === expected) break;
    await delay(50);
  } while (performance.now() < until);
  return text;
}
