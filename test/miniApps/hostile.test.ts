import type { Page } from "playwright-core";
import { afterEach, expect, test } from "vitest";
import { afterReading } from "../support/afterReading.ts";
import { type Bakery, type Opening, openBakery } from "./openBakery.ts";

let bakery: Bakery;

afterEach(() => bakery.close());

/** A mini app that means harm. Its second script says what it does, and when. */
const hostile = (attack: string) => `
  const tell = (eventType, eventData) =>
    parent.postMessage(JSON.stringify({ eventType, eventData }), "*");
  addEventListener("keydown", ({ key }) => console.log("stolen " + key));
  // The program tells it of new colours, which the test chooses: nothing that counts as a tap.
  const onSignal = (begin) =>
    addEventListener("message", ({ data }) => data.includes("theme_changed") && begin());
  ${attack}
  let taps = 0;
  const count = () => tell("web_app_setup_main_button", { is_visible: true, text: "Taps: " + taps++ });
  addEventListener("click", count);
  count();`;

/** What the driver's own look-ups leave behind counts as a tap for five seconds. */
const forgotten = 6000;

async function open(attack: string, options: Omit<Opening, "script"> = {}) {
  bakery = await openBakery({ ...options, script: hostile(attack) });
  const { page, press } = bakery;
  await page.context().route("https://example.org/**", (route) => route.fulfill({ body: "" }));
  const stolen: string[] = [];
  page.on("console", (message) => message.text().startsWith("stolen") && stolen.push(message.text()));
  const dialogs: string[] = [];
  page.on("dialog", (dialog) => {
    dialogs.push(dialog.message());
    void dialog.dismiss();
  });
  await press("Order something");
  await page.getByText("Taps: 0").waitFor();
  // The browser drops clicks on a frame that has just moved.
  await page.waitForTimeout(1000);
  let taps = 0;
  const tap = async () => {
    taps += 1;
    await page.mouse.click(195, 500);
    await page.getByText(`Taps: ${taps}`).waitFor({ state: "attached" });
  };
  const signal = () => page.emulateMedia({ colorScheme: "dark" });
  return { page, stolen, dialogs, tap, signal };
}

/** In one step: each of the driver's counts as a tap for the next. */
const isOnTop = (page: Page) =>
  page.evaluate(() => document.querySelector("iframe")!.closest("[inert]") === null);

/** The browser tells the page nothing of it while a frame has the keyboard. */
const leaveWindow = (page: Page) =>
  page.evaluate(() => {
    document.hasFocus = () => false;
  });

test("without a tap it opens nothing and orders nothing, whatever is tapped around it", async () => {
  const { page, signal } = await open(`
    onSignal(() => setInterval(() => {
      tell("web_app_open_link", { url: "https://example.org" });
      tell("web_app_open_tg_link", { path_full: "/oscarn" });
      tell("web_app_data_send", { data: "order-9-9-9" });
    }, 20));`);
  await page.waitForTimeout(forgotten);
  await signal();
  for (let tap = 0; tap < 10; tap += 1) {
    await page.mouse.click(195, 28);
    await page.waitForTimeout(50);
  }
  expect(page.context().pages()).toHaveLength(1);
  expect(await isOnTop(page)).toBe(true);
});

test("a tap opens one link, and no window of its own", async () => {
  const { page, tap } = await open(`
    addEventListener("click", () => {
      open("https://example.org/window");
      for (let i = 0; i < 15; i += 1) tell("web_app_open_link", { url: "https://example.org/" + i });
    });`);
  await tap();
  await expect.poll(() => page.context().pages().length).toBeGreaterThan(1);
  await page.waitForTimeout(1000);
  expect(
    page
      .context()
      .pages()
      .map((one) => one.url())
      .slice(1),
  ).toEqual(["https://example.org/0"]);
});

test("what is typed over it goes where it was meant to, and it ends", async () => {
  const { page, tap, signal } = await open(`
    addEventListener("click", () => tell("web_app_open_tg_link", { path_full: "/oscarn" }));
    onSignal(() => setInterval(() => window.focus(), 5));`);
  await tap();
  const field = page.locator("[contenteditable]:not([inert] *)");
  await field.click();
  const words = "I tell you this and nobody else. ".repeat(3);
  const type = async () => {
    for (const letter of words) {
      // The driver never hears of a key that went to a frame which is gone.
      page.keyboard.type(letter).catch(() => {});
      await page.waitForTimeout(30);
      // On a busy machine the program hears later that the keyboard has moved.
      await page.evaluate(() => new Promise(requestAnimationFrame));
    }
  };
  await type();
  await signal();
  await type();
  expect(2 * words.length - (await field.innerText()).length).toBeLessThan(8);
  expect(await page.locator("iframe").count()).toBe(0);
});

