import type { ServerMessage } from "../world/ServerMessage.ts";
import type { Action } from "./Action.ts";
import { missingAtEnd } from "./missingAtEnd.ts";
import { messagesIn, nameOf } from "./Place.ts";
import { nothingThere, press } from "./press.ts";
import type { ReadingWalk } from "./ReadingWalk.ts";
import { readShownPage } from "./shownPage.ts";
import { openListed } from "./sorting.ts";

const isHere = (walk: ReadingWalk) => walk.here !== undefined;
const hasMessages = (walk: ReadingWalk) => isHere(walk) || walk.open === "moments";
const mayWrite = ({ here }: ReadingWalk) => here !== undefined && !here.chat.isBroadcast;

async function scroll(walk: ReadingWalk, pixels: number): Promise<string> {
  const times = walk.upTo(6);
  for (let done = 0; done < times; done++) {
    await walk.mia.scroll(pixels);
    await walk.mia.page.waitForTimeout(walk.pick([0, 30, 100]));
  }
  await finishAtEnd(walk);
  return String(times);
}

/** Mia's own hand may have moved past everything to the newest message, also past what no frame showed. */
async function finishAtEnd({ mia, here, read }: ReadingWalk): Promise<void> {
  const { isAtEnd } = await mia.page.evaluate(readShownPage);
  if (here && isAtEnd) read.finish(here);
}

async function drawnWords({ mia }: ReadingWalk): Promise<readonly string[]> {
  return (await mia.page.evaluate(readShownPage)).messages.map(({ words }) => words);
}

/** More is drawn than what fits on the screen. */
async function isInSight({ mia }: ReadingWalk, words: string): Promise<boolean> {
  const bubble = mia.bubbles.and(mia.page.getByLabel(words)).last();
  const box = (await bubble.count()) > 0 ? await bubble.boundingBox() : null;
  return box !== null && box.y + box.height > 0 && box.y < mia.page.viewportSize()!.height;
}

/** One of those on the screen. */
async function seenMessage(walk: ReadingWalk, isOwn: boolean): Promise<ServerMessage | undefined> {
  const drawn = await drawnWords(walk);
  const { me } = walk.town.account;
  const all = messagesIn(walk.here!).filter(
    ({ text, from }) => text && (from === me) === isOwn && drawn.includes(text),
  );
  return all.length > 0 ? walk.pick(all) : undefined;
}

/** Mia goes to the newest message in some way, and has done with all others. */
async function goToNewest(walk: ReadingWalk, go: () => Promise<string>): Promise<string> {
  const way = await go();
  if (way === nothingThere) return way;
  walk.read.finish(walk.here!);
  const found = walk.night ? [] : await walk.settle(() => missingAtEnd(walk));
  if (found.length > 0) throw new Error(found.join(", "));
  return way;
}

/** How far down it begins, in heights of the view. */
function screensAhead(bubble: Element): number {
  const view = bubble.closest("section")!.getBoundingClientRect();
  return (bubble.getBoundingClientRect().top - view.top) / view.height;
}

/** The button leads to the first unread message, or to the newest if that isn't far. */
async function goToNew(walk: ReadingWalk): Promise<string> {
  const { town, chat, thread } = walk.here!;
  const { page } = walk.mia;
  const go = () => press(page.getByRole("button", { name: /new messages?$/ }));
  const [first] = town.account.unreadIn(chat, chat.topics.get(thread ?? 0)).filter(({ text }) => text);
  const bubble = first && walk.mia.bubbles.and(page.getByLabel(first.text)).last();
  const isDrawn = bubble && (await bubble.count()) > 0;
  const screens = isDrawn ? await bubble.evaluate(screensAhead) : Number.POSITIVE_INFINITY;
  if (screens >= 0 && screens < 1.3) return goToNewest(walk, go);
  const way = await go();
  if (way === nothingThere || walk.night || !first) return way;
  if (screens >= 0 && screens < 1.7) walk.read.finish(walk.here!);
  else if ((await walk.settle(async () => ((await isInSight(walk, first.text)) ? [] : [""]))).length > 0)
    throw new Error(`${first.text} is the first unread message, and not in view`);
  return way;
}

