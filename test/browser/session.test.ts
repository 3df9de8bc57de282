/*
 * Runs the browser program against one real host process and checks what a page says when its
 * window, its library or its host is taken away. Host and browser context are made once and
 * shared, while a fresh page is opened before each test and closed after it. The order of the
 * tests matters: the last one kills the shared host, so a test placed after it would have nothing
 * to load.
 */
import type { BrowserContext, Page } from "playwright-core";
import { afterEach, beforeAll, beforeEach, expect, test } from "vitest";
import { appears } from "../support/appears.ts";
import { openPage } from "../support/openPage.ts";
import { type HostRun, libraryProcess, runHost } from "../support/runHost.ts";

let host: HostRun;
let context: BrowserContext;
/** Where the program is, for a browser that was let in. */
let home: string;
let page: Page;
/**
 * Filled by the console listener on the context, so it hears the entrance page as well as the
 * pages opened later.
 */
const complaints: string[] = [];

beforeAll(async () => {
  host = await runHost({ simulator: null });
  const entrance = await openPage({ locale: "en" });
  context = entrance.context();
  context.on("console", (message) => {
    if (message.text().includes("Content Security Policy")) complaints.push(message.text());
  });
  await entrance.goto(host.address);
  // Read after the visit, so it holds where the browser ended up, which may differ from the
  // address it was sent to.
  home = entrance.url();
  await entrance.close();
});
beforeEach(async () => {
  page = await context.newPage();
  await page.goto(home);
  await page.waitForSelector("#root > *");
});
afterEach(() => page.close());

async function secondWindow(): Promise<Page> {
  const second = await context.newPage();
  await second.goto(home);
  return second;
}

test("the program draws itself within its own security policy", () => {
  expect(complaints).toEqual([]);
});

test("a second window asks before it takes over, and the first says so", async () => {
  const second = await secondWindow();
  await second.getByText("Zelk is open in another window.").waitFor();
  await second.getByRole("button", { name: "Use it here" }).click();
  await second.waitForSelector("#root > *");
  await page.getByText("Zelk now runs in another window.").waitFor();

  // Taking the program back shows that the handover works in both directions.
  await page.getByRole("button", { name: "Use it here" }).click();
  await page.waitForSelector("#root > *");
  await second.getByText("Zelk now runs in another window.").waitFor();
});

test("a page whose library died says so and comes back by itself, but not for ever", async () => {
  // However slow the machine is, all of it happens within a minute.
  const stopClock = (now: number) => {
    Date.now = () => now;
  };
  // Reaches documents loaded later, while the next line stops the clock of the one already open.
  await page.addInitScript(stopClock, Date.now());
  await page.evaluate(stopClock, Date.now());
  for (let crash = 0; crash < 3; crash += 1) {
    const notice = "Zelk is loading anew";
    // Begins to watch before the kill, since the notice may be gone again soon after it.
    const isToldOf = appears(page, notice);
    process.kill(libraryProcess(host), "SIGKILL");
    await isToldOf;
    await page.getByText(notice).waitFor({ state: "detached" });
    await page.waitForSelector("#root > *");
  }
  // Three deaths were recovered from; the fourth within the same stopped minute must end the
  // automatic returns.
  process.kill(libraryProcess(host), "SIGKILL");
  await page.getByText("Telegram's library keeps stopping.").waitFor();
  await page.getByRole("button", { name: "Try again" }).click();
  await page.waitForSelector("#root > *");
});

test("a page that can't reach the library from the start says so and tries again", async () => {
  await page.addInitScript(() => {
    // Session storage outlasts a reload, so the sockets are refused in the first document and left
    // alone in the next.
    if (sessionStorage.getItem("wasRefused")) return;
    sessionStorage.setItem("wasRefused", "1");
    globalThis.WebSocket = class extends WebSocket {
      constructor(address: string | URL) {
        super(address);
        if (String(address).includes("td?session")) this.close();
      }
    };
  });
  // Returns as soon as the new document is committed; waiting for the full load could miss the
  // notice.
  await page.reload({ waitUntil: "commit" });
  await page.getByText("Zelk is loading anew").waitFor();
  await page.waitForSelector("#root > *");
});

test("a page whose host is gone says so", async () => {
  host.process.kill("SIGKILL");
  await page.getByText("Zelk has ended.").waitFor();
});
