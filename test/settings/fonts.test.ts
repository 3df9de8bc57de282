import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

declare const program: Program;

/** What the text is drawn with: its first family that the page has loaded. */
const fontOf = (page: Page, text: string) =>
  page
    .getByText(text, { exact: true })
    .last()
    .evaluate((element) => {
      const families = getComputedStyle(element).fontFamily.split(", ");
      return families.map((name) => name.replaceAll('"', ""))[0];
    });

it("a font that was chosen holds everywhere at once, and after a restart without a network", async () => {
  const page = await openProgram({ hasFonts: true });
  await page.evaluate(() => program.open("textFonts", {}));
  await page.getByText("Add Text Font").click();
  const search = page.getByPlaceholder("Search fonts");

  // By keyboard alone; one that the web doesn't give stays out, and the page open.
  await search.fill(" LOBSTER ");
  await search.press("ArrowDown");
  await search.press("Enter");
  await page.getByRole("option", { name: "Lobster, Download failed" }).waitFor();
  await search.fill("pacifico");
  await search.press("ArrowDown");
  await search.press("Enter");
  await page.getByRole("button", { name: "Remove: Pacifico" }).waitFor();
  // Scrolling past a thousand fonts and searching ask for none.
  expect(await page.evaluate(() => program.asked.length)).toBe(3);

  await page.evaluate(() => program.closePages());
  await expect.poll(() => fontOf(page, "Contacts")).toBe("Pacifico");
  const kept = await page.evaluate(() => program.leave());
  await page.context().close();

  const next = await openProgram({ ...kept, hasFonts: false });
  expect(await fontOf(next, "Contacts")).toBe("Pacifico");
  await expect
    .poll(() => next.evaluate(() => [...document.fonts].some(({ family }) => family === "Pacifico")))
    .toBe(true);
});

it("an emoji font that the user turned away from while it came isn't put in place of the newer choice", async () => {
  const page = await openProgram({ hasFonts: true });
  await page.evaluate(() => program.open("emojiFont", {}));
  const option = (name: RegExp, selected?: boolean) => page.getByRole("option", { name, selected });
  await option(/Twemoji/).waitFor();
  await page.evaluate(() => {
    const rows = [...document.querySelectorAll<HTMLElement>('[role="option"] > div')];
    rows[1]!.click();
    rows[0]!.click();
  });
  await page.waitForTimeout(500);
  await option(/System default/, true).waitFor();
  await option(/Twemoji/).click();
  await option(/Twemoji/, true).waitFor();
});

it("a build without a list of emoji fonts offers the system's, and speaks of no catalog", async () => {
  const page = await openProgram({ settings: { emojiFontManifestUrl: "" } });
  await page.evaluate(() => program.open("emojiFont", {}));
  await page.getByRole("option", { name: /System default/, selected: true }).waitFor();
  expect(await page.getByText("catalog").count()).toBe(0);
});

it("whoever removes fonts by keyboard goes on at the next one, and at last on the page", async () => {
  const page = await openProgram({ preferences: { fontFallbackChain: ["Inter", "Lato"] } });
  await page.evaluate(() => program.open("textFonts", {}));
  const focused = () => page.evaluate(() => document.activeElement?.closest("li, [tabindex]")?.textContent);
  await page.getByRole("button", { name: "Remove: Inter" }).press("Enter");
  await expect.poll(focused).toMatch(/^Lato/);
  await page.getByRole("button", { name: "Remove: Lato" }).press("Enter");
  await expect.poll(focused).toMatch(/^Text Font/);
});
