import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import { turnWheel } from "../support/turnWheel.ts";
import type { Handles } from "./screenPage.tsx";

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openTestPage("test/chat/screen.html", { viewport: { width: 400, height: 800 } });
});

afterEach(() => page.evaluate(() => handles.close()));

async function reload(): Promise<void> {
  await page.reload();
  await page.waitForFunction(() => "handles" in window);
}

async function open(title: string): Promise<void> {
  await page.evaluate((name) => handles.open(name), title);
  await page.waitForFunction(() => handles.scroller()?.querySelector("[data-bubble-row]"));
  await page.evaluate(() => handles.stood());
}

/** The newest one alone stands there before history comes. */
async function severalMessages(): Promise<void> {
  await page.waitForFunction(
    () => (handles.scroller()?.querySelectorAll("[data-bubble-row]").length ?? 0) > 5,
  );
  await page.evaluate(() => handles.stood());
}

const distanceToEnd = () =>
  page.evaluate(() => {
    const { scrollHeight, clientHeight, scrollTop } = handles.scroller()!;
    return scrollHeight - clientHeight - scrollTop;
  });

/** The upper edge of a text, as a share of the transcript's height. */
const placeOf = (text: string) =>
  page
    .getByText(text)
    .first()
    .evaluate((element) => {
      const view = handles.scroller()!.getBoundingClientRect();
      return (element.getBoundingClientRect().top - view.top) / view.height;
    });

/** Scrolls as a reader does and waits until everything stands. */
async function wheel(pixels: number): Promise<void> {
  await page.mouse.move(200, 400);
  await turnWheel(page, pixels);
  await page.evaluate(() => handles.stood());
}

/** The user comes to the window, or leaves it. */
const turnTo = (isHere: boolean) =>
  page.evaluate((hasFocus) => {
    document.hasFocus = () => hasFocus;
    window.dispatchEvent(new Event(hasFocus ? "focus" : "blur"));
  }, isHere);

/** How much is unread once Telegram has heard of what was on screen, and the chat's button says the same. */
async function unreadIn(title: string): Promise<number> {
  let left = 0;
  const button = () =>
    page.getByRole("button", { name: `${left.toLocaleString("en")} new messages`, exact: true });
  await expect
    .poll(async () => {
      left = Number(await page.evaluate((name) => handles.unreadCount(name), title));
      return button().count();
    })
    .toBe(1);
  return left;
}

/** The first message that begins in the view, and where. */
const reading = () =>
  page.evaluate(() => {
    const scroller = handles.scroller()!;
    const origin = scroller.getBoundingClientRect().top;
    for (const row of scroller.querySelectorAll("[data-bubble-row]")) {
      const top = row.getBoundingClientRect().top - origin;
      if (top >= 0) return { text: row.textContent, top };
    }
    return undefined;
  });

it("opens at the first unread message, and otherwise at the newest", async () => {
  await open("Canal Street 14");
  // The divider keeps 8 px of its own above its text.
  expect(await placeOf("New messages below")).toBeCloseTo(0.13, 1);
  await page.evaluate(() => handles.close());
  await open("Scrapbook");
  expect(await distanceToEnd()).toBeLessThan(1);
});

describe("while the history around the first unread message is slow to come", () => {
  let unread: unknown;
  const unreadCount = () => page.evaluate(() => handles.unreadCount("Canal Street 14"));

  beforeEach(async () => {
    await reload();
    await page.evaluate(() => handles.holdHistory());
    unread = await unreadCount();
    await open("Canal Street 14");
    await severalMessages();
    expect(await distanceToEnd()).toBeLessThan(1);
  });
  afterAll(reload);

  it("shows the newest ones, and goes there later", async () => {
    await page.evaluate(() => handles.releaseHistory());
    await page.getByText("New messages below").waitFor();
    expect(await placeOf("New messages below")).toBeCloseTo(0.13, 1);
    await expect.poll(unreadCount).toBeLessThan(unread as number);
    expect(await unreadCount()).toBeGreaterThan((unread as number) - 12);
  });

  it("leaves a reader alone who has begun to read elsewhere", async () => {
    await wheel(-300);
    const before = await reading();
    await page.evaluate(() => handles.releaseHistory());
    await page.waitForTimeout(500);
    expect((await reading())?.text).toBe(before?.text);
    await wheel(5000);
    expect(await unreadCount()).toBe(unread);
  });
});

