import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import type { PageName } from "../../src/navigation/Pages.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { appears } from "../support/appears.ts";
import { restingBox } from "../support/restingBox.ts";

declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram(
    { simulator: { answers: {} } },
    { permissions: ["clipboard-read", "clipboard-write"] },
  );
  await page.getByRole("option").first().waitFor();
});
beforeEach(() => page.evaluate(() => program.closePages()));

const theme = () =>
  page.evaluate(() => {
    const { mode, brandColor, interfaceScale } = program.models!.theme;
    return { mode, brandColor, interfaceScale };
  });

it("keeps the slider under the finger while the interface grows", async () => {
  await page.evaluate(() => program.open("appearance", {}));
  const slider = page.getByRole("slider", { name: "Interface Size" });
  await slider.scrollIntoViewIfNeeded();
  // Waits until the page has come in.
  await slider.hover();
  const { x, y, width, height } = (await slider.boundingBox())!;
  const middle = y + height / 2;
  await page.mouse.move(x + width * 0.4, middle);
  await page.mouse.down();
  await page.mouse.move(x + width * 0.8, middle, { steps: 10 });
  await expect.poll(async () => (await theme()).interfaceScale).toBeGreaterThan(1.25);
  await expect
    .poll(async () => {
      const box = (await slider.boundingBox())!;
      return Math.abs(box.y + box.height / 2 - middle);
    })
    .toBeLessThan(12);
  await page.mouse.up();
  await slider.press("Home");
  await expect.poll(() => slider.getAttribute("aria-valuetext")).toBe("66%");
  await page.evaluate(() => {
    program.models!.theme.interfaceScale = 1;
  });
});

it("takes over a copied look, and nothing of a broken one", async () => {
  await page.evaluate(() => program.open("appearance", {}));
  await page.getByRole("radio", { name: "Dark" }).click();
  await page.getByRole("button", { name: "Copy theme link" }).click();
  await appears(page, "Theme link copied");
  const link = await page.evaluate(() => navigator.clipboard.readText());
  await page.getByRole("radio", { name: "Light" }).click();

  const paste = async (text: string) => {
    await page.evaluate((copied) => navigator.clipboard.writeText(copied), text);
    await page.getByRole("button", { name: "Import from clipboard" }).click();
  };
  await paste(link.slice(0, -9));
  await appears(page, "No valid theme link in clipboard");
  expect((await theme()).mode).toBe("light");
  await paste(` ${link}\n`);
  await appears(page, "Theme applied");
  expect((await theme()).mode).toBe("dark");
});

it("gives back the program's own colour on another tap, and no double click does", async () => {
  await page.evaluate(() => program.open("appearance", {}));
  const { brandColor: own } = await theme();
  const turquoise = page.getByRole("radio", { name: "Turquoise" });
  await turquoise.dblclick();
  await expect.poll(() => turquoise.getAttribute("aria-checked")).toBe("true");
  const red = page.getByRole("radio", { name: "Red" });
  await red.click();
  await page.waitForTimeout(600);
  await red.click();
  await expect.poll(async () => (await theme()).brandColor).toBe(own);
});

it("translates into the program's language again", async () => {
  await page.evaluate(() => program.open("translationSettings", {}));
  const target = page.getByRole("button", { name: /^Target Language/ });
  for (const [language, code] of [
    ["Italiano", "it"],
    ["Zelk language", "en"],
  ]) {
    await target.click();
    await page.getByRole("button", { name: language!, exact: true }).click();
    await expect.poll(() => page.evaluate(() => program.models!.translation.targetLanguageCode)).toBe(code);
  }
});

