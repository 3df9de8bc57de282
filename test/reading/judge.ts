import type { Known } from "./Others.ts";
import { rowOf, type State } from "./Reader.ts";
import { firstOwn, type ReadingWalk } from "./ReadingWalk.ts";

/** Who had a message before them for less has not seen it, in milliseconds. */
const glance = 80;
/** Who had it before them for longer has. */
const goodWhile = 700;
/** Until Telegram has heard of what was read. */
const patienceMs = 3000;

/** What must be true after every step. */
export async function judge(walk: ReadingWalk): Promise<void> {
  const state = await walk.reader.look();
  judgeRead(walk, state);
  judgeMovements(walk, state);
  if (walk.place === "reading") {
    await judgePassed(walk, state);
    await judgeUnread(walk, state);
  }
}

/** Whether the reader's own hand moved past a message. Of what was only partly in view nobody can be sure. */
function isPassed({ word }: Known, { strides }: State["eye"], seen: "words" | "whole"): boolean {
  return strides.some((stride) => {
    // Others number their words; the reader's own numbers are higher.
    const numbers = stride[seen].map(numberOf).filter((one) => one < firstOwn);
    return numberOf(word) >= Math.min(...numbers) && numberOf(word) <= Math.max(...numbers);
  });
}

const numberOf = (word: string) => Number.parseInt(word.slice(1), 10);

/** Nothing counts as read that was never before the reader, unless their hand passed it. */
function judgeRead(walk: ReadingWalk, { messages, lastRead, eye }: State): void {
  const skipped = messages.filter(
    (message) =>
      !message.isOwn &&
      message.id <= lastRead &&
      message.id > walk.finished &&
      (eye.seen[message.word]?.time ?? 0) < glance &&
      !isPassed(message, eye, "words"),
  );
  if (skipped.length === 0) return;
  const words = skipped.map(({ word }) => word);
  walk.fault(`Counts as read, but was never seen: ${words[0]} to ${words.at(-1)}, ${words.length} in all`);
}

/** Nothing moves under the reader's eye, unless they are at the end and new messages carry them along. */
function judgeMovements(walk: ReadingWalk, { eye }: State): void {
  const { judgedUntil } = walk;
  walk.judgedUntil = eye.movements.at(-1)?.until ?? judgedUntil;
  for (const { at, words, by, isWhole, sawEnd } of eye.movements) {
    if (at <= judgedUntil || !isWhole || sawEnd) continue;
    // There are too few rows left to fill the view.
    if (walk.shrinks && eye.sight?.showsEnd) continue;
    walk.fault(by === null ? `${words}: all gone from under the eye` : `${words} moved by ${by} px`);
  }
  walk.shrinks = false;
}

/** What came since the reader last saw the end stays before them. */
async function judgePassed(walk: ReadingWalk, state: State): Promise<void> {
  const passed = ({ eye: { lastEnd, sight }, messages, newest }: State) => {
    if (!sight || !lastEnd) {
      walk.sawNewest = 0;
      return undefined;
    }
    if (sight.showsEnd && rowOf(sight, newest)) walk.sawNewest = newest!.id;
    // What the reader was sending stood last, and may have its place among the others by now.
    const known = new Set(lastEnd.split(" "));
    const last = messages.findLastIndex(({ word, isOwn }) => !isOwn && known.has(word));
    // That may have been the end of what was loaded.
    if (walk.sawNewest === 0 || last < 0 || messages[last]!.id < walk.sawNewest) return undefined;
    const first = messages.slice(last + 1).find(({ isOwn }) => !isOwn);
    const row = rowOf(sight, first);
    return row && row.top >= -2 ? undefined : first?.word;
  };
  if (!passed(state)) return;
  // It may only be on its way.
  await walk.reader.settle();
  const word = passed(await walk.reader.look());
  if (word) walk.fault(`${word} came since the end was seen, and isn't in view`);
}

/** What the reader had before them for a good while is read, and what they passed, unless something before it wasn't seen. */
async function judgeUnread(walk: ReadingWalk, state: State): Promise<void> {
  const word = await staysUnread(
    walk,
    state,
    ({ eye }, first) =>
      isPassed(first, eye, "whole") ||
      (eye.inView.includes(first.word) && (eye.seen[first.word]?.rest ?? 0) > goodWhile),
  );
  if (word) walk.fault(`${word} was seen for long or passed, and still counts as unread`);
}

/** Whoever went to what was the newest message has read all to there. */
export async function judgeFinished(walk: ReadingWalk, state: State, newest?: Known): Promise<void> {
  const word = await staysUnread(walk, state, (_, { id }) => newest !== undefined && id <= newest.id);
  if (word) walk.fault(`${word} still counts as unread`);
}

/** The first unread message, if it is to be read and after a while still isn't. */
async function staysUnread(
  walk: ReadingWalk,
  state: State,
  isDue: (state: State, first: Known) => boolean,
): Promise<string | undefined> {
  const { firstUnread } = state;
  if (!firstUnread || !isDue(state, firstUnread)) return undefined;
  for (let waited = 0; waited < patienceMs; waited += 200) {
    await walk.reader.rest(200);
    // Another one, in its turn.
    if ((await walk.reader.look()).firstUnread?.id !== firstUnread.id) return undefined;
  }
  return firstUnread.word;
}