it("marks messages read only while somebody is there to see them", async () => {
  await open("Ana Ferreira");
  const unread = () => page.evaluate(() => handles.unreadCount("Ana Ferreira"));
  await expect.poll(unread).toBe(0);
  const receive = () => page.evaluate(() => handles.storm("Ana Ferreira", ["updateNewMessage"], 3));

  await turnTo(false);
  await receive();
  await page.evaluate(() => handles.stood());
  expect(await distanceToEnd()).toBeLessThan(1);
  expect(await unread()).toBe(3);
  await turnTo(true);
  await expect.poll(unread).toBe(0);

  // Another page lies over the chat.
  await page.evaluate(() => handles.openBroken());
  await page.getByText("This page can't be shown").waitFor();
  await page.waitForFunction(() => !handles.scroller()?.checkVisibility());
  await receive();
  await page.waitForTimeout(300);
  expect(await unread()).toBe(3);
  await page.evaluate(() => handles.close());
  await expect.poll(unread).toBe(0);
});

it("returns to where the reader left the chat", async () => {
  await open("Ben Okafor");
  for (let turn = 0; turn < 8; turn++) await wheel(-700);
  const before = await reading();
  await page.evaluate(() => handles.close());
  await open("Ana Ferreira");
  await page.evaluate(() => handles.close());
  await open("Ben Okafor");
  const after = await reading();
  expect(after?.text).toBe(before?.text);
  expect(Math.abs(after!.top - before!.top)).toBeLessThanOrEqual(1);
});

it("follows a new message only when the reader is at the end", async () => {
  await open("Ana Ferreira");
  await page.evaluate(() => handles.storm("Ana Ferreira", ["updateNewMessage"]));
  const unread = () => page.evaluate(() => handles.unreadCount("Ana Ferreira"));
  await expect.poll(unread).toBe(0);
  expect(await distanceToEnd()).toBeLessThan(1);

  await wheel(-900);
  const before = await reading();
  await page.evaluate(() => handles.storm("Ana Ferreira", ["updateNewMessage"], 2));
  await page.getByText("2 new messages").waitFor();
  const after = await reading();
  expect(after?.text).toBe(before?.text);
  expect(Math.abs(after!.top - before!.top)).toBeLessThanOrEqual(1);
  await page.getByRole("button", { name: /new message/ }).click();
  await expect.poll(distanceToEnd).toBeLessThan(1);
});

it("loads older pages under the reader's hand, and finds the way back", async () => {
  await open("Karin Lindqvist");
  const height = () => page.evaluate(() => handles.scroller()!.scrollHeight);
  const first = await height();
  for (let turn = 0; turn < 8; turn++) await wheel(-2500);
  expect(await height()).toBeGreaterThan(first + 5000);
  await page.getByRole("button", { name: "Go to the newest messages" }).click();
  await expect.poll(distanceToEnd).toBeLessThan(1);
});

it("goes on to newer messages where the first window ends", async () => {
  await open("Canal Street 14");
  const height = () => page.evaluate(() => handles.scroller()!.scrollHeight);
  const first = await height();
  for (let turn = 0; turn < 16; turn++) await wheel(500);
  expect(await height()).toBeGreaterThan(first + 3000);
  expect(await unreadIn("Canal Street 14")).toBeLessThan(1284 - 50);
  // What was in view is read, and what lies below isn't.
  const { read, unread } = await page.evaluate(() => handles.readTo("Canal Street 14"));
  expect(await placeOf(read)).toBeLessThan(1);
  const below = page.getByText(unread);
  if (await below.count()) expect(await placeOf(unread)).toBeGreaterThan(0.85);
});

