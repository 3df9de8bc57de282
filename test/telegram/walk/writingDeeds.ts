import type { Locator } from "playwright-core";
import { delay } from "../../../src/base/timing.ts";
import type { MethodName } from "../scheme/Tl.ts";
import type { Action } from "./Action.ts";
import { barriers } from "./barriers.ts";
import { lineTroubles } from "./lineTroubles.ts";
import { messagesIn, type Place } from "./Place.ts";
import { patienceFor } from "./patienceFor.ts";
import type { WritingWalk } from "./WritingWalk.ts";
import { echo, wordsIn } from "./WrittenWords.ts";

const isHere = ({ here }: WritingWalk) => here !== null;

const isBarred = ({ here, barrier }: WritingWalk) => barrier !== null && barrier.chat === here?.chat;

/** Without a line nobody knows that they may not write any more. */
const hasField = (walk: WritingWalk) =>
  isHere(walk) && !(isBarred(walk) && walk.barrier!.isSilence && !walk.night);

/** Everything that is sent goes out, sooner or later. */
const isFree = (walk: WritingWalk) => isHere(walk) && !isBarred(walk);

/** How long the user waits for something that should be there at once. */
const patience = () => ({ timeout: patienceFor(5000) });

const textInField = async ({ mia }: WritingWalk) => (await mia.field.textContent(patience())) ?? "";

export const wordsInField = async (walk: WritingWalk) => wordsIn(await textInField(walk));

export async function openPlace(walk: WritingWalk, place: Place): Promise<void> {
  const { mia } = walk;
  const { page } = mia;
  walk.here = null;
  await page.getByRole("navigation").getByRole("button", { name: "Messages" }).click(patience());
  if (place.thread) await mia.openTopic(place.chat.info.title, place.name);
  else await mia.open(place.name);
  walk.here = place;
}

async function write(walk: WritingWalk): Promise<string> {
  const { mia, here, written } = walk;
  const word = walk.newWords();
  await mia.field.click(patience());
  await mia.page.keyboard.press("Control+End");
  const middle = Math.ceil(word.length / 2);
  await mia.page.keyboard.insertText(word.slice(0, middle));
  await walk.mayBeLockedOut();
  await mia.page.keyboard.insertText(`${word.slice(middle)} `);
  written.typed(word, here!);
  return word;
}

/** Whoever loses the page in the middle can't know. */
async function send(walk: WritingWalk, tap: () => Promise<unknown>, isText = true): Promise<string> {
  const words = await wordsInField(walk);
  try {
    await tap();
    // In slow mode they may have to wait.
    const waiting = isBarred(walk) ? await wordsInField(walk) : [];
    const sent = words.filter((word) => !waiting.includes(word));
    walk.written.sent(sent, { isText });
  } catch (error) {
    walk.written.sent(words, { state: "unclear", isText });
    throw error;
  }
  return words.join(" ");
}

const sendByKey = (walk: WritingWalk) => send(walk, () => walk.mia.field.press("Enter", patience()));

const sendByButton = (walk: WritingWalk) =>
  send(walk, () => walk.mia.page.getByRole("button", { name: "Send", exact: true }).last().click(patience()));

/** Takes something from a message's menu. */
async function choose(walk: WritingWalk, message: Locator, action: string): Promise<boolean> {
  const { page } = walk.mia;
  await message
    .getByText(/m\d+\./)
    .last()
    .click({ button: "right", ...patience() });
  const item = page.getByRole("menuitem", { name: action, exact: true });
  const isThere = await item.click({ timeout: patienceFor(2000) }).then(
    () => true,
    () => false,
  );
  if (!isThere) await page.keyboard.press("Escape");
  return isThere;
}

/** One of those that are drawn. */
async function someBubble(
  walk: WritingWalk,
  isOwn: boolean,
): Promise<{ bubble: Locator; words: readonly string[] } | null> {
  const labels = await walk.mia.texts();
  const fitting = labels.filter((label) => {
    const [first] = wordsIn(label);
    return first !== undefined && walk.written.isOwn(first) === isOwn;
  });
  if (fitting.length === 0) return null;
  const words = wordsIn(walk.pick(fitting.slice(-6)));
  // Others may quote it.
  return { bubble: walk.mia.bubbles.and(walk.mia.page.getByLabel(words[0]!)).last(), words };
}

async function goOn(walk: WritingWalk): Promise<void> {
  walk.here = null;
  await walk.mia.comeIn();
}

async function sendFiles(walk: WritingWalk): Promise<string> {
  const { mia, here, picture, written } = walk;
  const { page } = mia;
  const count = walk.pick([1, 2, 3]);
  const names = Array.from({ length: count }, () => `${walk.newWords().slice(0, -1)}.jpg`);
  // Another chat may still be on its way out.
  await mia.field.click(patience());
  await page
    .locator("[data-bubble-row]")
    .last()
    .evaluate(
      (row, [bytes, all]) => {
        const dataTransfer = new DataTransfer();
        const content = Uint8Array.from(atob(bytes), (letter) => letter.charCodeAt(0));
        for (const name of all) dataTransfer.items.add(new File([content], name, { type: "image/jpeg" }));
        for (const type of ["dragover", "drop"])
          row.dispatchEvent(new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer }));
      },
      [picture.toString("base64"), names] as const,
    );
  const caption = page.getByRole("textbox", { name: "Add description..." }).last();
  await caption.click(patience());
  const word = walk.newWords();
  await page.keyboard.insertText(word);
  written.typed(word, here!);
  await walk.mayBeLockedOut();
  await page.getByRole("button", { name: /^Send/ }).last().click(patience());
  written.sent([word], { isText: false });
  written.sentOthers("files", here!, count);
  await caption.waitFor({ state: "hidden", ...patience() });
  return `${count} with ${word}`;
}

