import { afterAll, beforeAll, describe, expect, it } from "vitest";
import { RealScreen } from "../support/RealScreen.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { RealWindow } from "./RealWindow.ts";

describe.skipIf(RealScreen.isMissing)("a real window whose page is loading", () => {
  let screen: RealScreen;
  let window: RealWindow;

  const hasBegun = () => window.ask<boolean>("document.querySelector('[role=option]') !== null");

  beforeAll(async () => {
    screen = await RealScreen.open();
    window = await RealWindow.open(screen, (await runSetUpHost()).address);
  });
  afterAll(async () => {
    await window.close();
    await screen.close();
  });

  it("begins all the same when somebody presses Escape", async () => {
    await expect.poll(hasBegun).toBe(true);
    screen.xdotool("key", "F5");
    const isLoading = () => window.ask("document.readyState === 'interactive'").catch(() => false);
    await expect.poll(isLoading, { interval: 1 }).toBe(true);
    screen.xdotool("key", "Escape");
    await expect.poll(hasBegun).toBe(true);
  });
});
