import { expect, it } from "vitest";
import type { Program } from "../chats/programPage.tsx";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";

type Wait = (run: (...given: unknown[]) => void, ...more: unknown[]) => number;

declare const program: Program;
/** How often something that the page had waited for has woken it. */
declare let wakings: number;

/** What looks at the clock or at the window now and then. */
const fewWakings = 3;
const restMs = 5000;

it("a page that nobody touches does nothing", async () => {
  const page = await openPage({ locale: "en" });
  await page.addInitScript(() => {
    Object.assign(window, { wakings: 0 });
    for (const name of ["setTimeout", "setInterval", "requestAnimationFrame"] as const) {
      const wait = window[name].bind(window) as Wait;
      const counted: Wait = (run, ...more) =>
        wait(
          (...given) => {
            wakings += 1;
            run(...given);
          },
          ...more,
        );
      Object.assign(window, { [name]: counted });
    }
  });
  await page.goto(pageAddress("test/chats/program.html"));
  await page.waitForFunction(() => "program" in window);
  await page.evaluate(() => program.start());
  // His name has a sticker beside it that moves.
  await page.getByRole("option", { name: "Ben Okafor" }).click();
  const wakingsAtRest = async () => {
    const before = await page.evaluate(() => wakings);
    await page.waitForTimeout(restMs);
    return (await page.evaluate(() => wakings)) - before;
  };
  // At first it loads what may be needed soon.
  await expect.poll(wakingsAtRest, { timeout: 60_000 }).toBeLessThanOrEqual(fewWakings);
});
