import type { Locator } from "playwright-core";
import type { Somebody } from "../program/Somebody.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { patienceFor } from "./patienceFor.ts";

type Inputs = readonly Locator[];

/** Somewhere in the program where people write to others. */
export interface WritingField {
  readonly name: string;
  /** Goes there. Gives what can be filled in. */
  readonly open: (mia: Somebody) => Promise<Inputs>;
  /** Finds again what was left there, if that isn't done in the same way. */
  readonly comeBack?: (mia: Somebody) => Promise<Inputs>;
  /** Sends what stands there; by default the Enter key does. */
  readonly send?: (mia: Somebody) => Promise<unknown>;
  /** It lies over the rest until its user is done with it, or else until they press Escape. */
  readonly covers?: "until sent" | "until left";
  /** What has to arrive beside the words. */
  readonly isWhole?: (message: ServerMessage) => boolean;
}

const button = ({ page }: Somebody, name: string | RegExp) =>
  page.getByRole("button", { name, exact: true }).last();
const textbox = ({ page }: Somebody, name: string) => page.getByRole("textbox", { name, exact: true }).last();
/** Of a sheet for long texts. */
const sheetText = ({ page }: Somebody) => page.locator("[data-modal]").getByRole("textbox").last();

const showChats = ({ page }: Somebody) =>
  page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();

async function openChat(mia: Somebody, title: string): Promise<Inputs> {
  await showChats(mia);
  await mia.open(title);
  return [mia.field];
}

const chat = (name: string, title: string): WritingField => ({
  name,
  open: (mia) => openChat(mia, title),
});

/** What is filled in for a chat, and is there again with it. */
const form = (
  name: string,
  title: string,
  begin: (mia: Somebody) => Promise<unknown>,
  labels: readonly string[],
): WritingField => {
  const inputs = (mia: Somebody) => labels.map((label) => textbox(mia, label));
  return {
    name,
    covers: "until sent",
    open: async (mia) => {
      await openChat(mia, title);
      await begin(mia);
      return inputs(mia);
    },
    comeBack: async (mia) => {
      const [first] = inputs(mia);
      // The page may show the chat again by itself, and the form over everything.
      const goThere = () => mia.row(title).click();
      await first!.waitFor({ timeout: patienceFor(2000) }).catch(() => goThere().catch(() => {}));
      return inputs(mia);
    },
    send: (mia) => button(mia, /^Send( \d+)?$/).click(),
  };
};

const fromPanel = (name: string) => async (mia: Somebody) => {
  await button(mia, "More").click();
  await button(mia, name).click();
};

/** A sheet that is opened from a post in a forum. */
const sheetOfPost = (
  name: string,
  begin: (post: Locator, mia: Somebody) => Promise<unknown>,
  topic: string,
  text: string,
  submit: string,
): WritingField => ({
  name,
  covers: "until sent",
  open: async (mia) => {
    await openFeed(mia, topic);
    // Its answers quote it.
    const hasNot = mia.page.getByRole("button").filter({ hasText: text });
    await begin(mia.page.getByRole("article").filter({ hasText: text, hasNot }).last(), mia);
    return [sheetText(mia)];
  },
  send: (mia) => button(mia, submit).click(),
});

async function openFeed(mia: Somebody, topic: string): Promise<void> {
  await openChat(mia, "Town forum");
  await button(mia, "All topics").click();
  await mia.page.getByRole("tab", { name: topic }).click();
}