describe("with the keyboard alone", () => {
  /** What has the keyboard, as a screen reader names it. */
  const active = () =>
    page.evaluate(() => {
      const element = document.activeElement!;
      return `${element.localName} ${element.getAttribute("aria-label") ?? ""}`;
    });
  const composer = () => page.locator("[contenteditable=true]");
  const press = (key: string) => page.keyboard.press(key);
  const arrive = async (fits: RegExp, key: string) => {
    for (let turn = 0; turn < 12 && !fits.test(await active()); turn++) await press(key);
    expect(await active()).toMatch(fits);
  };

  beforeEach(async () => {
    await open("Oscar Nyström");
    await severalMessages();
    await composer().focus();
    await arrive(/^article/, "Shift+Tab");
  });

  it("one reaches the messages from the composer, walks through them and comes back", async () => {
    const newest = await active();
    expect(newest).toMatch(/^article (Me|Oscar Nyström), .*\d\d:\d\d, ./);
    const seen = new Set([newest]);
    for (let turn = 0; turn < 60; turn++) {
      await press("ArrowUp");
      seen.add(await active());
      const isSeen = await page.evaluate(() => {
        const { top, bottom } = document.activeElement!.getBoundingClientRect();
        const view = handles.scroller()!.getBoundingClientRect();
        return top < view.bottom && bottom > view.top;
      });
      expect(isSeen).toBe(true);
    }
    expect(seen.size).toBeGreaterThan(40);
    expect([...seen].filter((label) => !label.startsWith("article"))).toEqual([]);
    await press("End");
    expect(await active()).toBe(newest);
    await arrive(/^div Message/, "Tab");
  });

  it("the key after Tab counts, also when the browser is busy", async () => {
    await page.evaluate(() => {
      const { setTimeout } = window;
      window.setTimeout = ((run: () => void, ms = 0) => setTimeout(run, ms + 1000)) as typeof setTimeout;
    });
    await composer().focus();
    await arrive(/^article/, "Shift+Tab");
    const newest = await active();
    await press("ArrowUp");
    expect(await active()).toMatch(/^article/);
    expect(await active()).not.toBe(newest);
    await reload();
  });

  it("the menu of a message gives the keyboard back, also when the message is gone", async () => {
    await press("End");
    await press("ArrowUp");
    const before = await active();
    const menu = page.getByRole("menu").first();
    for (const key of ["Shift+F10", "ContextMenu"]) {
      await press(key);
      await menu.waitFor();
      const walked: string[] = [];
      for (const move of ["Home", "ArrowRight", "ArrowLeft", "ArrowDown", "ArrowUp"]) {
        await press(move);
        walked.push(await page.evaluate(() => document.activeElement!.textContent!));
      }
      // One on and back, a row down and back.
      expect(new Set(walked).size).toBe(3);
      expect([walked[2], walked[4]]).toEqual([walked[0], walked[0]]);
      await press("Escape");
      await menu.waitFor({ state: "detached" });
      expect(await active()).toBe(before);
    }
    await page.evaluate(() => handles.deleteLast("Oscar Nyström", 1));
    await expect.poll(active).not.toBe(before);
    expect(await active()).toMatch(/^article/);
    // Out of reach, the transcript itself has it, and leads back to what is in view.
    await wheel(-9000);
    expect(await active()).toBe("section Oscar Nyström");
    await press("ArrowDown");
    expect(await active()).toMatch(/^article/);
  });

  it("the button that led to the newest messages gives it to them", async () => {
    await wheel(-3000);
    const button = page.getByRole("button", { name: "Go to the newest messages" });
    await button.focus();
    await press("Enter");
    await button.waitFor({ state: "detached" });
    expect(await active()).toBe("section Oscar Nyström");
  });
});

it("the menu of a message that is being sent offers everything once it has arrived", async () => {
  await open("Oscar Nyström");
  await page.evaluate(() => handles.sendSlowly(3000));
  await page.getByRole("textbox").last().fill("On my way");
  await page.keyboard.press("Enter");
  const message = page.locator("[data-bubble-row]", { hasText: "On my way" });
  await message.getByText("On my way").click({ button: "right" });
  const actions = () => page.getByRole("menuitem").allInnerTexts();
  await expect.poll(actions).toEqual(["Copy", "Delete"]);
  await page.keyboard.press("ArrowRight");
  await expect.poll(actions).toContain("Edit");
  await page.evaluate(() => handles.sendSlowly(0));
  // The keyboard is still in the menu.
  await page.keyboard.press("Home");
  await page.keyboard.press("End");
  await page.keyboard.press("Enter");
  await page.getByRole("alertdialog").getByRole("button", { name: "Delete", exact: true }).click();
  await message.waitFor({ state: "detached" });
});

