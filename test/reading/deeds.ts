/*
 * Describes what can happen on a walk as a weighted table: what others write or change, what the
 * reader's hands do, and where the reader goes. A walk keeps the deeds that fit its place, draws
 * one by its weight, awaits its act and then judges the result, unless a fault is already noted.
 * The acts work through the walk's reader and page. They must keep its shared fields, such as
 * place, finished and wasResized, true to what they did, because the next draw and the judging
 * rest on them.
 */
import type { Handles } from "../chat/screenPage.tsx";
import type { Others } from "./Others.ts";
import { rowOf, type State } from "./Reader.ts";
import type { Place, ReadingWalk } from "./ReadingWalk.ts";

declare const handles: Handles;
declare const others: Others;

/** Something that happens on a walk. */
export interface Deed {
  /**
   * Also the key by which a walk leaves a deed out. Step numbers stand in the same set, so a name
   * must not be a bare number.
   */
  readonly name: string;
  /** How often it is chosen. */
  readonly often: number;
  /** Where the reader can be for it. */
  readonly at: readonly Place[];
  /**
   * Sets walk.place itself when the reader ends up elsewhere. If it rejects, the walk notes a
   * fault and ends.
   */
  readonly act: (walk: ReadingWalk) => Promise<void>;
}

const anywhere: readonly Place[] = ["reading", "away", "covered", "closed"];
const here: readonly Place[] = ["reading"];
const screens = [
  { width: 400, height: 800 },
  { width: 800, height: 400 },
  { width: 360, height: 560 },
  { width: 1200, height: 900 },
];

/**
 * The rows that overlap the view, even by a part: one from -40 to 10 counts, one that ends at 0
 * doesn't. Each entry is the whole text of a row's words, so callers compare rows and not single
 * messages. Without a sight the list is empty.
 */
const inView = ({ eye: { sight } }: State) =>
  (sight?.rows ?? []).flatMap(({ top, bottom, words }) => (bottom > 0 && top < sight!.height ? words : []));

/**
 * Doesn't wait for the new layout: the caller either arrives afterwards or leaves the comparison
 * to the return.
 */
async function resize(walk: ReadingWalk): Promise<void> {
  const screen = walk.pick(screens);
  walk.note(`the screen is ${screen.width} x ${screen.height}`);
  await walk.page.setViewportSize(screen);
}

/** What others do, and the user elsewhere. */
const happenings: readonly Deed[] = [
  {
    name: "message",
    often: 5,
    at: anywhere,
    async act(walk) {
      const [count, pause] = walk.pick([
        [1, 0],
        [1, 0],
        [3, 200],
        [25, 60],
        [12, 350],
      ] as const);
      walk.note(`${count} messages come, every ${pause} ms`);
      // The void drops what talk gives back, so the page answers at once. The walk goes on while
      // messages still come: 25 at 60 ms take about 1.5 s, longer than the longest rest below.
      await walk.page.evaluate(([number, every]) => void others.talk(number, every), [count, pause] as const);
      await walk.reader.rest(walk.pick([50, 400, 1000]));
    },
  },
  {
    name: "night",
    often: 4,
    at: anywhere,
    async act(walk) {
      const count = walk.pick([8, 40, 90, 300]);
      const portions = walk.pick([undefined, { size: 30, pause: 40 }, { size: 30, pause: 250 }]);
      walk.note(`a night brings ${count} messages${portions ? `, 30 every ${portions.pause} ms` : ""}`);
      await walk.page.evaluate(([number, parts]) => void others.tellAll(number, parts), [
        count,
        portions,
      ] as const);
      await walk.reader.rest(walk.pick([50, 400, 1000]));
    },
  },
  {
    name: "change",
    often: 3,
    at: anywhere,
    async act(walk) {
      const what = walk.pick(["edit", "preview", "delete"] as const);
      const word = await walk.page.evaluate(([how, which]) => others[how](which), [
        what,
        walk.random(),
      ] as const);
      walk.note(`${what}: ${word}`);
      // Excuses movements for one judgement, and only while the end is in view; judging clears it
      // again.
      walk.shrinks = true;
    },
  },
  {
    name: "phone",
    often: 1,
    at: anywhere,
    async act(walk) {
      if (walk.random() < 0.5) {
        walk.note("the phone writes");
        await walk.page.evaluate(() => others.writeElsewhere());
        return;
      }
      const word = await walk.page.evaluate((which) => others.readElsewhere(which), walk.random());
      const { messages } = await walk.reader.look();
      // What was read on the phone was never before this reader's eyes, so without this it would
      // be judged as read but unseen. The mark never falls here: with 40 finished, a word with id
      // 55 gives 55, and one with id 30 leaves 40.
      walk.finished = Math.max(walk.finished, messages.find((message) => message.word === word)?.id ?? 0);
      walk.note(`the phone reads to ${word}`);
    },
  },
  {
    name: "history",
    often: 1,
    at: anywhere,
    async act(walk) {
      const rule = walk.pick([{}, {}, { takes: 300 }, { takes: [0, 900] }, { refused: 1 }] as const);
      walk.note(`history: ${JSON.stringify(rule)}`);
      // Set anew by every rule, so a later one lifts the refusal. While it holds, deeds that don't
      // reach their message are no fault.
      walk.isRefused = "refused" in rule;
      await walk.page.evaluate((answer) => others.answerHistory(answer), rule);
    },
  },
];