it("shows the last of several icons that the arrow keys chose", async () => {
  await page.evaluate(() => {
    const link = Object.assign(document.createElement("link"), { rel: "icon" });
    document.head.append(link);
    program.open("appIcon", {});
  });
  await page.getByRole("radio", { name: "Default" }).focus();
  await page.evaluate(() => {
    for (let press = 0; press < 3; press++)
      document.activeElement!.dispatchEvent(
        new KeyboardEvent("keydown", { key: "ArrowDown", bubbles: true }),
      );
  });
  await expect
    .poll(() => page.getByRole("radio", { name: "Purple" }).getAttribute("aria-checked"))
    .toBe("true");
  await expect.poll(() => page.evaluate(() => program.models!.appIcons.selected.key)).toBe("purple");
});

it("keeps the texts that were there when a language pack doesn't come, and tries again", async () => {
  const refusePacks = (refused: number) => setAnswers(page, { getLanguagePackStrings: { refused } });
  await refusePacks(1);
  await page.evaluate(() => program.open("telegramLanguage", {}));
  await page.getByRole("radio", { name: /^Deutsch/ }).click();
  await page.getByText("Failed to load Telegram languages").waitFor();
  expect(await page.getByRole("radio", { name: /^English/ }).getAttribute("aria-checked")).toBe("true");
  await refusePacks(0);
  await page.getByRole("button", { name: "Try again" }).click();
  await expect
    .poll(() => page.getByRole("radio", { name: /^Deutsch/ }).getAttribute("aria-checked"))
    .toBe("true");
  expect(await page.getByText("Failed to load Telegram languages").count()).toBe(0);
});

it("fits the bubbles of an open chat to another text size", async () => {
  const widths = () =>
    page.locator("[data-bubble-row]").evaluateAll((rows) => rows.map((row) => row.children[1]!.clientWidth));
  const setScale = (scale: number) =>
    page.evaluate((fontScale) => {
      program.models!.theme.fontScale = fontScale;
    }, scale);
  await setScale(0.8);
  await page.evaluate(() => program.open("chatSample", {}));
  await restingBox(page.locator("[data-bubble-row]").last());
  const small = await widths();
  await setScale(1.4);
  await expect.poll(widths).not.toEqual(small);
  await setScale(0.8);
  await expect.poll(widths).toEqual(small);
});

const pages: readonly PageName[] = [
  "settings",
  "editProfile",
  "notificationSettings",
  "privacySecurity",
  "appLockSettings",
  "generalSettings",
  "languageSettings",
  "featureSettings",
  "appearance",
  "displaySettings",
  "fontSettings",
  "monospaceFont",
  "translationSettings",
  "summarySettings",
  "proxySettings",
];

/** Runs in the page: our own words that end in "…", in each language. */
async function findCutWords(): Promise<string[]> {
  const { locale } = program.models!;
  const found: string[] = [];
  for (const tag of ["de", "fr", "es", "ja", "ko", "zh-Hans", "zh-Hant", "en"]) {
    const [language = "", script] = tag.split("-");
    locale.locale = { language, script };
    await locale.apply();
    await new Promise((resolve) => setTimeout(resolve, 20));
    const own = "body :not([inert], [inert] *, [dir=auto], [dir=auto] *)";
    for (const element of document.querySelectorAll(own)) {
      const hasText = [...element.childNodes].some(({ nodeType }) => nodeType === Node.TEXT_NODE);
      if (!hasText || element.scrollWidth <= element.clientWidth) continue;
      if (getComputedStyle(element).overflowX !== "visible") found.push(`${tag}: ${element.textContent}`);
    }
  }
  return found;
}

it("settings cut off no words on a phone, in any language and with the largest letters", async () => {
  const setFontScale = (scale: number) =>
    page.evaluate((value) => {
      program.models!.theme.fontScale = value;
    }, scale);
  await setFontScale(1.4);
  const found: string[] = [];
  for (const name of pages) {
    await page.evaluate((name) => program.open(name, {} as never), name);
    await page.getByRole("button", { name: "Back", exact: true }).waitFor();
    found.push(...(await page.evaluate(findCutWords)).map((words) => `${name}, ${words}`));
    await page.evaluate(() => program.closePages());
  }
  await setFontScale(1);
  expect(found).toEqual([]);
});