/** `picture` is what gets a caption. */
export const writingFields = (picture: Buffer): readonly WritingField[] => [
  chat("a private chat", "Ana Lima"),
  chat("a group", "Small group"),
  chat("a large group", "Big club"),
  chat("a forum", "Town forum"),
  chat("a channel of one's own", "Mia's garden"),
  {
    name: "a topic",
    open: async (mia) => {
      await showChats(mia);
      await mia.openTopic("Town forum", "Short topic");
      return [mia.field];
    },
  },
  {
    name: "the new text of a message",
    open: async (mia) => {
      await openChat(mia, "Bob Bauer");
      await mia.choose("Our plan", "Edit");
      return [mia.field];
    },
    comeBack: async (mia) => {
      await openChat(mia, "Bob Bauer");
      const isBack = mia.page.getByText("Edit Message: ").waitFor({ timeout: patienceFor(1000) });
      await isBack.catch(() => mia.choose("Our plan", "Edit"));
      return [mia.field];
    },
  },
  {
    name: "an answer",
    open: async (mia) => {
      await openChat(mia, "Choir");
      await mia.choose("Who sings?", "Quote");
      return [mia.field];
    },
    comeBack: (mia) => openChat(mia, "Choir"),
    isWhole: ({ replyTo }) => replyTo !== undefined,
  },
  {
    name: "a formatted text",
    covers: "until sent",
    open: async (mia) => {
      await openChat(mia, "Band");
      await fromPanel("Rich text")(mia);
      await button(mia, "Bold").click();
      return [sheetText(mia)];
    },
    comeBack: (mia) => openChat(mia, "Band"),
    isWhole: ({ entities }) => entities?.some(({ _ }) => _ === "messageEntityBold") ?? false,
  },
  {
    name: "a comment",
    covers: "until left",
    open: async (mia) => {
      await openChat(mia, "Daily");
      await button(mia, /comments?$/).click();
      return [textbox(mia, "Be kind")];
    },
    // Nothing goes out before the other comments are here: without a line, it stays.
    send: async (mia) => {
      const field = textbox(mia, "Be kind");
      const until = performance.now() + patienceFor(3000);
      while ((await field.inputValue()) !== "" && performance.now() < until) await field.press("Enter");
    },
  },
  {
    name: "the answer to a story",
    covers: "until left",
    open: async (mia) => {
      await button(mia, "Moments").click();
      await button(mia, "Ana Lima").click();
      return [textbox(mia, "Reply to Ana Lima…")];
    },
  },
  {
    name: "a new post",
    covers: "until left",
    open: async (mia) => {
      await button(mia, "Moments").click();
      await button(mia, "New post").click();
      return [textbox(mia, "Share something…")];
    },
    send: (mia) => button(mia, "Post").click(),
  },
  {
    name: "a post in a topic",
    covers: "until sent",
    open: async (mia) => {
      await openFeed(mia, "Long topic");
      // What was begun stands there already.
      await button(mia, /^(Write a post…$|k\d)/).click();
      return [sheetText(mia)];
    },
    send: (mia) => button(mia, "Post").click(),
  },
  sheetOfPost(
    "an answer to a post",
    async (post, mia) => {
      await post.getByRole("button", { name: /comments?$/ }).click();
      await button(mia, "Be kind").click();
    },
    "General",
    "General 4",
    "Post",
  ),
  sheetOfPost(
    "the new text of a post",
    async (post, mia) => {
      await post.getByRole("button", { name: "More" }).click();
      await mia.page.getByRole("menuitem", { name: "Edit" }).click();
    },
    "Short topic",
    "Our plan",
    "Edit",
  ),
  form("a poll", "Chess", fromPanel("Poll"), ["Enter a question", "Option 1", "Option 2"]),
  form("a checklist", "Bakery", fromPanel("Checklist"), ["Checklist title", "Task 1"]),
  form("a caption", "Garden club", ({ bubbles }) => drop(bubbles.last(), picture), ["Add description..."]),
];

const drop = (on: Locator, picture: Buffer) =>
  on.evaluate((row, bytes) => {
    const dataTransfer = new DataTransfer();
    const content = Uint8Array.from(atob(bytes), (letter) => letter.charCodeAt(0));
    dataTransfer.items.add(new File([content], "cake.jpg", { type: "image/jpeg" }));
    for (const type of ["dragover", "drop"])
      row.dispatchEvent(new DragEvent(type, { bubbles: true, cancelable: true, dataTransfer }));
  }, picture.toString("base64"));