/** What the reader does before the conversation. */
const reading: readonly Deed[] = [
  {
    name: "rest",
    often: 5,
    at: here,
    async act(walk) {
      walk.note("reads on");
      await walk.reader.settle();
      // Longer than the 700 ms after which the judge expects an unread message that rested in view
      // to count as read.
      await walk.reader.rest(1000);
    },
  },
  {
    name: "wheel",
    often: 6,
    at: here,
    async act(walk) {
      const [pixels, turns, pause] = walk.pick([
        [300, 5, 300],
        [500, 4, 700],
        [120, 10, 60],
        [1500, 8, 40],
        [3000, 12, 30],
        [-300, 3, 200],
        [-1500, 6, 40],
      ] as const);
      walk.note(`wheel: ${turns} times ${pixels}`);
      await walk.reader.wheel(pixels, turns, pause);
    },
  },
  {
    name: "fling",
    often: 4,
    at: here,
    async act(walk) {
      // Negative pixels move the finger up, towards newer messages. With -300 it starts 150 px
      // below the middle and ends 150 px above it: 4 moves are quick steps of 75 px, while -250 in
      // 20 moves is a slow drag of 12.5 px each.
      const [pixels, moves] = walk.pick([
        [-300, 4],
        [-300, 4],
        [-250, 20],
        [250, 5],
      ] as const);
      const times = walk.pick([1, 1, 5]);
      walk.note(`finger: ${times} times ${pixels} in ${moves} moves`);
      for (let time = 0; time < times; time++) {
        await walk.reader.fling(pixels, moves);
        await walk.reader.rest(100);
      }
    },
  },
  {
    name: "keys",
    often: 4,
    at: here,
    async act(walk) {
      // End is not among these, since it leads to the newest message and has to go through finish.
      const key = walk.pick(["PageDown", "PageDown", "PageUp", "ArrowDown", "ArrowUp", "Home"]);
      const times = walk.pick([1, 3, 12]);
      walk.note(`keys: ${times} times ${key}`);
      await walk.reader.press(key, times);
    },
  },
  {
    name: "end",
    often: 2,
    at: here,
    async act(walk) {
      await walk.finish("The End key", () => walk.reader.press("End"));
    },
  },
  {
    name: "scrollbar",
    often: 2,
    at: here,
    async act(walk) {
      const share = walk.pick([1, 1, 0.5, 0.8]);
      const { eye } = await walk.reader.look();
      // Only prepared here: finish must note which message is the newest before the hand moves.
      const pull = () => walk.reader.pullScrollbar(share);
      if (share === 1) {
        // It can't be pulled any further there.
        if (!eye.sight?.showsEnd) await walk.finish("The scrollbar", pull);
      } else {
        walk.note(`scrollbar: ${share}`);
        await pull();
      }
    },
  },
  {
    name: "newest",
    often: 2,
    at: here,
    async act(walk) {
      await walk.finish("The button to the newest messages", () => walk.reader.tap("newest"));
    },
  },
  {
    name: "below",
    often: 3,
    at: here,
    async act(walk) {
      const { eye, firstUnread, newest } = await walk.reader.look();
      const tap = () => walk.reader.tap("unread below");
      const { top = Number.POSITIVE_INFINITY } = rowOf(eye.sight, firstUnread) ?? {};
      // An unread row that begins above the lower edge is already reached, so the button has to
      // lead to the newest message. At 500 in a view 700 high that holds, at 900 it doesn't. With
      // no unread row drawn, top is infinite and the tap below is tried instead.
      if (top < (eye.sight?.height ?? 0)) {
        await walk.finish("The button of unread messages, from the first of them", tap);
        return;
      }
      if (!(await tap())) return;
      walk.note("button below");
      // There may be something to read on the way.
      walk.finished = (await walk.reader.reach(newest, 1500)) ?? walk.finished;
      // Moves judgedUntil on, so that the scrolling the tap asked for isn't judged as a movement
      // under the eye.
      await walk.arrive();
    },
  },
  {
    name: "above",
    often: 3,
    at: here,
    async act(walk) {
      // Taken before the tap: on arrival this message may count as read, and firstUnread would
      // then be another one.
      const { firstUnread } = await walk.reader.look();
      if (!(await walk.reader.tap("unread above"))) return;
      walk.note("button above");
      const state = await walk.arrive();
      if (!rowOf(state.eye.sight, firstUnread) && !walk.isRefused)
        walk.fault(`The button above doesn't lead to ${firstUnread?.word}`);
    },
  },
  {
    name: "send",
    often: 1,
    at: here,
    async act(walk) {
      const word = `m${walk.nextOwn()}.`;
      await walk.finish(`Sending ${word}`, () => walk.reader.send(`${word} My answer`));
    },
  },
  {
    name: "greet",
    often: 1,
    at: here,
    async act(walk) {
      const word = `m${walk.nextOwn()}.`;
      const count = walk.pick([40, 300]);
      // Must come before the send, so that the reader's own message is still on its way when the
      // others' arrive. The empty rule is put back only after everything has settled.
      await walk.page.evaluate(() => others.answerMessages({ takes: 3000 }));
      await walk.finish(`Sending ${word}`, () => walk.reader.send(`${word} Good morning`));
      const before = await walk.reader.look();
      walk.note(`${word} is on its way as a night brings ${count} messages`);
      await walk.page.evaluate((number) => others.tellAll(number), count);
      const state = await walk.arrive();
      await walk.page.evaluate(() => others.answerMessages({}));
      // Others may have led them on before.
      const isAtOwn = before.eye.sight?.showsEnd && before.eye.inView.includes(word);
      // The ids known before the night tell its messages apart: the first unknown one from others
      // must be drawn, if the reader was at the end with their own message in view.
      const known = new Set(before.messages.map(({ id }) => id));
      const first = state.messages.find(({ id, isOwn }) => !isOwn && !known.has(id));
      if (isAtOwn && !rowOf(state.eye.sight, first) && !walk.isRefused)
        walk.fault(`${first?.word} is hidden before ${word}`);
    },
  },
  {
    name: "turn",
    often: 1,
    at: here,
    async act(walk) {
      // A list that still runs on would make the rows noted next out of date before the screen
      // changes.
      await walk.reader.stand();
      const before = inView(await walk.reader.look());
      await resize(walk);
      const after = inView(await walk.arrive());
      if (!after.some((words) => before.includes(words)))
        walk.fault(`Nothing of ${before.join(" ")} is in view on the other screen`);
    },
  },
];

