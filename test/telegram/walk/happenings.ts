/*
 * Supplies the actions by which the town changes while Mia isn't the one acting: an action picks a
 * place, changes the world through `town.others` or disturbs line, machine or program, and returns
 * a text for the report, or undefined where nothing fitted. Most new messages go through `say` and
 * `write`, which take their words from the walk so that they can be found again on the page. The
 * actions share `walk.connectedAt`, which every regained connection has to move, because deleting
 * depends on it.
 */
import type { ServerMessage } from "../world/ServerMessage.ts";
import { now } from "../world/time.ts";
import type { Action } from "./Action.ts";
import { newestWords } from "./compareLists.ts";
import { lineTroubles } from "./lineTroubles.ts";
import { missingAtEnd } from "./missingAtEnd.ts";
import { messagesIn, nameOf, type Place } from "./Place.ts";
import type { ReadingWalk } from "./ReadingWalk.ts";
import { readElsewhere } from "./readElsewhere.ts";
import { readShownPage } from "./shownPage.ts";

/**
 * In a private chat the other person writes. A channel writes as itself, under its negated id, and
 * in a group one of the town's writers is picked.
 */
function somebody({ pick }: ReadingWalk, { chat, town }: Place): number {
  if (chat.kind === "user") return chat.id;
  return chat.isBroadcast ? -chat.id : pick(town.writers);
}

function say(walk: ReadingWalk, place: Place, who: number): ServerMessage {
  const { chat } = place;
  // About one message in five is a reply, and stays a plain one if there is nothing to answer.
  const replyTo = walk.random() < 0.2 ? walk.someMessage(place)?.id : undefined;
  const thread = place.thread && chat.threadOf(place.thread);
  return place.town.others.say(chat, who, walk.newWords(), { replyTo, thread });
}

function write(walk: ReadingWalk, place: Place, count: number): string {
  const texts = Array.from({ length: count }, () => say(walk, place, somebody(walk, place)).text);
  // More than five texts are reported by count and first text only, so 40 messages don't fill the
  // report.
  return `${texts.length > 5 ? `${count} from ${texts[0]} on` : texts.join(" ")} in ${place.name}`;
}

const mayPin = ({ chat, post }: Place) => chat.kind !== "user" && !post;

/** Mia leaves everything as it is until the morning. */
async function passNight(walk: ReadingWalk): Promise<string> {
  const { mia, town, open } = walk;
  const isAway = walk.random() < 0.5;
  const isAsleep = walk.random() < 0.3;
  // `typeof null` is "object" too, so the second test is what keeps a closed view from being taken
  // for a place.
  const place = typeof open === "object" && open ? open : walk.somePlace();
  const { below } = await mia.page.evaluate(readShownPage);
  // Only a reader who was less than 50 pixels from the end, with nothing missing there, is
  // expected to see the new messages. `walk.here` is tested first because `missingAtEnd` relies on
  // it. All this is measured before the line breaks.
  const follows = walk.here && below < 50 && (await missingAtEnd(walk)).length === 0;
  town.account.mostAtOnce = walk.pick([5, 30, 1000]);
  if (isAway) await mia.turnTo(false);
  const machine = isAsleep ? walk.program.sleep() : undefined;
  // The handle stays local instead of going to `walk.night`, since this night ends within the same
  // action.
  const night = walk.telegram.line.breakDown();
  // The length before anything is written is the index of the first new message: with 20 known
  // ones it is `[20]`. The open place is written to first, and gets at least three messages, so
  // that index is filled.
  const known = messagesIn(place).length;
  const written = [place, walk.somePlace(), walk.somePlace()].map((one) =>
    write(walk, one, walk.pick([3, 40, 150])),
  );
  machine?.wake();
  // Mia can return before the line does or after it, with up to three seconds between, so both
  // orders of waking and reconnecting occur.
  const isBackFirst = walk.random() < 0.5;
  if (isAway && isBackFirst) await mia.turnTo(true);
  night.end();
  walk.connectedAt = now();
  if (isAway && !isBackFirst) {
    await mia.page.waitForTimeout(walk.pick([0, 500, 3000]));
    await mia.turnTo(true);
  }
  const { text: first } = messagesIn(place)[known]!;
  // The first message of the night has to come into view, not the newest, so that a reader who was
  // at the end can go on where she stopped. `settle` repeats the look, as the page needs time to
  // catch up.
  if (
    follows &&
    (await walk.settle(async () => ((await walk.inView()).includes(first) ? [] : [first]))).length
  )
    throw new Error(`${first} came first in the night and isn't in view: ${written.join(", ")}`);
  return [...written, isAway ? "away" : "", isAsleep ? "asleep" : ""].filter(Boolean).join(", ");
}

