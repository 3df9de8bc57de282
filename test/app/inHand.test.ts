import type { Page } from "playwright-core";
import { afterEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { getsKeyboard } from "../support/getsKeyboard.ts";

declare const program: Program;

const pin = "1234";

let page: Page;

afterEach(() => page.context().close());

async function open(): Promise<void> {
  page = await openProgram({ simulator: { answers: {} } }, { viewport: { width: 1280, height: 800 } });
  await page.evaluate((pin) => program.models!.appLock.setPin(pin), pin);
}

const pad = () => page.getByRole("heading", { name: "Enter PIN" });
const lock = async () => {
  await page.evaluate(() => program.models!.appLock.lock());
  await pad().waitFor();
};

/** Locks the program for so long. */
async function leave(ms = 200, type = () => page.keyboard.type(pin)): Promise<void> {
  await lock();
  await page.waitForTimeout(ms);
  await type();
  await pad().waitFor({ state: "detached" });
}

it("goes on with a photo story from where it was, however long the lock was there", async () => {
  await open();
  await page.locator("nav button", { hasText: "Moments" }).click();
  await page.getByRole("button", { name: "Stories" }).first().click();
  const story = page.getByRole("region", { name: "Stories" });
  const caption = story.getByText("Low tide");
  await caption.waitFor();
  /** Milliseconds of its five seconds. */
  const shown = () =>
    story.evaluate((view) => {
      const [time] = view.getAnimations({ subtree: true }).filter((one) => !(one instanceof CSSAnimation));
      return Number(time!.currentTime);
    });
  await expect.poll(shown).toBeGreaterThan(1000);
  for (const ms of [200, 5000]) {
    const before = await shown();
    await leave(ms);
    expect(await caption.isVisible()).toBe(true);
    expect(await shown()).toBeLessThan(before + 1500);
  }
  await caption.waitFor({ state: "detached" });
});
