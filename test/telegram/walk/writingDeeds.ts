import { delay } from "../../../src/base/timing.ts";
import type { MethodName } from "../scheme/Tl.ts";
import type { Action } from "./Action.ts";
import { absences } from "./absences.ts";
import { barriers } from "./barriers.ts";
import { lineTroubles } from "./lineTroubles.ts";
import { messagesIn } from "./Place.ts";
import { phoneDeeds } from "./phoneDeeds.ts";
import type { WritingWalk } from "./WritingWalk.ts";
import { wordsIn } from "./WrittenWords.ts";
import {
  choose,
  hasField,
  hasFieldIn,
  isFree,
  isHere,
  isOutside,
  killLibrary,
  openComments,
  openPlace,
  patience,
  sayAgain,
  send,
  sendByKey,
  sendFiles,
  sendSome,
  someBubble,
  takeBack,
  write,
} from "./writing.ts";

/** How Telegram answers the next calls. */
const slowMethods = [
  "messages.sendMessage",
  "messages.sendMedia",
  "messages.sendMultiMedia",
  "messages.uploadMedia",
  "messages.forwardMessages",
  "messages.editMessage",
  "upload.saveFilePart",
  "messages.getHistory",
  "messages.search",
  "messages.getReplies",
  "updates.getChannelDifference",
] as const satisfies readonly MethodName[];

