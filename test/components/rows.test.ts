import { expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import type { Handles } from "./rowsPage.tsx";

declare const handles: Handles;

it("keep their places before whoever reads further down, and show what is new at the top", async () => {
  const page = await openTestPage("test/components/rows.html");
  const names = Array.from({ length: 200 }, (_, index) => `${index} ${"a".repeat((index * 7) % 13)}`);
  const show = (shown: readonly string[]) => page.evaluate((all) => handles.show(all), shown);
  const topOf = async (name: string) => {
    await page.waitForTimeout(100);
    return page.getByText(name, { exact: true }).evaluate((row) => row.getBoundingClientRect().top);
  };
  const scrollTo = (top: number) =>
    page.locator("#scroller").evaluate((scroller, to) => scroller.scrollTo(0, to), top);
  await show(names);
  await scrollTo(2000);
  await page.waitForTimeout(200);
  const read = await page.evaluate(
    () => document.elementFromPoint(50, document.getElementById("scroller")!.offsetTop + 200)!.textContent!,
  );
  const top = await topOf(read);
  await show(["new", "another new one", ...names]);
  expect(await topOf(read)).toBeCloseTo(top, 0);
  await show(["new", ...names.slice(3)]);
  expect(await topOf(read)).toBeCloseTo(top, 0);

  await scrollTo(0);
  await page.getByText("new", { exact: true }).waitFor();
  await show(["the newest", "new", ...names]);
  expect(await topOf("the newest")).toBeGreaterThanOrEqual(0);
});
