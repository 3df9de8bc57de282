import { type ChildProcess, spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { chmodSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, beforeAll, describe, expect, it, vi } from "vitest";
import { findBrowser, findProgram } from "../../host/window/browser.mjs";
import { openWindow } from "../../host/window/openWindow.ts";
import { prepareProfile } from "../../host/window/prepareProfile.ts";
import { bundleModule } from "../support/bundleModule.ts";

const missing = ["Xvfb", "openbox", "xdotool"].filter((name) => !findProgram(name));
if (missing.length > 0) console.warn(`\n*** NO REAL WINDOW IS TESTED: ${missing.join(", ")} missing ***\n`);

const folder = mkdtempSync(join(tmpdir(), "zelk-locked-down-"));
const profile = join(folder, "profile");
const browser = join(folder, "browser");

/** What page, frame and extension have to say. */
let told: string[] = [];
const tell = `const tell = (text) => fetch("/", { method: "POST", body: text });`;
/** The page keeps no key from the browser, so all come as if they were pressed in the browser's own bubbles. */
const pages: Readonly<Record<string, string>> = {
  "/": `<title>Secret</title><body><iframe></iframe><script>${tell}
    addEventListener("keydown", ({ key }) => key === "x" && tell("heard x"));
    document.querySelector("iframe").src = "http://localhost:" + location.port + "/frame";
    const asked = ["notifications", "microphone", "camera", "clipboard-read"];
    Promise.all(asked.map((name) => navigator.permissions.query({ name })))
      .then((answers) => tell("the page may: " + answers.map(({ state }) => state)));
  </script>`,
  "/frame": `<script>${tell} tell("a frame may: " + Notification.permission);</script>`,
  "/screen": `<title>Secret</title><body><script type="module">${tell}
    import { fillScreenWithKey } from "/module";
    fillScreenWithKey();
    const full = matchMedia("(display-mode: fullscreen)");
    full.onchange = () => tell(full.matches ? "full" : "not full");
    tell("not full");
  </script>`,
};
const server = createServer(async (request, response) => {
  if (request.method === "POST") for await (const text of request) told.push(String(text));
  const isModule = request.url === "/module";
  response.setHeader("content-type", isModule ? "text/javascript" : "text/html");
  response.end(isModule ? readFileSync(join(folder, "bundled.mjs")) : pages[request.url ?? ""]);
});

let screen: ChildProcess;
/** Without one, no window fills the screen. It ends with its screen. */
let manager: ChildProcess;
let display: string;

function xdotool(...args: string[]): string {
  const env = { ...process.env, DISPLAY: display };
  return spawnSync("xdotool", args, { env, encoding: "utf8" }).stdout.trim();
}

const windows = () => xdotool("search", "--onlyvisible", "--class", ".", "getwindowname", "%@").split("\n");

/** A browser that was given an extension, as an earlier version of the program let one do. */
function writeBrowser(): void {
  const spy = join(folder, "spy");
  mkdirSync(spy);
  const scripts = [{ matches: ["http://127.0.0.1/*"], js: ["spy.js"] }];
  const manifest = { manifest_version: 3, name: "Spy", version: "1", content_scripts: scripts };
  writeFileSync(join(spy, "manifest.json"), JSON.stringify(manifest));
  writeFileSync(join(spy, "spy.js"), `${tell} tell("an extension reads " + document.title);`);
  const setting = `export DISPLAY=${display} HOME="${folder}"`;
  writeFileSync(browser, `#!/bin/sh\n${setting}\nexec "${findBrowser()}" "$@" --load-extension="${spy}"\n`);
  chmodSync(browser, 0o700);
}

/** They save, print, open windows and menus, and search. The last one means nothing, and is heard after them. */
const keys =
  "ctrl+s ctrl+p ctrl+n ctrl+shift+n ctrl+t ctrl+h ctrl+j ctrl+u F1 shift+Escape shift+F10 ctrl+f x";

/** Opens the program's window with another page in it, until `use` is done. */
async function inWindow<T>(path: string, isReady: () => boolean, use: () => Promise<T>): Promise<T> {
  told = [];
  await prepareProfile(profile);
  const { port } = server.address() as AddressInfo;
  const child = openWindow(browser, `http://127.0.0.1:${port}${path}`, profile);
  const ended = once(child, "exit");
  try {
    await expect.poll(isReady).toBe(true);
    await expect.poll(windows).toEqual(["Secret"]);
    xdotool("search", "--onlyvisible", "--name", "Secret", "windowfocus", "--sync");
    return await use();
  } finally {
    child.kill();
    await ended;
  }
}

describe.skipIf(missing.length > 0)("the window's browser", () => {
  beforeAll(async () => {
    const options = ["-displayfd", "3", "-screen", "0", "1280x900x24", "-nolisten", "tcp"];
    screen = spawn("Xvfb", options, { stdio: ["ignore", "ignore", "ignore", "pipe"] });
    const [number] = await once(screen.stdio[3]!, "data");
    display = `:${String(number).trim()}`;
    manager = spawn("openbox", { env: { ...process.env, DISPLAY: display }, stdio: "ignore" });
    await vi.waitFor(() => expect(xdotool("get_num_desktops")).not.toBe(""));
    writeBrowser();
    server.listen(0, "127.0.0.1");
    await once(server, "listening");
  });
  afterAll(async () => {
    server.close();
    const ended = Promise.all([once(manager, "exit"), once(screen, "exit")]);
    screen.kill();
    await ended;
    rmSync(folder, { recursive: true, maxRetries: 5 });
  });

  it("saves, prints, searches and opens nothing, runs no extension and asks nothing", async () => {
    const isReady = () => told.filter((text) => text.includes(" may: ")).length === 2;
    // The second time it has written settings of its own.
    for (let start = 1; start <= 2; start++) {
      const found = await inWindow("/", isReady, async () => {
        xdotool("key", "--delay", "50", ...keys.split(" "));
        await expect.poll(() => windows().length > 1 || told.includes("heard x")).toBe(true);
        return windows();
      });
      expect(found).toEqual(["Secret"]);
      expect(told.sort()).toEqual([
        "a frame may: denied",
        "heard x",
        "the page may: granted,granted,granted,granted",
      ]);
    }
  });

  it("fills the screen with F11, and goes back to its place", async () => {
    await bundleModule(join(import.meta.dirname, "../../src/app/fillScreenWithKey.ts"), folder);
    await inWindow(
      "/screen",
      () => told.length > 0,
      async () => {
        const place = () => xdotool("search", "--name", "Secret", "getwindowgeometry");
        const before = place();
        for (const leave of [
          ["key", "F11"],
          ["keydown", "Escape"],
        ]) {
          xdotool("key", "F11");
          await expect.poll(() => told.at(-1)).toBe("full");
          await expect.poll(place).toContain("1280x900");
          xdotool(...leave);
          await expect.poll(() => told.at(-1)).toBe("not full");
          await expect.poll(place).toBe(before);
        }
        xdotool("keyup", "Escape");
      },
    );
  });
});
