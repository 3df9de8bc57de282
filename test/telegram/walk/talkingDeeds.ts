import type { Locator } from "playwright-core";
import type { Action } from "./Action.ts";
import { lineTroubles } from "./lineTroubles.ts";
import { patienceFor } from "./patienceFor.ts";
import { nothingThere } from "./press.ts";
import type { Talker } from "./Talker.ts";

const patience = () => ({ timeout: patienceFor(4000) });
const isHere = ({ here }: Talker) => here !== undefined;

interface ShownWord {
  readonly words: string;
  readonly bubble: Locator;
}

/** One of the last messages, rather a new one; without a wish by anybody. */
async function someMessage(talker: Talker, isOwn?: boolean): Promise<ShownWord | undefined> {
  const { messages } = await talker.shown();
  const { me } = talker.end.account;
  const fitting = messages.filter(
    ({ words }) => words && (isOwn === undefined || words.includes(`${me}.`) === isOwn),
  );
  if (fitting.length === 0) return undefined;
  const { words } = talker.pick(fitting.slice(-5));
  const { bubbles, page } = talker.end.user;
  return { words, bubble: bubbles.and(page.getByLabel(words.split(" ")[0]!)).last() };
}

/** Takes something from the menu of a message. */
async function choose(talker: Talker, { words, bubble }: ShownWord, action: string): Promise<boolean> {
  const { page } = talker.end.user;
  await bubble
    .getByText(words.split(" ").at(-1)!)
    .last()
    .click({ button: "right", ...patience() });
  const item = page.getByRole("menuitem", { name: action, exact: true });
  await page.getByRole("menuitem").first().waitFor(patience());
  const isThere = (await item.count()) > 0;
  if (isThere) await item.click(patience());
  else await page.keyboard.press("Escape");
  return isThere;
}

async function write(talker: Talker): Promise<string> {
  const words = talker.newWords();
  const { field } = talker.end.user;
  await field.fill(words, patience());
  await field.press("Enter", patience());
  return words;
}

/** What one does with a message. */
const withMessage =
  (isOwn: boolean | undefined, action: string, goOn: (talker: Talker) => Promise<string | undefined>) =>
  async (talker: Talker) => {
    const message = await someMessage(talker, isOwn);
    if (!message || !(await choose(talker, message, action))) return nothingThere;
    return `${message.words} ${(await goOn(talker)) ?? ""}`;
  };

export const talkingDeeds: readonly Action<Talker>[] = [
  {
    name: "opens",
    often: 4,
    act: async (talker) => {
      const chat = talker.pick(talker.chats);
      await talker.open(chat);
      return talker.nameOf(chat);
    },
  },
  { name: "writes", often: 10, when: isHere, act: write },
  { name: "answers", often: 4, when: isHere, act: withMessage(undefined, "Quote", write) },
  { name: "edits", often: 4, when: isHere, act: withMessage(true, "Edit", write) },
  {
    name: "deletes",
    often: 4,
    when: isHere,
    act: withMessage(undefined, "Delete", async (talker) => {
      const dialog = talker.end.user.page.getByRole("alertdialog");
      const forAll = dialog.getByText("For everyone");
      const button = dialog.getByRole("button", { name: "Delete" });
      await dialog.waitFor(patience());
      // What others wrote in a group can only be reported.
      if ((await button.count()) === 0) {
        await talker.end.user.page.keyboard.press("Escape");
        return "in vain";
      }
      const isForOne = talker.random() < 0.3 && (await forAll.count()) > 0;
      if (isForOne) await forAll.click(patience());
      await button.click(patience());
      return isForOne ? "for themselves" : "";
    }),
  },
  {
    name: "reacts",
    often: 4,
    when: isHere,
    act: async (talker) => {
      const message = await someMessage(talker);
      if (!message) return nothingThere;
      const { page } = talker.end.user;
      await message.bubble
        .getByText(message.words.split(" ").at(-1)!)
        .last()
        .click({ button: "right", ...patience() });
      await page.getByRole("menuitem").first().waitFor(patience());
      const emoji = talker.pick(["👍", "🔥"]);
      await page.getByRole("menu").getByText(emoji).first().click(patience());
      return `to ${message.words} with ${emoji}`;
    },
  },
  { name: "pins", when: isHere, act: withMessage(undefined, "Pin", async () => undefined) },
  { name: "unpins", when: isHere, act: withMessage(undefined, "Unpin", async () => undefined) },
  {
    name: "forwards",
    when: isHere,
    act: withMessage(undefined, "Forward", async (talker) => {
      const to = talker.pick(talker.chats);
      const { page } = talker.end.user;
      await page
        .getByRole("main")
        .getByRole("option", { name: talker.nameOf(to) })
        .last()
        .click(patience());
      talker.here = to;
      return `to ${talker.nameOf(to)}`;
    }),
  },
  {
    name: "sends a photo",
    often: 2,
    when: isHere,
    act: async (talker) => {
      const { page } = talker.end.user;
      const [chooser] = await Promise.all([
        page.waitForEvent("filechooser", patience()),
        page.getByTitle("Image", { exact: true }).last().click(patience()),
      ]);
      const file = (name: string) => ({ name, mimeType: "image/jpeg", buffer: talker.picture });
      await chooser.setFiles(talker.pick([["one.jpg"], ["one.jpg", "two.jpg"]]).map(file));
      const words = talker.newWords();
      await page.getByRole("textbox", { name: "Add description..." }).fill(words, patience());
      await page.getByRole("button", { name: /^Send/ }).last().click(patience());
      return words;
    },
  },
  {
    name: "begins to write",
    often: 2,
    when: isHere,
    act: async (talker) => {
      const words = talker.newWords();
      await talker.end.user.field.fill(words, patience());
      return words;
    },
  },
  {
    name: "scrolls",
    when: isHere,
    act: async (talker) => {
      const pixels = talker.pick([-900, -300, 300, 900]);
      await talker.end.user.scroll(pixels);
      return String(pixels);
    },
  },
  {
    name: "leaves the window",
    when: ({ isAway }) => !isAway,
    act: async (talker) => {
      await talker.end.user.turnTo(false);
      talker.isAway = true;
      return undefined;
    },
  },
  {
    name: "loads the page anew",
    act: async (talker) => {
      const { page } = talker.end.user;
      await page.reload();
      await talker.end.user.comeIn();
      talker.here = undefined;
      return undefined;
    },
  },
  ...lineTroubles<Talker>(),
];