it("a message that arrives while one is asked whether to delete it is deleted for everybody", async () => {
  await open("Oscar Nyström");
  await page.evaluate(() => handles.sendSlowly(3000));
  await page.getByRole("textbox").last().fill("Not for you");
  await page.keyboard.press("Enter");
  const message = page.getByRole("article", { name: /Not for you/ });
  await message.getByText("Not for you").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).click();
  const question = page.getByRole("alertdialog");
  await question.waitFor();
  expect(await message.getAttribute("aria-label")).toMatch(/being sent$/);
  await expect.poll(() => message.getAttribute("aria-label")).not.toMatch(/being sent$/);
  await page.evaluate(() => handles.sendSlowly(0));
  await question.getByRole("button", { name: "Delete", exact: true }).click();
  await message.waitFor({ state: "detached" });
  const asked = await page.evaluate(() =>
    handles.library.sent.findLast((request) => request["@type"] === "deleteMessages"),
  );
  expect(asked).toMatchObject({ revoke: true });
});

it("does on Enter what a tap on the message does", async () => {
  await open("Scrapbook");
  const spoiler = page.getByRole("button", { name: "Spoiler" });
  for (let turn = 0; turn < 30 && !(await spoiler.count()); turn++) await wheel(-600);
  const message = page.getByRole("article").filter({ has: spoiler });
  expect(await message.getAttribute("aria-label")).toMatch(/•••$/);
  const element = await message.elementHandle();
  await element!.focus();
  await page.keyboard.press("Enter");
  await spoiler.waitFor({ state: "detached" });
});

it("goes on in the new group when a group becomes another one, with what was being written", async () => {
  await open("Lindqvists");
  const messages = page.locator("[data-bubble-row]");
  await messages.first().waitFor();
  const field = page.locator("[contenteditable=true]");
  await field.fill("And the tent?");
  await page.evaluate(() => handles.upgrade("Lindqvists"));
  // The new group has a history of its own.
  await expect.poll(() => messages.count()).toBe(0);
  await expect.poll(() => field.textContent()).toContain("And the tent?");
  await page.keyboard.type(" Mine leaks");
  expect(await field.textContent()).toContain("And the tent? Mine leaks");
});

it("keeps its name in place when somebody stops typing", async () => {
  await open("Lindqvists");
  await page.evaluate(() => handles.storm("Lindqvists", ["updateChatAction"]));
  const typing = page.getByText(/ is typing…$/);
  await typing.waitFor();
  const top = async () => (await page.getByRole("heading", { name: "Lindqvists" }).boundingBox())!.y;
  const before = await top();
  await typing.waitFor({ state: "detached" });
  expect(await top()).toBe(before);
});

it("stays when a page above it fails", async () => {
  await open("Karin Lindqvist");
  const before = await reading();
  await page.evaluate(() => handles.openBroken());
  await page.getByText("This page can't be shown").waitFor();
  await page.evaluate(() => handles.close());
  await page.evaluate(() => handles.stood());
  expect(await reading()).toEqual(before);
});

describe("somebody finds the newest message while older ones are unread", () => {
  const title = "Slow Hikers";
  const unread = () => page.evaluate((name) => handles.unreadCount(name), title) as Promise<number>;
  const banner = (count: number) => page.getByRole("button", { name: `${count} new messages`, exact: true });
  let skipped = 0;

  beforeEach(async () => {
    await reload();
    skipped = await unread();
    await page.evaluate((name) => handles.openNewest(name), title);
    await severalMessages();
  });

  it("others that write don't take them away, and the older ones count until they were seen", async () => {
    const before = await reading();
    await page.evaluate((name) => handles.storm(name, ["updateNewMessage"]), title);
    await expect.poll(distanceToEnd).toBeLessThan(1);
    const after = await placeOf(before!.text!.trim().slice(0, 20)).catch(() => 0);
    expect(after).toBeLessThan(0.9);
    await expect.poll(unread).toBeGreaterThanOrEqual(skipped - 12);
    await banner(await unread()).click();
    await page.evaluate(() => handles.stood());
    expect(await distanceToEnd()).toBeGreaterThan(1000);
    for (let turn = 0; turn < 14; turn++) await wheel(400);
    await expect.poll(unread).toBe(0);
    await page.getByRole("button", { name: "new message" }).waitFor({ state: "detached" });
  });

  it("the End key says that they have done with the others", async () => {
    expect(await unread()).toBeGreaterThan(0);
    await page.locator("section[aria-label]").press("End");
    await expect.poll(unread).toBe(0);
    expect(await distanceToEnd()).toBeLessThan(1);
  });
});