/** Opens the menu of a message and takes something from it. Others may quote the message. */
async function choose({ mia: { page } }: ReadingWalk, words: string, action: string): Promise<void> {
  const message = page.getByRole("article", { name: words }).last();
  await message.getByText(words).last().click({ button: "right", timeout: 10_000 });
  await page.getByRole("menuitem", { name: action }).click();
}

export async function changeAccount(walk: ReadingWalk): Promise<string> {
  const next = walk.towns.find((town) => town !== walk.town)!;
  await walk.mia.changeAccount(walk.town.user, next.user);
  walk.town = next;
  walk.open = null;
  walk.folderId = undefined;
  return next.user;
}

/** What Mia does. */
export const deeds: readonly Action[] = [
  {
    name: "opens a chat",
    often: 6,
    act: async (walk) => {
      // Topics are only on the server.
      const place = walk.pick(
        walk.town.places.filter(({ post, thread }) => !post && !(thread && walk.night)),
      );
      const { page } = walk.mia;
      const name = nameOf(walk.town.account, place.chat);
      if (!(await openListed(walk, name))) return `${name} isn't there yet`;
      if (place.thread) {
        // Nobody finds the button at once, and what is before them until then is read.
        await page.waitForTimeout(300);
        await page.getByRole("button", { name: "Topics", exact: true }).click();
        walk.open = "topics";
        if (walk.random() < 0.3) return "topics";
        await page.getByRole("main").getByRole("option", { name: place.name }).click();
        await page.getByRole("heading", { name: place.name, level: 1 }).last().waitFor();
      }
      walk.open = place;
      return place.name;
    },
  },
  { name: "changes the account", act: changeAccount },
  {
    name: "opens Moments",
    often: 2,
    act: async (walk) => {
      const { page } = walk.mia;
      await page.getByRole("navigation").getByRole("button", { name: "Moments" }).click();
      await page.getByRole("button", { name: /^Friends' Moments/ }).click();
      walk.open = "moments";
      return undefined;
    },
  },
  {
    name: "shows new posts",
    when: ({ open }) => open === "moments",
    act: (walk) => press(walk.mia.page.getByRole("main").getByRole("button", { name: /new posts?$/ })),
  },
  {
    name: "opens comments",
    often: 5,
    when: ({ open }) => open === "moments",
    act: async (walk) => {
      const { page } = walk.mia;
      const drawn = await drawnWords(walk);
      const place = walk.town.places.find(({ post }) => post && drawn.includes(post.text));
      if (!place) return undefined;
      await walk.mia
        .bubble(place.post!.text)
        .getByRole("button", { name: /comments?$/ })
        .first()
        .click();
      await page.getByRole("heading", { name: "Details", level: 1 }).last().waitFor();
      walk.open = place;
      return place.name;
    },
  },
  {
    name: "shows new comments",
    often: 3,
    when: ({ open }) => typeof open === "object" && open?.post !== undefined,
    act: async ({ mia: { page } }) =>
      press(page.getByRole("main").getByRole("button", { name: /new messages?$/ })),
  },
  {
    name: "finds a message by its words",
    often: 4,
    when: ({ night }) => !night,
    act: async (walk) => {
      const place = walk.pick(walk.town.places.filter(({ post, thread }) => !post && !thread));
      const { text } = walk.pick(messagesIn(place).filter((message) => message.text));
      walk.folderId = undefined;
      await walk.mia.find(text, place.name);
      walk.open = place;
      const missing = await walk.settle(async () => ((await isInSight(walk, text)) ? [] : [text]));
      if (missing.length > 0) throw new Error(`${text} isn't there after a jump to it`);
      return `${text} in ${place.name}`;
    },
  },
  {
    name: "reads for long",
    often: 2,
    when: hasMessages,
    act: async (walk) => {
      const isUp = walk.random() < 0.6;
      for (let turns = 0; turns < 40; turns++) {
        await walk.mia.scroll(isUp ? -900 : 900);
        await walk.mia.page.waitForTimeout(40);
      }
      await finishAtEnd(walk);
      return isUp ? "up" : "down";
    },
  },
  { name: "scrolls up", often: 6, when: hasMessages, act: (walk) => scroll(walk, -700) },
  { name: "scrolls down", often: 6, when: hasMessages, act: (walk) => scroll(walk, 700) },
  {
    name: "goes to the newest",
    when: isHere,
    act: (walk) =>
      goToNewest(walk, () => press(walk.mia.page.getByRole("button", { name: "Go to the newest messages" }))),
  },
  {
    name: "presses End",
    when: isHere,
    act: (walk) => goToNewest(walk, () => walk.mia.pressInMessages("End").then(() => "")),
  },
  {
    name: "pulls the scrollbar to its end",
    when: isHere,
    act: async (walk) => {
      const { isAtEnd } = await walk.mia.page.evaluate(readShownPage);
      return isAtEnd ? nothingThere : goToNewest(walk, () => walk.mia.pullToEnd().then(() => ""));
    },
  },
  {
    name: "turns pages",
    often: 4,
    when: hasMessages,
    act: async (walk) => {
      const key = walk.pick(["PageUp", "PageDown"]);
      const times = walk.upTo(6);
      for (let done = 0; done < times; done++) {
        await walk.mia.pressInMessages(key);
        await walk.mia.page.waitForTimeout(walk.pick([0, 100, 400]));
      }
      await walk.mia.page.waitForTimeout(300);
      await finishAtEnd(walk);
      return `${key} ${times}`;
    },
  },
  {
    name: "goes to what is new",
    often: 2,
    when: isHere,
    act: goToNew,
  },
  {
    name: "follows a quote",
    often: 3,
    when: isHere,
    act: async (walk) => {
      const quotes = walk.mia.page.locator("main article button[data-aside]:enabled:visible");
      return press(quotes.nth(Math.floor(walk.random() * (await quotes.count()))));
    },
  },
  {
    name: "goes to what is pinned",
    when: isHere,
    act: (walk) => {
      const bar = walk.mia.page.getByRole("region", { name: "Pinned Messages" });
      return press(bar.getByRole("button").first());
    },
  },
  {
    name: "sends",
    often: 2,
    when: mayWrite,
    act: async (walk) => {
      const words = walk.newWords();
      return goToNewest(walk, () => walk.mia.send(words).then(() => words));
    },
  },
  {
    name: "edits",
    when: mayWrite,
    act: async (walk) => {
      const message = await seenMessage(walk, true);
      if (!message) return undefined;
      const before = message.text;
      await choose(walk, before, "Edit");
      const words = walk.newWords();
      await walk.mia.send(words);
      return `${before} to ${words}`;
    },
  },
  {
    name: "deletes",
    when: mayWrite,
    act: async (walk) => {
      const message = await seenMessage(walk, true);
      if (!message) return undefined;
      await choose(walk, message.text, "Delete");
      await walk.mia.page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
      return message.text;
    },
  },
  {
    name: "answers",
    when: mayWrite,
    act: async (walk) => {
      const message = await seenMessage(walk, false);
      if (!message) return undefined;
      await choose(walk, message.text, "Quote");
      const words = walk.newWords();
      return goToNewest(walk, () => walk.mia.send(words).then(() => `${message.text} with ${words}`));
    },
  },
  {
    name: "turns the screen",
    act: async ({ mia: { page }, pick }) => {
      const usual = page.viewportSize()!;
      await page.setViewportSize({ width: 390, height: 844 });
      await page.waitForTimeout(pick([0, 300, 1500]));
      await page.setViewportSize(usual);
      await page.getByRole("main").waitFor();
      return undefined;
    },
  },
];