async function sendSome(walk: WritingWalk): Promise<string> {
  const sent: string[] = [];
  for (let count = walk.pick([1, 1, 2, 4]); count > 0; count--) {
    await write(walk);
    sent.push(await walk.pick([sendByKey, sendByButton])(walk));
  }
  return sent.join(", ");
}

async function sayAgain(walk: WritingWalk): Promise<string> {
  const { mia, here, written } = walk;
  const count = (await textInField(walk)).trim() === "" ? walk.pick([1, 2, 3]) : 0;
  for (let said = 0; said < count; said++) {
    await mia.field.click(patience());
    await mia.page.keyboard.insertText(echo);
    await mia.page.keyboard.press("Enter");
    written.sentOthers("echoes", here!, 1);
  }
  return String(count);
}

async function killLibrary(walk: WritingWalk): Promise<undefined> {
  // After some deaths the page asks before it loads itself anew.
  await walk.program.killLibrary({ timeout: patienceFor(10_000) }).catch(() => walk.mia.page.reload());
  await goOn(walk);
  return undefined;
}

/** How Telegram answers the next calls. */
const slowMethods = [
  "messages.sendMessage",
  "messages.sendMedia",
  "messages.sendMultiMedia",
  "messages.uploadMedia",
  "messages.forwardMessages",
  "messages.editMessage",
  "upload.saveFilePart",
] as const satisfies readonly MethodName[];

export const writingDeeds: readonly Action<WritingWalk>[] = [
  {
    name: "opens",
    often: 8,
    act: async (walk) => {
      // Topics are only on the server.
      const open = ({ chat, post, thread }: Place) => !chat.isBroadcast && !post && !(thread && walk.night);
      const place = walk.pick(walk.town.places.filter(open));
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
      if (!message || !(await choose(walk, message.bubble, "Edit"))) return undefined;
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
      const { page } = mia;
      const channel = town.channels.at(-1)!;
      // Others may have been deleted.
      const newestPost = town.places.findLast(({ post }) => post && channel.messages.includes(post));
      if (!newestPost) return undefined;
      walk.here = null;
      await mia.open(channel.info.title);
      await page
        .getByRole("button", { name: /comments?$/ })
        .last()
        .click(patience());
      const field = page.getByRole("textbox", { name: "Be kind" });
      const word = walk.newWords();
      await field.fill(word, patience());
      written.typed(word, newestPost);
      // Nothing goes out before the other comments are here.
      while ((await field.inputValue()) !== "") await field.press("Enter");
      written.sent([word]);
      await page.keyboard.press("Escape");
      return word;
    },
  },
  {
    name: "deletes",
    often: 3,
    when: isHere,
    act: async (walk) => {
      const message = await someBubble(walk, true);
      // The pictures of an album may go alone.
      if (!message?.words.every(walk.written.isText)) return undefined;
      if (!(await choose(walk, message.bubble, "Delete"))) return undefined;
      await walk.mia.page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click(patience());
      walk.written.deleted(message.words);
      return message.words.join(" ");
    },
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
        walk.town.places.filter(({ chat }) => chat.kind === "user" || chat.kind === "group"),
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
      if (rule.refusal?.code === 400 && method !== "messages.sendMessage") return undefined;
      town.account.rules.push({ method, times: pick([1, 1, 3]), ...rule });
      return `${method} ${JSON.stringify(rule)}`;
    },
  },
  {
    name: "somebody writes",
    often: 3,
    act: (walk) => {
      const { chat, thread, town } = walk.here ?? walk.pick(walk.town.places);
      if (chat.isBroadcast) return undefined;
      const from = chat.kind === "user" ? chat.id : walk.pick(town.writers);
      town.others.say(chat, from, walk.newWords(), { thread: thread && chat.threadOf(thread) });
      return undefined;
    },
  },
  {
    name: "somebody deletes",
    act: (walk) => {
      const place = walk.here ?? walk.pick(walk.town.places);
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
    name: "writes on another device",
    often: 2,
    act: (walk) => {
      const place = walk.here ?? walk.pick(walk.town.places);
      const { chat, thread, town } = place;
      if (chat.isBroadcast) return undefined;
      const word = walk.newWords();
      walk.written.typed(word, place);
      walk.written.sent([word], { isText: false });
      town.others.say(chat, chat.me, word, { thread: thread && chat.threadOf(thread) });
      return word;
    },
  },
  {
    name: "deletes on another device",
    often: 2,
    act: (walk) => {
      const place = walk.here ?? walk.pick(walk.town.places);
      const settled = messagesIn(place).filter(({ text, media }) => {
        const words = wordsIn(text);
        return !media && words.length > 0 && walk.written.isSettled(words);
      });
      if (settled.length === 0) return undefined;
      const message = walk.pick(settled);
      walk.written.deleted(wordsIn(message.text));
      place.town.others.remove(place.chat, message);
      return message.text;
    },
  },
  ...barriers,
  ...lineTroubles<WritingWalk>(),
  {
    name: "the page is loaded anew",
    act: async (walk) => {
      await walk.mia.page.reload({ waitUntil: "commit" });
      await goOn(walk);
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
    name: "the program ends",
    act: async (walk) => {
      const how = walk.pick(["politely", "abruptly"] as const);
      // What was just typed is written a moment later.
      await delay(1000);
      await walk.program.end(how);
      await walk.program.start();
      walk.here = null;
      return how;
    },
  },
];