it("a way to the newest messages ends there, though the browser still moves the page up", async () => {
  await open("Karin Lindqvist");
  await severalMessages();
  const list = page.locator("section[aria-label]");
  for (const pause of [0, 60, 120]) {
    await wheel(-3000);
    await list.press("PageUp");
    await page.waitForTimeout(pause);
    await list.press("End");
    await page.evaluate(() => handles.stood());
    expect(await distanceToEnd()).toBeLessThan(1);
  }
});

/** The bar itself isn't drawn here. */
const drawScrollbarToEnd = () =>
  page.evaluate(async () => {
    const scroller = handles.scroller()!;
    const { bottom } = scroller.getBoundingClientRect();
    const point = (type: string, clientY: number) =>
      scroller.dispatchEvent(new PointerEvent(type, { clientY }));
    point("pointerdown", bottom - 300);
    scroller.scrollTop += 3000;
    await handles.stood();
    point("pointerup", bottom + 20);
  });

it.each([
  ["the End key", () => page.locator("section[aria-label]").press("End")],
  ["the scrollbar", drawScrollbarToEnd],
])("%s leads to the newest messages, which aren't loaded yet", async (_, go) => {
  const title = "Canal Street 14";
  await reload();
  await open(title);
  expect(await unreadIn(title)).toBeGreaterThan(1000);
  await go();
  await expect.poll(() => page.evaluate((name) => handles.unreadCount(name), title)).toBe(0);
  await page.evaluate(() => handles.stood());
  expect(await distanceToEnd()).toBeLessThan(1);
  await page.getByRole("button", { name: "Go to the newest messages" }).waitFor({ state: "detached" });
});

it.each([
  ["at once", 40],
  ["in portions", 5],
])("who has the end before them sees where it begins when much comes %s", async (_, portion) => {
  const title = "Ana Ferreira";
  const unread = () => page.evaluate((name) => handles.unreadCount(name), title) as Promise<number>;
  await reload();
  await open(title);
  await expect.poll(unread).toBe(0);
  await page.evaluate(
    async ({ chat, count }) => {
      for (let told = 0; told < 40; told += count) {
        await handles.storm(chat, ["updateNewMessage"], count);
        await new Promise((resolve) => setTimeout(resolve, 150));
      }
    },
    { chat: title, count: portion },
  );
  await page.getByText("New messages below").waitFor();
  await page.evaluate(() => handles.stood());
  expect(await placeOf("New messages below")).toBeCloseTo(0.13, 1);
  // What fits into the view was seen, and no more.
  await expect.poll(unread).toBeLessThan(40);
  expect(await unread()).toBeGreaterThan(20);
  await page.getByRole("button", { name: "new messages" }).click();
  await expect.poll(distanceToEnd).toBeLessThan(1);
  await expect.poll(unread).toBe(0);
});

it("who writes before they hear how much they missed sees where it begins", async () => {
  const title = "Canal Street 14";
  const setNetwork = (type: "networkTypeNone" | "networkTypeWiFi") =>
    page.evaluate(
      (name) => handles.client.query({ "@type": "setNetworkType", type: { "@type": name } }),
      type,
    );
  await reload();
  await open(title);
  await page.locator("section[aria-label]").press("End");
  await expect.poll(() => page.evaluate((name) => handles.unreadCount(name), title)).toBe(0);
  await setNetwork("networkTypeNone");
  await page.getByRole("textbox").fill("Good morning");
  await page.keyboard.press("Enter");
  await page.getByText("Good morning").waitFor();
  await page.evaluate((name) => handles.writeUnheard(name, 250), title);
  await setNetwork("networkTypeWiFi");
  await expect.poll(() => page.getByText("Missed 1.").count()).toBe(1);
  await page.evaluate(() => handles.stood());
  expect(await placeOf("New messages below")).toBeCloseTo(0.13, 1);
});

