import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { delay } from "../../src/base/timing.ts";
import { RealScreen } from "../support/RealScreen.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { Person } from "./Person.ts";
import { RealWindow } from "./RealWindow.ts";

const pin1234 = "03ac674216f3e15c761ee1a5e255f067953623c8b388b4459e13f978d7c846f4";

describe.skipIf(RealScreen.isMissing)("the lock of a real window", () => {
  let screen: RealScreen;
  let window: RealWindow;
  let otherProgram: RealWindow;

  const isLocked = () => window.ask<boolean>("document.body.innerText.includes('Enter PIN')");
  const open = async () => {
    await expect.poll(isLocked).toBe(true);
    screen.xdotool("key", "--delay", "60", "1", "2", "3", "4");
    await expect.poll(isLocked).toBe(false);
  };

  beforeAll(async () => {
    screen = await RealScreen.open();
    otherProgram = await RealWindow.open(screen, "data:text/html,<title>Other</title>");
    const host = await runSetUpHost({ "zelk.appLock.enabled": true, "zelk.appLock.pinHash": pin1234 });
    window = await RealWindow.open(screen, host.address);
  });
  afterAll(async () => {
    await window.close();
    await otherProgram.close();
    await screen.close();
  });

  it("falls each time another window takes the keyboard, also after that one was closed", {
    repeats: 11,
  }, async () => {
    await open();
    await otherProgram.ask("void (globalThis.another = open('', '', 'popup'))", true);
    await expect.poll(isLocked).toBe(true);
    await otherProgram.ask("another.close()");
    await expect.poll(() => window.ask("document.hasFocus()")).toBe(true);
  });

  it("shows nothing of the chats to whoever brings a minimised window back", async () => {
    await open();
    const me = new Person(window);
    const chat = await me.find("[role=option]");
    const red = 0xff0000;
    const mark = `document.querySelector("[role=option]").insertAdjacentHTML("beforeend",
      "<div style='position: absolute; inset: 0; background: red'>")`;
    await window.ask(mark);
    await expect.poll(() => screen.colorsAt(chat.x, chat.y, 1)).toContain(red);
    screen.xdotool("windowminimize", window.id);
    await expect.poll(isLocked).toBe(true);
    // Until then the browser has only what it kept.
    const beBusy = "for (const end = Date.now() + 500; Date.now() < end; );";
    await window.ask(
      `void document.addEventListener('visibilitychange', () => { ${beBusy} }, { once: true })`,
    );
    screen.xdotool("windowactivate", window.id);
    const seen = await screen.colorsAt(chat.x, chat.y, 1000);
    expect(seen.size).toBeGreaterThan(1);
    expect(seen).not.toContain(red);
    // Until then the keyboard is nowhere.
    await me.click("h1");
  });

  it.each(["Tab", "shift+Tab"])("doesn't fall as %s goes round, which never leaves the page", async (key) => {
    if (await isLocked()) await open();
    await window.ask("globalThis.losses = 0; onblur = () => losses++");
    for (let time = 0; time < 40; time++) screen.xdotool("key", key);
    expect([await isLocked(), await window.ask("losses")]).toEqual([false, 0]);
  });

  it("doesn't fall for a key with which the browser asks something", async () => {
    screen.xdotool("key", "F7");
    await delay(500);
    expect(await isLocked()).toBe(false);
  });
});
