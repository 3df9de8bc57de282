import { allFields, type Form, leftForms, readForm, type Spot } from "./inPage.ts";
import type { Walker } from "./Walker.ts";

/** The titles of forms whose words end in a chat. */
export const forms = /^(Create poll|New checklist|Send( \d+)?|New Group|New post)$/;

/** They choose a chat themselves, and what was written waits for the next try. */
const withoutChat = /^New (Group|post)$/;

const submit = /^(Send|Done|Post)\b(?! as)/;

/** Fills in a form and sends it, or thinks better of it; what it did and what became of it has to agree. */
export async function useForm(walker: Walker, { text: title }: Spot): Promise<void> {
  const { page } = walker;
  const read = () => page.evaluate(readForm, title);
  const before = await read();
  if (!before || before.texts.length === 0) return;
  const place = withoutChat.test(title) ? { ...before, chat: "" } : before;
  const words: string[] = [];
  const isWhole = async () => {
    const filled = (await read())?.texts.join(" ") ?? "";
    return words.every((word) => filled.includes(word));
  };
  /** A call may cover it for a while. */
  const isOpen = async () => {
    const filled = await page.evaluate(allFields);
    return words.some((word) => filled.includes(word));
  };
  const findFields = () => walker.find("textarea, input:not([type=search])");
  for (const index of (await findFields()).keys()) {
    const spot = await standingStill(walker, async () => (await findFields())[index]);
    if (!spot) break;
    await page.mouse.click(spot.x, spot.y);
    await page.keyboard.press("End");
    const word = walker.words.next();
    await page.keyboard.insertText(word);
    const now = await read();
    if (now?.texts.some((text) => text.includes(word))) words.push(word);
    if (walker.random() < 0.2) await walker.disturb();
    // A new layout takes a moment.
    for (let waits = 0; waits < 50 && !(await isWhole()); waits++) await page.waitForTimeout(100);
  }
  walker.note(`  ${words.join(", ")} in "${title}" for ${place.chat}`);
  if (words.length === 0) return;
  if (!(await isWhole())) {
    const everywhere = `${await page.evaluate(allFields)}\n${await page.evaluate(leftForms)}`;
    if (!words.every((word) => everywhere.includes(word)))
      walker.fault(`The form "${title}" lost ${words.join(", ")}`);
    else walker.note("  something opens over it, or leads away");
    walker.words.filledIn(words, place, "unknown");
    return;
  }

  if (!withoutChat.test(title) && walker.random() < 0.3) {
    await interrupt(walker, title, place, words);
    return;
  }
  if (walker.random() < 0.2) {
    walker.words.filledIn(words, place, withoutChat.test(title) ? "unknown" : "cancelled");
    for (let tries = 0; tries < 20 && (await isOpen()); tries++) {
      await walker.giveUp();
      await page.waitForTimeout(300);
    }
    if (await isOpen()) walker.fault(`The form "${title}" can't be closed`);
    return;
  }
  const send = (await walker.find("button")).find((button) => submit.test(button.text));
  walker.words.filledIn(words, place, "unknown");
  if (!send) return;
  walker.note(`  taps "${send.text}"`);
  const files = /^Send/.test(title) ? Number(/\d+/.exec(title)?.[0] ?? 1) : 0;
  await walker.tap(send);
  if (walker.random() < 0.3) await walker.disturb();
  let gone = 0;
  for (let waits = 0; waits < 50; waits++) {
    gone = (await isOpen()) ? 0 : gone + 1;
    // Between two layouts it is gone for a moment.
    if (gone === 10) {
      walker.words.filledIn(words, place, "sent");
      if (files > 0) walker.words.sentThings("(Photo|Video|Document)", place, files);
      return;
    }
    await page.waitForTimeout(100);
  }
  walker.note("  it stays open");
}

/** Nobody aims at what still slides in: the click would reach the button below it. */
async function standingStill(walker: Walker, find: () => Promise<Spot | undefined>) {
  let spot = await find();
  for (let looks = 0; looks < 50; looks++) {
    const before = spot;
    await walker.page.waitForTimeout(30);
    spot = await find();
    if (spot?.x === before?.x && spot?.y === before?.y) break;
  }
  return spot;
}

/** The page ends in the middle: the form is there again with its chat. */
async function interrupt(
  walker: Walker,
  title: string,
  place: Form,
  words: readonly string[],
): Promise<void> {
  const { page } = walker;
  const isCrash = walker.random() < 0.5;
  walker.note(isCrash ? "  the library crashes" : "  loads the page anew");
  walker.words.filledIn(words, place, "unknown");
  await walker.reload({ isCrash });
  const read = () => page.evaluate(readForm, title);
  const isBack = async () => {
    const texts = (await read())?.texts.join(" ") ?? "";
    return words.every((word) => texts.includes(word));
  };
  // A chat that began in the old page is forgotten, and its form with it.
  const hasChat = () => page.locator("header h1", { hasText: place.chat }).count();
  for (let waits = 0; waits < 100 && !(await isBack()); waits++) await page.waitForTimeout(100);
  // One that was left earlier comes first.
  const isInLine = (await walker.find("h1")).some(({ text }) => text !== title && forms.test(text));
  if (!(await isBack()) && (await hasChat()) > 0 && !isInLine)
    walker.fault(`The form "${title}" came back without ${words.join(", ")}`);
}