it("keeps what arrives in a window that somebody left, and says where it begins", async () => {
  const title = "Ana Ferreira";
  await reload();
  await open(title);
  await expect.poll(() => page.evaluate((name) => handles.unreadCount(name), title)).toBe(0);
  await turnTo(false);
  await page.evaluate((name) => handles.storm(name, ["updateNewMessage"], 30), title);
  await page.getByText("New messages below").waitFor();
  await page.evaluate(() => handles.stood());
  expect(await placeOf("New messages below")).toBeCloseTo(0.13, 1);
  expect(await page.evaluate((name) => handles.unreadCount(name), title)).toBe(30);
  await turnTo(true);
  await expect.poll(() => page.evaluate((name) => handles.unreadCount(name), title)).toBeLessThan(25);
  expect(await distanceToEnd()).toBeGreaterThan(200);
});

it("a night that comes in portions below a single message begins at the top for one who has left the window", async () => {
  const title = "Lindqvists";
  await reload();
  await open(title);
  await page.getByRole("textbox").fill("Good night");
  await page.keyboard.press("Enter");
  await page.getByText("Good night").waitFor();
  await page.evaluate((name) => handles.thinOut(name), title);
  await expect.poll(() => page.getByRole("article").count()).toBe(1);
  await turnTo(false);
  for (let told = 0; told < 40; told += 4) {
    const texts = [1, 2, 3, 4].map((number) => `Missed ${told + number}.`);
    await page.evaluate(([name, words]) => handles.write(name, words), [title, texts] as const);
    await page.waitForTimeout(150);
  }
  await page.evaluate(() => handles.stood());
  expect((await reading())?.text).toMatch(/Missed 1\.|Good night/);
  await turnTo(true);
});

it("turns the messages with the page keys while one writes, and without any focus", async () => {
  await open("Ben Okafor");
  await severalMessages();
  const field = page.getByRole("textbox");
  const hasField = () => field.evaluate((element) => element === document.activeElement);
  await field.fill("Half a sentence");
  await page.keyboard.press("PageUp");
  await expect.poll(distanceToEnd).toBeGreaterThan(300);
  await page.keyboard.press("PageDown");
  await expect.poll(distanceToEnd).toBeLessThan(1);
  expect(await hasField()).toBe(true);
  // There the keys belong to the text.
  await field.fill("Line\n".repeat(30));
  await page.keyboard.press("PageUp");
  await page.evaluate(() => handles.stood());
  expect(await distanceToEnd()).toBeLessThan(1);
  await field.fill("");
  for (const [key, isUp] of [
    ["PageUp", true],
    ["End", false],
    ["Home", true],
    ["End", false],
    ["Shift+Space", true],
  ] as const) {
    await page.evaluate(() => (document.activeElement as HTMLElement).blur());
    await page.keyboard.press(key);
    await expect.poll(async () => (await distanceToEnd()) > 300).toBe(isUp);
  }
});

it("says at the end of what is loaded that Telegram refused the rest, and asks again", async () => {
  await reload();
  // What was read before is on this device.
  await open("Ben Okafor");
  await severalMessages();
  await page.evaluate(() => handles.close());
  await page.evaluate(() => handles.refuseHistory(true));
  await open("Ben Okafor");
  const failure = page.getByRole("alert");
  const isRefused = async () => {
    if (await failure.count()) return true;
    await wheel(-2500);
    return false;
  };
  await expect.poll(isRefused).toBe(true);
  // The end itself is out of view, but near enough to be drawn.
  await wheel(-2500);
  await wheel(400);
  const before = await reading();
  // In one go: it also asks again by itself after a while.
  await failure.getByRole("button", { name: "Try again" }).evaluate((button: HTMLElement) => {
    handles.refuseHistory(false);
    button.click();
  });
  await failure.waitFor({ state: "detached" });
  await page.evaluate(() => handles.stood());
  const after = await reading();
  expect(after?.text).toBe(before?.text);
  expect(Math.abs(after!.top - before!.top)).toBeLessThanOrEqual(1);
});
