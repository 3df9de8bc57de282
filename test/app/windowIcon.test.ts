import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;

it("the window's icon follows a burst of messages without a drawing for each, and is empty at once when locked", async () => {
  const page = await openProgram();
  // The program itself counts nothing then.
  await page.evaluate(() => program.openWithDecoyPin());
  const found = await page.evaluate(async () => {
    const wait = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
    const icon = Object.assign(document.createElement("link"), { rel: "icon" });
    document.head.append(icon);
    const shown = () => `${document.title} ${icon.href}`;
    const badge = program.models!.windowIcon["zelk/app_badge"];
    let drawings = 0;
    const { decode } = HTMLImageElement.prototype;
    HTMLImageElement.prototype.decode = async function () {
      drawings += 1;
      await decode.call(this);
      // Later ones may end before earlier ones.
      await wait(500 / drawings);
    };
    await badge.setBadge({ count: 0 });
    const none = shown();
    await badge.setBadge({ count: 7 });
    const seven = shown();

    drawings = 0;
    const start = performance.now();
    const during = new Set<string>();
    const pushes: Promise<void>[] = [];
    for (let count = 300; count >= 7; count--) {
      pushes.push(badge.setBadge({ count }));
      await wait(5);
      during.add(shown());
    }
    await Promise.all(pushes);
    const burst = { last: shown(), changes: during.size, drawings, ms: performance.now() - start };

    drawings = 0;
    const late = badge.setBadge({ count: 8 });
    while (drawings === 0) await wait(5);
    void badge.setBadge({ count: 0 });
    const locked = shown();
    await late;
    return { none, seven, burst, locked, later: shown() };
  });
  const { none, seven, burst, locked, later } = found;
  expect(seven.slice(0, 14)).toBe("(7) Zelk data:");
  expect([burst.last === seven, locked === none, later === none]).toEqual([true, true, true]);
  expect(burst.changes).toBeGreaterThan(2);
  // A busy machine has more time for them.
  expect(burst.drawings).toBeLessThan(2 + burst.ms / 300);
});