/** Where the reader goes. */
const ways: readonly Deed[] = [
  {
    name: "leave",
    often: 2,
    at: here,
    async act(walk) {
      const where = walk.pick(["beside", "hidden"] as const);
      walk.note(`leaves the window: ${where}`);
      walk.left = inView(await walk.reader.look());
      await walk.reader.turnTo(where);
      walk.place = "away";
    },
  },
  {
    name: "return",
    often: 6,
    at: ["away"],
    async act(walk) {
      walk.note("comes back");
      const { left, wasResized } = walk;
      walk.wasResized = false;
      await walk.reader.turnTo("here");
      if (walk.hasLock) await walk.page.evaluate(() => handles.unlock());
      walk.place = "reading";
      if (!wasResized) {
        // Nothing calls arrive here, so judgedUntil stays, and whatever moved on the return is
        // still judged.
        await walk.reader.rest(walk.pick([50, 600]));
        return;
      }
      // Everything may stand elsewhere on the other screen, but it is what they read.
      const after = inView(await walk.arrive());
      if (left.length > 0 && !after.some((words) => left.includes(words)))
        walk.fault(`Nothing of ${left.join(" ")} is in view after the return, but ${after.join(" ")}`);
    },
  },
  {
    name: "resize",
    often: 1,
    at: ["away"],
    async act(walk) {
      await resize(walk);
      walk.wasResized = true;
    },
  },
  {
    name: "stranger",
    often: 1,
    at: ["away"],
    async act(walk) {
      if (!walk.hasLock) return;
      walk.note("somebody comes in with the decoy PIN, and the reader after them");
      await walk.reader.turnTo("here");
      await walk.page.evaluate(() => handles.unlockAsStranger());
      await walk.reader.rest(walk.pick([50, 600]));
      await walk.reader.turnTo("beside");
      await walk.reader.rest(50);
      await walk.reader.turnTo("here");
      await walk.page.evaluate(() => handles.unlock());
      // The chat is closed after this, so there is nothing to compare. Left set, the mark would
      // carry over to a later return without a resize.
      walk.wasResized = false;
      walk.place = "closed";
    },
  },
  {
    name: "cover",
    often: 1,
    at: here,
    async act(walk) {
      walk.note("opens a page over the chat");
      await walk.page.evaluate((title) => handles.openMedia(0, title), walk.chat.title);
      walk.place = "covered";
    },
  },
  {
    name: "uncover",
    often: 6,
    at: ["covered"],
    async act(walk) {
      walk.note("closes that page");
      await walk.page.evaluate(() => handles.close());
      walk.place = "reading";
      await walk.reader.rest(walk.pick([50, 600]));
    },
  },
  {
    name: "close",
    often: 1,
    at: here,
    async act(walk) {
      walk.note("closes the chat");
      await walk.page.evaluate(() => handles.close());
      walk.place = "closed";
    },
  },
  {
    name: "open",
    often: 12,
    at: ["closed"],
    async act(walk) {
      const { messages, eye: before } = await walk.reader.look();
      // Three of five draws name no message and leave the place to the program. The inner pick is
      // drawn each time, even when its message isn't chosen.
      const target = walk.pick([undefined, undefined, undefined, messages.at(-1), walk.pick(messages)]);
      if (!target && walk.opensAtNewest) {
        await walk.finish("Opening the chat", () => walk.open());
        return;
      }
      await walk.open(target?.id);
      walk.note(`opens the chat${target ? ` at ${target.word}` : ""}`);
      const state = await walk.arrive();
      // Whoever has seen the newest message goes along with those that come.
      const wasThere = target && state.eye.seen[target.word]?.time !== before.seen[target.word]?.time;
      // More time before the eye than at the look before opening shows that the target was there
      // in between, even if newer messages have since pushed it out.
      if (target && !wasThere && !rowOf(state.eye.sight, target) && !walk.isRefused)
        walk.fault(`Opens at ${state.eye.inView.join(" ")}, not at ${target.word}`);
    },
  },
];

/**
 * Weights count only among the deeds possible in a place. In a closed chat the happenings weigh 14
 * and opening 12, so with nothing left out 12 draws of 26 open it. Changing a weight or the order
 * can give the same seed another walk.
 */
export const deeds: readonly Deed[] = [...happenings, ...reading, ...ways];