export const writingDeeds: readonly Action<WritingWalk>[] = [
  {
    name: "opens",
    often: 8,
    act: async (walk) => {
      // Topics are only on the server.
      const town = walk.random() < 0.85 ? walk.town : walk.pick(walk.towns);
      const place = walk.pick(town.places.filter(hasFieldIn(walk)));
      await openPlace(walk, place);
      return place.name;
    },
  },
  { name: "writes", often: 8, when: hasField, act: write },
  {
    name: "writes and sends",
    often: 12,
    when: hasField,
    act: sendSome,
  },
  { name: "says the same again", often: 4, when: isFree, act: sayAgain },
  {
    name: "sends files",
    often: 5,
    when: isFree,
    act: sendFiles,
  },
  {
    name: "speaks",
    often: 3,
    when: isFree,
    act: async (walk) => {
      const { page } = walk.mia;
      await page
        .getByRole("button", { name: /^Voice/ })
        .last()
        .click(patience());
      const talk = page.getByRole("button", { name: "Hold to talk" });
      await talk.hover(patience());
      await page.mouse.down();
      await page.locator("[data-recording]", { hasText: /0:0[1-9]/ }).waitFor(patience());
      await page.mouse.up();
      walk.written.sentOthers("files", walk.here!, 1);
      return undefined;
    },
  },
  {
    name: "answers",
    often: 3,
    when: hasField,
    act: async (walk) => {
      const message = await someBubble(walk, walk.random() < 0.4);
      if (!message || !(await choose(walk, message.bubble, "Quote"))) return undefined;
      await write(walk);
      return `${message.words[0]} with ${await sendByKey(walk)}`;
    },
  },
  {
    name: "edits",
    often: 4,
    when: isHere,
    act: async (walk) => {
      const message = await someBubble(walk, true);
      if (!message || !walk.written.edits(message.words[0]!, "laptop")) return undefined;
      if (!(await choose(walk, message.bubble, "Edit"))) return undefined;
      await write(walk);
      return `${message.words[0]}: ${await sendByKey(walk)}`;
    },
  },
  {
    name: "comments",
    often: 2,
    when: ({ night }) => !night,
    act: async (walk) => {
      const { mia, town, written } = walk;
      const channel = town.channels.at(-1)!;
      // Others may have been deleted.
      const newestPost = town.places.findLast(({ post }) => post && channel.messages.includes(post));
      if (!newestPost) return undefined;
      const field = await openComments(walk, newestPost);
      const word = walk.newWords();
      await field.fill(word, patience());
      written.typed(word, newestPost);
      // Nothing goes out before the other comments are here.
      while ((await field.inputValue()) !== "") await field.press("Enter");
      written.sent([word]);
      await mia.page.keyboard.press("Escape");
      return word;
    },
  },
  {
    name: "deletes",
    often: 3,
    when: isHere,
    act: takeBack,
  },
  {
    name: "forwards",
    often: 3,
    when: isHere,
    act: async (walk) => {
      const message = await someBubble(walk, false);
      if (!message || !(await choose(walk, message.bubble, "Forward"))) return undefined;
      const { page } = walk.mia;
      await page.getByRole("heading", { name: "Forward to" }).waitFor(patience());
      const target = walk.pick(
        walk.town.places.filter(
          ({ chat }) => (chat.kind === "user" || chat.kind === "group") && !isOutside(walk, chat),
        ),
      );
      await page
        .getByRole("option", { name: new RegExp(`^${target.name}`) })
        .last()
        .click(patience());
      for (const word of message.words) walk.written.forwarded(word, target);
      return `${message.words.join(" ")} to ${target.name}`;
    },
  },
  {
    name: "schedules",
    often: 2,
    when: isFree,
    act: async (walk) => {
      const { page } = walk.mia;
      await write(walk);
      await page.getByRole("button", { name: "Schedule message" }).last().click(patience());
      return send(
        walk,
        () => page.getByRole("button", { name: "Schedule", exact: true }).click(patience()),
        false,
      );
    },
  },
  {
    name: "Telegram is slow or refuses",
    often: 6,
    act: ({ town, pick }) => {
      const method = pick(slowMethods);
      const rule = pick([
        { waitMs: 300 },
        { waitMs: 1500 },
        { waitMs: 4000 },
        { refusal: { code: 420, text: `FLOOD_WAIT_${pick([1, 3])}` } },
        { refusal: { code: 500, text: "INTERNAL" } },
        { waitMs: 500, refusal: { code: 400, text: "MESSAGE_INVALID" } },
        { cuts: "before" as const },
        { cuts: "after" as const },
      ]);
      if (rule.refusal?.code === 400 && !/sendMessage|getHistory|search/.test(method)) return undefined;
      town.account.rules.push({ method, times: pick([1, 1, 3]), ...rule });
      return `${method} ${JSON.stringify(rule)}`;
    },
  },
  {
    name: "somebody writes",
    often: 3,
    act: (walk) => {
      const { chat, thread, town } = walk.somePlace();
      if (chat.isBroadcast) return undefined;
      const from = chat.kind === "user" ? chat.id : walk.pick(town.writers);
      town.others.say(chat, from, walk.newWords(), { thread: thread && chat.threadOf(thread) });
      return undefined;
    },
  },
  {
    name: "somebody deletes",
    act: (walk) => {
      const place = walk.somePlace();
      const all = messagesIn(place).filter(
        ({ from, action, text }) =>
          from !== place.chat.me && !action && !wordsIn(text).some(walk.written.isForwarded),
      );
      const message = all.at(-1);
      if (!message || all.length < 5) return undefined;
      place.town.others.remove(place.chat, message);
      return message.text;
    },
  },
  {
    name: "the group becomes a large one",
    when: ({ town, barrier }) => town.places.some(({ chat }) => chat.kind === "group") && !barrier,
    act: (walk) => {
      const place = walk.town.places.find(({ chat }) => chat.kind === "group")!;
      const { chat, town } = place;
      town.others.manage(chat, town.writers[0]!, (founder) => founder.migrate());
      place.chat = chat.successor!;
      if (walk.here === place) walk.here = null;
      return place.name;
    },
  },
  ...phoneDeeds,
  ...absences,
  ...barriers,
  ...lineTroubles<WritingWalk>(),
  {
    name: "the page is loaded anew",
    act: async (walk) => {
      await walk.lookBack();
      await walk.mia.page.reload({ waitUntil: "commit" });
      await walk.comeIn();
      return undefined;
    },
  },
  {
    name: "the library dies",
    act: killLibrary,
  },
  {
    name: "sends, and the library dies",
    often: 8,
    when: isFree,
    act: async (walk) => {
      const sent = await walk.pick([sendFiles, sendSome, sayAgain])(walk);
      for (let deaths = walk.pick([1, 1, 2]); deaths > 0; deaths--) {
        await delay(walk.pick([0, 0, 5, 50, 500, 2000]));
        await killLibrary(walk);
      }
      return sent;
    },
  },
  {
    name: "sends and takes back, and the library dies",
    often: 4,
    when: isFree,
    act: async (walk) => {
      await sendSome(walk);
      const words = await takeBack(walk);
      await delay(walk.pick([0, 0, 5, 50, 500]));
      await killLibrary(walk);
      return words;
    },
  },
  {
    name: "the program ends",
    act: async (walk) => {
      const how = walk.pick(["politely", "abruptly"] as const);
      // What was just typed is written a moment later.
      await delay(1000);
      await walk.end(how);
      await walk.startProgram();
      return how;
    },
  },
];
