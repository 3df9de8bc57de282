/*
 * Drives a real browser window with keys and mouse on the screen that `RealScreen` opens, and
 * checks what the locked-down browser lets happen. A small HTTP server hands out the test pages,
 * and whatever runs in them reports back to it by POST: texts go to `told`, keys to `heard`.
 * `inWindow` empties both, prepares the profile, opens the window and waits until the page hears
 * keys before a test takes its steps. The tests share the server, the screen and the profile, so
 * one browser must be gone before the next starts. A test that needs a module bundles it before it
 * opens the page that imports it.
 */
import { once } from "node:events";
import { chmodSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { findBrowser } from "../../host/window/browser.mjs";
import { openWindow } from "../../host/window/openWindow.ts";
import { prepareProfile } from "../../host/window/prepareProfile.ts";
import { bundleModule } from "../support/bundleModule.ts";
import { RealScreen } from "../support/RealScreen.ts";

const folder = mkdtempSync(join(tmpdir(), "zelk-locked-down-"));
const profile = join(folder, "profile");
const browser = join(folder, "browser");

/** What page, frame and extension have to say, and the keys that the page heard. */
const told: string[] = [];
const heard = new Set<string>();

const tell = `const tell = (text, to = "/told") => fetch(to, { method: "POST", body: text });`;
/** It keeps no key from the browser, so all come as if they were pressed in the browser's own bubbles. */
const page = (script: string) => `<title>Secret</title><body>Secret<script type="module">${tell}
  addEventListener("keydown", ({ key }) => tell(key, "/heard"));
  ${script}</script>`;
const pages: Readonly<Record<string, string>> = {
  "/plain": page(`
    const asked = ["notifications", "microphone", "camera", "clipboard-read", "geolocation"];
    const answers = await Promise.all(asked.map((name) => navigator.permissions.query({ name })));
    tell("the page may: " + answers.map(({ state }) => state));
    const frame = document.body.appendChild(document.createElement("iframe"));
    frame.src = "http://localhost:" + location.port + "/frame";`),
  "/frame": `<script>${tell} tell("a frame may: " + Notification.permission);</script>`,
  "/refuseDrops": page(`import { refuseDrops } from "/module"; refuseDrops();
    addEventListener("dragover", () => tell("link above"), { once: true });`),
  "/fillScreenWithKey": page(`import { fillScreenWithKey } from "/module"; fillScreenWithKey();
    const full = matchMedia("(display-mode: fullscreen)");
    full.onchange = () => tell(full.matches ? "full" : "not full");`),
  "/link": `<title>Link</title><body><a href="/plain" style="font-size: 200px">Link</a><script>${tell}
    addEventListener("dragstart", () => tell("taken"));
    addEventListener("dragend", () => tell("dropped"));</script>`,
};
const server = createServer(async (request, response) => {
  const { url = "" } = request;
  let text = "";
  for await (const part of request) text += part;
  if (url === "/told") told.push(text);
  if (url === "/heard") heard.add(text);
  const isModule = url === "/module";
  response.setHeader("content-type", isModule ? "text/javascript" : "text/html");
  // The bundle is read again for each request, so a module written after the server started is
  // still served. A path that isn't in `pages`, such as `/told`, gets an empty answer.
  response.end(isModule ? readFileSync(join(folder, "bundled.mjs")) : pages[url]);
});

let screen: RealScreen;

const xdotool = (...args: string[]) => screen.xdotool(...args);

/**
 * `%@` asks for the names of all the windows found, not just the first. They are sorted so that a
 * test can compare them whatever their stacking order.
 */
const windows = () =>
  xdotool("search", "--onlyvisible", "--class", ".", "getwindowname", "%@").split("\n").sort();

const focus = () => xdotool("search", "--onlyvisible", "--name", "Secret", "windowfocus", "--sync");

/** A browser that was given an extension. */
function writeBrowser(): void {
  const spy = join(folder, "spy");
  mkdirSync(spy);
  // This matches the address of the test pages. If the browser ran the extension, its text would
  // turn up in `told` and break the exact list in the first test.
  const scripts = [{ matches: ["http://127.0.0.1/*"], js: ["spy.js"] }];
  const manifest = { manifest_version: 3, name: "Spy", version: "1", content_scripts: scripts };
  writeFileSync(join(spy, "manifest.json"), JSON.stringify(manifest));
  writeFileSync(join(spy, "spy.js"), `${tell} tell("an extension reads " + document.title);`);
  const setting = `export DISPLAY=${screen.display} HOME="${folder}"`;
  // `exec` puts the browser in the shell's place, so a signal to this process reaches the browser
  // itself. HOME is the temporary folder, which keeps out the settings of whoever runs the tests.
  writeFileSync(browser, `#!/bin/sh\n${setting}\nexec "${findBrowser()}" "$@" --load-extension="${spy}"\n`);
  chmodSync(browser, 0o700);
}

/**
 * The port is known only once the server listens, so the address is worked out at each call.
 */
const addressOf = (path: string) => `http://127.0.0.1:${(server.address() as AddressInfo).port}${path}`;

const open = (path: string) => openWindow(browser, addressOf(path), profile);

/** Opens the program's window with another page in it, until `use` is done. */
async function inWindow(path: string, use: () => Promise<void>): Promise<void> {
  // Emptied before the browser starts, or a text or key from the window before could satisfy a
  // poll of this one.
  told.length = 0;
  heard.clear();
  await prepareProfile(profile, addressOf(path));
  const child = open(path);
  // Asked for before anything can end the browser: `once` misses an exit that has already happened
  // and would then wait for ever.
  const ended = once(child, "exit");
  try {
    await expect.poll(windows).toEqual(["Secret"]);
    focus();
    // Until it is drawn, a page hears no key.
    await expect.poll(() => xdotool("key", "a") === "" && heard.has("a")).toBe(true);
    await use();
  } finally {
    // This also happens when `use` throws, since the next window needs the same profile.
    child.kill();
    await ended;
  }
}

/** They save, print, open windows and menus, and search. The last one means nothing, and is heard after them. */
const keys =
  "ctrl+s ctrl+p ctrl+n ctrl+shift+n ctrl+t ctrl+h ctrl+j ctrl+u F1 shift+Escape shift+F10 ctrl+f x";

describe.skipIf(RealScreen.isMissing)("the window's browser", () => {
  beforeAll(async () => {
    // The screen comes first because `writeBrowser` puts its display number into the script.
    screen = await RealScreen.open();
    writeBrowser();
    server.listen(0, "127.0.0.1");
    await once(server, "listening");
  });
  afterAll(async () => {
    server.close();
    await screen.close();
    // Processes of the browser may still write while they end, so removing the folder is tried
    // again if it isn't empty.
    rmSync(folder, { recursive: true, maxRetries: 5 });
  });

  it("saves, prints, searches and opens nothing, runs no extension and asks nothing", async () => {
    // The second time it has written settings of its own.
    for (let start = 1; start <= 2; start++)
      await inWindow("/plain", async () => {
        // Two texts are expected, one from the page and one from its frame.
        await expect.poll(() => told.length).toBeGreaterThan(1);
        xdotool("key", "--delay", "50", ...keys.split(" "));
        // Ends as soon as another window appears or `x` arrives. If something such as a print
        // dialog or a search bar had taken the keyboard, the page wouldn't hear `x` and the poll
        // would run out.
        await expect.poll(() => windows().length > 1 || heard.has("x")).toBe(true);
        expect(windows()).toEqual(["Secret"]);
        // Sorted because page and frame may answer in either order. The five names asked for give
        // five answers, which joining the array to a string separates by commas.
        expect(told.sort()).toEqual([
          "a frame may: denied",
          "the page may: granted,granted,granted,granted,granted",
        ]);
      });
  });

  it("opens no link that is dropped on it", async () => {
    await bundleModule(join(import.meta.dirname, "../../src/app/refuseDrops.ts"), folder);
    await inWindow("/refuseDrops", async () => {
      open("/link");
      await expect.poll(windows).toEqual(["Link", "Secret"]);
      // Side by side on a screen 1280 wide: Secret covers 0 to 600 and Link 640 to 1240.
      for (const [name, left] of Object.entries({ Secret: "0", Link: "640" }))
        xdotool("search", "--name", name, "windowsize", "--sync", "600", "600", "windowmove", left, "0");
      /** Back and forth until the browser has noticed it. */
      const moveUntil = (sign: string, x: number) =>
        expect
          .poll(() => xdotool("mousemove", String(Math.round(x + Math.random() * 50)), "200") === "" && told)
          .toContain(sign);
      // 800 is 160 pixels into the Link window, where its large letters are. The 300 further down
      // lies in the middle of Secret.
      xdotool("mousemove", "800", "200", "mousedown", "1");
      await moveUntil("taken", 800);
      await moveUntil("link above", 300);
      xdotool("mouseup", "1");
      // The Link page says this on `dragend`, which comes after the drop has been dealt with.
      await expect.poll(() => told).toContain("dropped");
      // By then the browser has opened what it opens.
      focus();
      xdotool("key", "x");
      await expect.poll(() => windows().length > 2 || heard.has("x")).toBe(true);
      expect(windows()).toEqual(["Link", "Secret"]);
    });
  });

  it("fills the screen with F11, and goes back to its place", async () => {
    await bundleModule(join(import.meta.dirname, "../../src/app/fillScreenWithKey.ts"), folder);
    await inWindow("/fillScreenWithKey", async () => {
      // The text holds position and size, so comparing it whole shows that both came back.
      const place = () => xdotool("search", "--name", "Secret", "getwindowgeometry");
      const before = place();
      // The second way holds Escape down and lets go only after the loop, so the window has to
      // leave the full screen while the key is still pressed.
      for (const leave of ["key F11", "keydown Escape"]) {
        xdotool("key", "F11");
        // Only the last text counts, because the `full` of the first round is still in the list
        // during the second.
        await expect.poll(() => told.at(-1)).toBe("full");
        await expect.poll(place).toContain("1280x900");
        xdotool(...leave.split(" "));
        await expect.poll(() => told.at(-1)).toBe("not full");
        await expect.poll(place).toBe(before);
      }
      xdotool("keyup", "Escape");
    });
  });
});
