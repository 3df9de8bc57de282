/*
 * Times the composer in a real browser, in two settings. One run opens a bare test page and calls
 * a handle that the page itself offers; the others start a whole host with a simulated long chat
 * and press real keys, once as it is and once with a slow disk. For the latter two functions run
 * inside the page and leave their numbers in the globals `sent` and `asked`, from which the bench
 * reads them. So watchAsking has to be in place before the page loads, and watchSending before
 * each Enter.
 */
import type { Page } from "playwright-core";
import type { Handles } from "../composer/composerPage.tsx";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { servePages } from "../support/servePages.ts";
import { format, median, type Result } from "./Result.ts";

declare const handles: Handles;
/**
 * These two live in the page, not in Node: only callbacks handed to `evaluate` may read them.
 */
declare const sent: { frame: number; ms: number };
declare const asked: readonly number[];

const slowDiskMs = 300;

/** The largest text that Telegram takes, with much formatting; and a message sent in a very long chat. */
export default async function composer(): Promise<Result[]> {
  const browser = await openBrowser();
  try {
    // The elements are awaited one after another, so no run takes processor time from the next.
    return [
      ...(await keysInLongText(await browser.newPage())),
      ...(await sending(await browser.newPage())),
      ...(await sending(await browser.newPage(), slowDiskMs)),
    ];
  } finally {
    await browser.close();
  }
}

async function keysInLongText(page: Page): Promise<Result[]> {
  const server = await servePages();
  try {
    await page.goto(server.address("test/composer/composer.html"));
    await page.waitForFunction(() => "handles" in window);
    const times = await page.evaluate(() => handles.typeInLongText(100));
    return [
      {
        what: "a key in 4,096 characters with 200 formats and 100 custom emoji, the editor's work included",
        value: `${median(times).toFixed(2)} ms`,
        target: "under 4 ms",
      },
    ];
  } finally {
    await server.close();
  }
}

async function sending(page: Page, diskMs = 0): Promise<Result[]> {
  const host = await runSetUpHost({}, { simulator: { history: 200_000 }, diskMs });
  try {
    await page.addInitScript(watchAsking);
    await page.goto(host.address);
    await page.getByRole("option").filter({ hasText: "Canal Street 14" }).first().click();
    const field = page.getByRole("textbox", { name: "Message…" });
    await field.click();
    const frames: number[] = [];
    const times: number[] = [];
    for (let count = 0; count < 15; count++) {
      const text = `Message number ${count}`;
      await page.keyboard.type(text);
      // Armed only after the typing: its listener takes a single key, and the first letter of the
      // text would use it up.
      await page.evaluate(watchSending, text);
      await page.keyboard.press("Enter");
      await page.waitForFunction(() => "sent" in window);
      const { frame, ms } = await page.evaluate(() => sent);
      frames.push(frame);
      times.push(ms);
      // Gives the last message time to settle before the next is typed: 200 ms, or 800 ms with a
      // disk of 300 ms.
      await page.waitForTimeout(200 + 2 * diskMs);
    }
    const toLibrary = await page.evaluate(() => asked);
    const disk = diskMs > 0 ? `a disk that takes ${diskMs} ms` : "a chat of 200,000 messages";
    return [
      {
        what: `${disk}: frames from Enter to the bubble`,
        value: `${median(frames)}, at most ${Math.max(...frames)}`,
        target: "1",
      },
      { what: "the same in time", value: format(median(times), "ms") },
      {
        what: "from Enter until TDLib is asked to send it",
        value: `${format(median(toLibrary), "ms")}, at most ${format(Math.max(...toLibrary), "ms")}`,
      },
    ];
  } finally {
    await host.stop();
  }
}

/** Runs in the page: from the next key on it looks at each frame for the text. */
function watchSending(text: string): void {
  // Without this the wait for `sent` would end at once, on the numbers of the message before.
  Reflect.deleteProperty(globalThis, "sent");
  // An event's timeStamp is on the clock of performance.now(), so the result includes the time
  // that the key waited for its handler.
  const begin = ({ timeStamp }: Event) => {
    let frame = 0;
    const look = () => {
      frame += 1;
      // What is there at the end of this frame's work is in its picture.
      const channel = new MessageChannel();
      channel.port1.onmessage = () => {
        const rows = [...document.querySelectorAll("[data-bubble-row]")];
        // The numbers in the texts only go up: "Message number 1" would match a row with "Message
        // number 10" too, but is looked for long before that one is sent.
        if (rows.some((row) => row.textContent?.includes(text)))
          Object.assign(globalThis, { sent: { frame, ms: performance.now() - timeStamp } });
        else requestAnimationFrame(look);
      };
      // Handled as a task of its own, so only after the other callbacks of this frame have run.
      channel.port2.postMessage(null);
    };
    requestAnimationFrame(look);
  };
  addEventListener("keydown", begin, { once: true, capture: true });
}

/** Runs in the page before all else: notes how long after the key each message left for TDLib. */
function watchAsking(): void {
  const times: number[] = [];
  let pressed = 0;
  // Each key overwrites the last, so when a message leaves, this is the time of its Enter.
  addEventListener("keydown", ({ timeStamp }) => (pressed = timeStamp), { capture: true });
  const { send } = WebSocket.prototype;
  // A `function` and no arrow, because `this` must be the socket on which the real `send` is then
  // called.
  WebSocket.prototype.send = function (data) {
    if (typeof data === "string" && data.includes('"sendMessage"')) times.push(performance.now() - pressed);
    send.call(this, data);
  };
  // The array itself is shared, so what is pushed later shows up in `asked` too.
  Object.assign(globalThis, { asked: times });
}
