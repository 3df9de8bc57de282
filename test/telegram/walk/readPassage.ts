import { delay } from "../../../src/base/timing.ts";
import type { Somebody } from "../program/Somebody.ts";
import { messagesIn, type Place } from "./Place.ts";
import { patienceFor } from "./patienceFor.ts";
import { readShownPage, type ShownMessage } from "./shownPage.ts";
import { wordsIn } from "./WrittenWords.ts";

/** How long more of a conversation may take to appear. */
const patienceMs = 10_000;

/** What the program shows of a conversation. */
export interface Passage {
  /** Where it says something else than Telegram. */
  readonly faults: readonly string[];
  /** The words that stand there as not sent. */
  readonly failed: ReadonlySet<string>;
  /** So many others do, which have no words of their own. */
  readonly failedOthers: number;
}

interface View {
  readonly words: readonly string[];
  readonly failed: readonly ShownMessage[];
  readonly isAtEdge: boolean;
  readonly isLoading: boolean;
}

async function look({ page }: Somebody, isUp: boolean): Promise<View> {
  const { messages, isAtStart, isAtEnd, isLoading } = await page.evaluate(readShownPage);
  const has = (state: string) => (message: ShownMessage) => message.marks.includes(state);
  const failed = messages.filter(has("not sent"));
  // What Telegram doesn't have yet may stand anywhere.
  const sent = messages.filter((one) => !failed.includes(one) && !has("being sent")(one));
  const words = sent.flatMap((message) => wordsIn(message.words));
  return { words, failed, isAtEdge: isUp ? isAtStart : isAtEnd, isLoading };
}

/** How many of the rows that are drawn now come after those that were seen before; undefined when they don't go on. */
function countNew(seen: readonly string[], drawn: readonly string[]): number | undefined {
  for (let count = 0; count < drawn.length; count++) {
    const known = drawn.slice(0, drawn.length - count);
    const length = Math.min(known.length, seen.length);
    if (known.slice(-length).join() === seen.slice(-length).join()) return count;
  }
  return seen.length === 0 ? drawn.length : undefined;
}

/** Runs in the page: until its messages have stood still for some pictures. A busy page turns late with the wheel. */
async function rest(): Promise<void> {
  const place = () =>
    [...document.querySelectorAll("main article:not([data-covered] *)")].at(-1)?.getBoundingClientRect().top;
  let before = place();
  for (let still = 0; still < 8; still++) {
    await new Promise(requestAnimationFrame);
    const now = place();
    if (now !== before) still = 0;
    before = now;
  }
}

/** Scrolls through the open conversation until it goes far enough, and gives all that stood on the way. */
async function read(
  mia: Somebody,
  isUp: boolean,
  isEnough: (seen: readonly string[]) => boolean,
  onFailed: (messages: readonly ShownMessage[]) => void,
): Promise<readonly string[]> {
  const step = mia.page.viewportSize()!.height * (isUp ? -0.7 : 0.7);
  await mia.page.evaluate(rest);
  const seen: string[] = [];
  let limit = Date.now() + patienceFor(patienceMs);
  for (;;) {
    const { words, failed, isAtEdge, isLoading } = await look(mia, isUp);
    onFailed(failed);
    const drawn = isUp ? words.toReversed() : words;
    const count = countNew(seen, drawn);
    if (count === undefined) return [...seen, "and then", ...drawn];
    if (count > 0) {
      seen.push(...drawn.slice(-count));
      limit = Date.now() + patienceFor(patienceMs);
    }
    if (Date.now() > limit || (isEnough(seen) && (isUp || isAtEdge))) return seen;
    if (!isAtEdge && !isLoading) await mia.scroll(step);
    await delay(40);
  }
}

/** Reads the open conversation from this message to its end. A group that has just begun has none yet. */
export async function readPassage(mia: Somebody, place: Place, first = ""): Promise<Passage> {
  const failed = new Set<string>();
  let failedOthers = 0;
  const onFailed = (messages: readonly ShownMessage[]) => {
    for (const word of messages.flatMap(({ words }) => wordsIn(words))) failed.add(word);
    failedOthers = Math.max(failedOthers, messages.filter(({ words }) => words === "").length);
  };
  const wordsThere = () => messagesIn(place).flatMap(({ text }) => wordsIn(text));
  const before = new Set(wordsThere().slice(0, wordsThere().indexOf(first) + 1));
  const up = await read(mia, true, (seen) => first === "" || seen.some((word) => before.has(word)), onFailed);
  const newest = wordsThere().at(-1) ?? "";
  const down = await read(mia, false, (seen) => newest === "" || seen.includes(newest), onFailed);
  const faults = [
    ...compare(`${place.name}, read up,`, wordsThere().reverse(), up),
    ...compare(`${place.name}, read down,`, wordsThere(), down),
  ];
  if (newest !== "" && !down.includes(newest))
    faults.push(`${place.name} ends with ${down.at(-1)} before ${newest}`);
  await mia.pressInMessages("End");
  return { faults, failed, failedOthers };
}

function compare(what: string, all: readonly string[], seen: readonly string[]): string[] {
  // Forwarded words are there more than once.
  const starts = all.flatMap((word, index) => (word === seen[0] ? index : []));
  const sames = starts.map((start) => {
    const length = seen.findIndex((word, index) => word !== all[start + index]);
    return { start, length: length < 0 ? seen.length : length };
  });
  const { start, length } = sames.sort((a, b) => b.length - a.length)[0] ?? { start: 0, length: 0 };
  const near = (words: readonly string[], at: number) => words.slice(Math.max(0, at - 2), at + 4).join(" ");
  return length < seen.length
    ? [`${what} shows ${near(seen, length)}, and Telegram has ${near(all, start + length)}`]
    : [];
}