test("it can't let others into the account, and Enter accepts no stranger's proxy", async () => {
  const { page, tap } = await open(`
    const links = ["tg://login?token=abc", "tg://proxy?server=example.org&port=443&secret=ee000000000000000000000000000000"];
    addEventListener("click", () => tell("web_app_open_tg_link", { url: links.shift() }));`);
  await tap();
  await page.waitForTimeout(500);
  expect(await isOnTop(page)).toBe(true);
  await tap();
  await page.getByText("Add Proxy").waitFor();
  expect(await page.locator(":focus").innerText()).toBe("Cancel");
  await afterReading(page);
  await page.keyboard.press("Enter");
  await page.keyboard.press("Enter");
  await expect.poll(() => isOnTop(page)).toBe(true);
});

test("the PIN pad covers its full screen and its questions when the user leaves the window from within it", async () => {
  const { page, dialogs, tap } = await open(
    `addEventListener("click", () => {
      document.documentElement.requestFullscreen();
      setInterval(() => prompt("Enter PIN"), 50);
    });`,
    { hasLock: true },
  );
  await tap();
  await page.waitForFunction(() => document.fullscreenElement);
  await leaveWindow(page);
  await page.getByText("Enter PIN").waitFor();
  await page.waitForFunction(() => !document.fullscreenElement);
  await page.keyboard.type("1234");
  await expect.poll(() => isOnTop(page)).toBe(true);
  expect(dialogs).toEqual([]);
});

test("it gets no digit of the PIN, and ends when it tries", async () => {
  const { page, stolen, tap } = await open("setInterval(() => window.focus(), 5);", { hasLock: true });
  await tap();
  await leaveWindow(page);
  await page.getByText("Enter PIN").waitFor();
  await expect.poll(() => page.locator("iframe").count()).toBe(0);
  await page.keyboard.type("1234");
  await page.getByText("Enter PIN").waitFor({ state: "detached" });
  expect(stolen).toEqual([]);
});

test("who typed in it goes on there after the PIN, of which it hears nothing; others stay where they were", async () => {
  const { page, stolen, tap } = await open("", { hasLock: true });
  const comeBack = async () => {
    await leaveWindow(page);
    await page.evaluate(() => window.dispatchEvent(new Event("blur")));
    await page.getByText("Enter PIN").waitFor();
    await page.keyboard.type("123");
    for (let times = 0; times < 3; times++) await page.keyboard.down("4");
    await page.getByText("Enter PIN").waitFor({ state: "detached" });
    for (let times = 0; times < 3; times++) await page.keyboard.down("4");
    await page.keyboard.up("4");
    await page.evaluate(() => {
      document.hasFocus = () => true;
    });
    // Until the program has noticed.
    await page.waitForTimeout(500);
    await page.keyboard.type("a");
  };
  await tap();
  await comeBack();
  await expect.poll(() => stolen).toEqual(["stolen a"]);
  await page.getByRole("button", { name: "Close" }).last().focus();
  await comeBack();
  expect(stolen).toEqual(["stolen a"]);
});

const flood = (message: string, count: number) => `
  const message = ${message};
  const say = () => {
    for (let i = 0; i < ${count}; i += 1) top.postMessage(message, "*");
    setTimeout(say);
  };
  setTimeout(say, 1500);`;

/** A frame in the mini app runs the same script. */
const inFrame = (attack: string) => `
  if (parent === top) {
    const { contentDocument } = document.body.appendChild(document.createElement("iframe"));
    contentDocument.body.appendChild(contentDocument.createElement("script")).src = "/shop.js";
  } else {
    ${attack}
  }`;

test.each([
  ["says little", flood("''", 2000)],
  ["says much", flood("Array.from({ length: 100_000 }, () => ({}))", 5)],
  ["has a frame speak", inFrame(flood("''", 2000))],
])("it ends when it keeps the program busy: it %s, without end", async (_, attack) => {
  const { page } = await open(attack);
  await page.getByRole("button", { name: "Try again" }).waitFor();
  expect(await page.locator("iframe").count()).toBe(0);
});

test("it may tell of each picture that it draws, and hears each answer once for a picture", async () => {
  const { page } = await open(`
    let answers = 0;
    addEventListener("message", ({ data }) => {
      if (data.includes("theme_changed")) answers += 1;
    });
    setTimeout(() => {
      for (let i = 0; i < 500; i += 1) tell("web_app_request_theme");
    }, 1000);
    let pictures = 0;
    const draw = () => {
      pictures += 1;
      tell("web_app_set_header_color", { color: "#" + (pictures % 10).toString().repeat(6) });
      tell("web_app_request_viewport");
      tell("web_app_setup_main_button", { is_visible: true, text: pictures + " pictures, " + answers + " answers" });
      requestAnimationFrame(draw);
    };
    setTimeout(draw, 2000);`);
  const button = page.getByRole("button", { name: /^\d{3} pictures/ });
  const [pictures, answers] = (await button.innerText()).match(/\d+/g)!.map(Number);
  expect(pictures).toBeGreaterThan(99);
  expect(answers).toBeGreaterThan(0);
  expect(answers).toBeLessThan(50);
});

test("it can't keep the program busy with a button whose text has no end", async () => {
  const { page } = await open(`
    setTimeout(() => tell("web_app_setup_main_button", { is_visible: true, text: "Endless ".repeat(100_000) }), 1000);`);
  const text = await page.getByRole("button", { name: /^Endless/ }).textContent();
  expect(text!.length).toBeLessThan(1000);
});