/** What goes on without Mia: others write, she uses another device, lines and machines fail. */
export const happenings: readonly Action[] = [
  {
    name: "somebody writes",
    often: 8,
    act: (walk) => write(walk, walk.somePlace(), walk.upTo(4)),
  },
  {
    name: "somebody shows pictures",
    act: (walk) => {
      const place = walk.somePlace();
      const { chat, town } = place;
      const texts = Array.from({ length: walk.upTo(4) }, () => walk.newWords());
      // The texts go out in one call, and share an album number only if there are at least two. A
      // single picture has none.
      town.others.sayTogether(chat, somebody(walk, place), texts, {
        albumId: texts.length > 1 ? town.account.nextNumber() : undefined,
        media: town.photo,
        thread: place.thread && chat.threadOf(place.thread),
      });
      return `${texts.join(" ")} in ${place.name}`;
    },
  },
  { name: "a night passes", often: 4, when: ({ night }) => !night, act: passNight },
  { name: "much is written", act: async (walk) => write(walk, walk.somePlace(), 60 + walk.upTo(100)) },
  {
    name: "somebody edits",
    often: 2,
    act: (walk) => {
      const place = walk.somePlace();
      const message = walk.someMessage(place);
      if (!message) return undefined;
      // The old text is kept before the edit, so that the report can name both.
      const before = message.text;
      place.town.others.edit(place.chat, message, walk.newWords());
      return `${before} is ${message.text} in ${place.name}`;
    },
  },
  {
    name: "somebody deletes",
    often: 2,
    act: (walk) => {
      const place = walk.somePlace();
      const all = messagesIn(place);
      const first = all.indexOf(walk.someMessage(place)!);
      // The library goes on counting unread messages that are deleted before it has them.
      const unread = new Set(place.town.account.unreadIn(place.chat));
      // Takes a run of neighbours, usually a short one and in one case of five a longer one.
      // Service messages stay, and so do unread messages from before the latest connection.
      const some = all
        .slice(first, first + walk.upTo(walk.random() < 0.2 ? 40 : 3))
        .filter((one) => !one.action && (one.date > walk.connectedAt || !unread.has(one)));
      // At least three messages have to remain: of ten, no more than seven may go.
      if (some.length === 0 || some.length > all.length - 3) return undefined;
      place.town.others.remove(place.chat, ...some);
      return `${some.map(({ text }) => text).join(" ")} in ${place.name}`;
    },
  },
  {
    name: "somebody reacts",
    act: (walk) => {
      const place = walk.somePlace();
      const message = walk.someMessage(place);
      if (message)
        place.town.others.react(place.chat, message, somebody(walk, place), walk.pick(["👍", "🔥"]));
      return message?.text;
    },
  },
  {
    name: "somebody reads",
    act: (walk) => {
      const { town, chat, name } = walk.somePlace();
      // Own messages beyond the read mark are the candidates. Any of them may be picked, so the
      // others can have read just a part.
      const own = chat.messages.filter(({ id, from }) => from === chat.me && id > chat.readOutbox);
      if (own.length === 0) return undefined;
      const last = walk.pick(own);
      town.others.read(chat, last);
      return `up to ${last.text} in ${name}`;
    },
  },
  {
    name: "somebody pins or unpins",
    act: (walk) => {
      // Private chats and the comments below a post are left out by `mayPin`.
      const place = walk.pick(walk.town.places.filter(mayPin));
      const message = walk.someMessage(place);
      if (!message) return undefined;
      if (message.isPinned) place.town.others.unpin(place.chat, message);
      else place.town.others.pin(place.chat, message, somebody(walk, place));
      return `${message.text} in ${place.name}`;
    },
  },
  {
    name: "reads elsewhere",
    often: 2,
    act: readElsewhere,
  },
  {
    name: "writes elsewhere",
    act: (walk) => {
      // Channels are left out, since the user's own account is the writer here.
      const place = walk.pick(walk.town.places.filter(({ chat }) => !chat.isBroadcast));
      const { text } = say(walk, place, place.town.account.me);
      // Who writes there has read what was written before.
      walk.read.finish(place);
      return `${text} in ${place.name}`;
    },
  },
  {
    name: "begins to write elsewhere",
    act: (walk) => {
      // In a forum each topic has its own.
      const { chats, forum } = walk.town;
      const chat = walk.pick(chats.filter((one) => !one.isBroadcast && one !== forum));
      // A chat with a draft gets an empty one, which clears it, and a chat without one gets new
      // words.
      walk.town.others.writeElsewhere(chat, chat.draft ? "" : walk.newWords());
      return `${newestWords(chat)} in ${nameOf(walk.town.account, chat)}`;
    },
  },
  {
    name: "a stranger writes",
    // The limit of nine chats keeps the town from growing without end in a long walk.
    when: ({ town }) => town.chats.length < 9,
    act: (walk) => {
      const { town } = walk;
      const id = town.account.nextNumber();
      const chat = town.account.addPerson({ id, firstName: `Stranger ${id}` });
      const place = { town, chat, name: nameOf(town.account, chat) };
      // The newcomer has to be in both lists: `chats` is what the shown chat list is compared
      // with, and `places` is what actions such as pinning pick from.
      town.chats.push(chat);
      town.places.push(place);
      return write(walk, place, walk.upTo(3));
    },
  },
  ...lineTroubles<ReadingWalk>((walk) => {
    // Keeps the time of connection current after a cut or a mended line, as `passNight` does for
    // its own breakdown.
    walk.connectedAt = now();
  }),
  {
    name: "Telegram is slow",
    act: ({ town, pick }) => {
      const method = pick([
        "messages.getHistory",
        "updates.getChannelDifference",
        "messages.getReplies",
      ] as const);
      const waitMs = pick([300, 1500]);
      town.account.rules.push({ method, waitMs, times: 3 });
      return `${waitMs} ms for ${method}`;
    },
  },
  {
    name: "the program starts anew",
    act: async (walk) => {
      const how = walk.pick(["politely", "abruptly"] as const);
      // Comes first because the page is closed in the next step. Page and program have both ended
      // before `startProgram` begins.
      await walk.lookBack();
      await walk.mia.page.context().close();
      await walk.program.end(how);
      await walk.startProgram();
      return how;
    },
  },
];
