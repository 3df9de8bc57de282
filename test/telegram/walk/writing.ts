import type { Locator } from "playwright-core";
import type { ServerChat } from "../world/ServerChat.ts";
import type { Place } from "./Place.ts";
import { patienceFor } from "./patienceFor.ts";
import type { WritingWalk } from "./WritingWalk.ts";
import { echo, wordsIn } from "./WrittenWords.ts";

// What the hasty writer's hands can do.

export const isHere = ({ here }: WritingWalk) => here !== null;

const isBarred = ({ here, barrier }: WritingWalk) => barrier !== null && barrier.chat === here?.chat;

/** The user was put out of this group. */
export const isOutside = ({ barrier }: WritingWalk, chat: ServerChat) =>
  barrier?.isRemoval === true && barrier.chat === chat;

/** Where the user finds a field. Topics are only on the server. */
export const hasFieldIn =
  (walk: WritingWalk) =>
  ({ chat, post, thread }: Place) =>
    !chat.isBroadcast && !post && !(thread && walk.night) && !isOutside(walk, chat);

/** Without a line nobody knows that they may not write any more. */
export const hasField = (walk: WritingWalk) =>
  isHere(walk) && !(isBarred(walk) && walk.barrier!.isSilence && !walk.night);

/** Everything that is sent goes out, sooner or later. */
export const isFree = (walk: WritingWalk) => isHere(walk) && !isBarred(walk);

/** How long the user waits for something that should be there at once. */
export const patience = () => ({ timeout: patienceFor(5000) });

const textInField = async ({ mia }: WritingWalk) => (await mia.field.textContent(patience())) ?? "";

export const wordsInField = async (walk: WritingWalk) => wordsIn(await textInField(walk));

/** Those of the account that the place belongs to. */
async function showChats(walk: WritingWalk, { town }: Place): Promise<void> {
  const { mia } = walk;
  walk.here = null;
  if (town !== walk.town) await mia.changeAccount(walk.town.user, town.user);
  walk.town = town;
  await mia.page.getByRole("navigation").getByRole("button", { name: "Messages" }).click(patience());
}

/** What is below the newest post of a channel. Gives the field. */
export async function openComments(walk: WritingWalk, place: Place): Promise<Locator> {
  const { page } = walk.mia;
  await showChats(walk, place);
  await walk.mia.open(place.town.channels.at(-1)!.info.title);
  await page
    .getByRole("button", { name: /comments?$/ })
    .last()
    .click(patience());
  return page.getByRole("textbox", { name: "Be kind" });
}

export async function openPlace(walk: WritingWalk, place: Place): Promise<void> {
  const { mia } = walk;
  await showChats(walk, place);
  if (place.thread) await mia.openTopic(place.chat.info.title, place.name);
  else await mia.open(place.name);
  walk.here = place;
}

export async function write(walk: WritingWalk): Promise<string> {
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

/** Whoever loses the page in the middle can't know. Who sends has done with what was there before. */
export async function send(walk: WritingWalk, tap: () => Promise<unknown>, isText = true): Promise<string> {
  const words = await wordsInField(walk);
  try {
    await tap();
    // In slow mode they may have to wait.
    const waiting = isBarred(walk) ? await wordsInField(walk) : [];
    const sent = words.filter((word) => !waiting.includes(word));
    walk.written.sent(sent, { isText });
    walk.read.finish(walk.here!);
  } catch (error) {
    walk.written.sent(words, { state: "unclear", isText });
    throw error;
  }
  return words.join(" ");
}

export const sendByKey = (walk: WritingWalk) => send(walk, () => walk.mia.field.press("Enter", patience()));

export const sendByButton = (walk: WritingWalk) =>
  send(walk, () => walk.mia.page.getByRole("button", { name: "Send", exact: true }).last().click(patience()));

/** Takes something from a message's menu. */
export async function choose(walk: WritingWalk, message: Locator, action: string): Promise<boolean> {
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
export async function someBubble(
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

/** The user deletes something that they wrote. */
export async function takeBack(walk: WritingWalk): Promise<string | undefined> {
  const message = await someBubble(walk, true);
  // The pictures of an album may go alone.
  if (!message?.words.every(walk.written.isText)) return undefined;
  if (!(await choose(walk, message.bubble, "Delete"))) return undefined;
  await walk.mia.page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click(patience());
  walk.written.deleted(message.words);
  return message.words.join(" ");
}

export async function sendFiles(walk: WritingWalk): Promise<string> {
  const { mia, here, picture, written } = walk;
  const { page } = mia;
  const count = walk.pick([1, 2, 3]);
  const names = Array.from({ length: count }, () => `${walk.newWords().slice(0, -1)}.jpg`);
  // Another chat may still be on its way out.
  await mia.field.click(patience());
  await mia.bubbles.last().evaluate(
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
  walk.read.finish(here!);
  await caption.waitFor({ state: "hidden", ...patience() });
  return `${count} with ${word}`;
}

export async function sendSome(walk: WritingWalk): Promise<string> {
  const sent: string[] = [];
  for (let count = walk.pick([1, 1, 2, 4]); count > 0; count--) {
    await write(walk);
    sent.push(await walk.pick([sendByKey, sendByButton])(walk));
  }
  return sent.join(", ");
}

export async function sayAgain(walk: WritingWalk): Promise<string> {
  const { mia, here, written } = walk;
  const count = (await textInField(walk)).trim() === "" ? walk.pick([1, 2, 3]) : 0;
  for (let said = 0; said < count; said++) {
    await mia.field.click(patience());
    await mia.page.keyboard.insertText(echo);
    await mia.page.keyboard.press("Enter");
    written.sentOthers("echoes", here!, 1);
    walk.read.finish(here!);
  }
  return String(count);
}

export async function killLibrary(walk: WritingWalk): Promise<undefined> {
  await walk.lookBack();
  // After some deaths the page asks before it loads itself anew.
  await walk.program.killLibrary({ timeout: patienceFor(10_000) }).catch(() => walk.mia.page.reload());
  await walk.comeIn();
  return undefined;
}
