import { once } from "node:events";
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { pathToFileURL } from "node:url";
import { expect, it, vi } from "vitest";
import { findBrowser } from "../../host/window/browser.mjs";
import { openWindow } from "../../host/window/openWindow.ts";
import { prepareProfile } from "../../host/window/prepareProfile.ts";
import { RealScreen } from "../support/RealScreen.ts";

it.skipIf(RealScreen.isMissing)(
  "the first window has room for a chat beside the list, the next one is where that was left",
  async () => {
    const screen = await RealScreen.open();
    const folder = mkdtempSync(join(tmpdir(), "zelk.place-"));
    const browser = join(folder, "browser");
    const setting = `export DISPLAY=${screen.display} HOME="${folder}"`;
    writeFileSync(browser, `#!/bin/sh\n${setting}\nexec "${findBrowser()}" "$@"\n`);
    chmodSync(browser, 0o700);
    const page = join(folder, "open.html");
    writeFileSync(page, "<title>Zelk</title>");
    const address = pathToFileURL(page).href;
    const profile = join(folder, "profile");

    /** Gives where the window came up, and closes it as its user does once `use` is done with it. */
    const openOnce = async (use = (_id: string) => {}) => {
      await prepareProfile(profile, address);
      const child = openWindow(browser, address, profile);
      const ended = once(child, "exit");
      const id = await vi.waitFor(() => {
        const found = screen.xdotool("search", "--onlyvisible", "--class", "Zelk");
        expect(found).toMatch(/^\d+$/);
        return found;
      }, 30_000);
      const place = screen.xdotool("getwindowgeometry", "--shell", id);
      use(id);
      screen.xdotool("windowactivate", "--sync", id, "key", "alt+F4");
      await ended;
      const [x, y, width, height] = ["X", "Y", "WIDTH", "HEIGHT"].map((name) =>
        Number(new RegExp(`^${name}=(\\d+)`, "m").exec(place)?.[1]),
      );
      return { x, y, width, height };
    };
    const first = await openOnce((id) => {
      screen.xdotool("windowsize", "--sync", id, "900", "500");
      screen.xdotool("windowmove", "--sync", id, "200", "300");
    });
    expect(first.width).toBeGreaterThan(1000);
    expect(await openOnce()).toMatchObject({ width: 900, height: 500 });
    await screen.close();
    await vi.waitFor(() => rmSync(folder, { recursive: true, force: true }), 10_000);
  },
);
