/*
 * Checks that right-to-left text leaves the layout and the reading order intact. The first two
 * tests start the program with names turned into Hebrew and gather what `findTurned` reports from
 * inside each page; an empty list passes. The last one lets a contact send mixed Hebrew and Latin
 * messages and compares the order in which the words stand on the screen, measured by
 * `wordsFromLeft`, with the order expected.
 */
import { expect, it } from "vitest";
import type { messageText } from "../../protocol/generated/td.ts";
import { formatted } from "../../simulator/text/markup.ts";
import { everyPage, openAlone } from "./everyPage.ts";
import { findTurned } from "./findTurned.ts";
import { openProgram } from "./openProgram.ts";
import type { Program } from "./programPage.tsx";

declare const program: Program;

/**
 * Each test gets a page of its own, so nothing opened in one reaches the other.
 */
const openInHebrew = async () => {
  const page = await openProgram({ simulator: { history: 300 }, isInHebrew: true });
  await page.getByRole("option").first().waitFor();
  return page;
};

it("names in Hebrew leave every page as it is", { timeout: 600_000 }, async () => {
  const page = await openInHebrew();
  // The page's name goes in front of each fault, since all of them are compared in one list at the
  // end.
  const faults = (await page.evaluate(findTurned)).map((fault) => `chats, ${fault}`);
  for (const name of everyPage) {
    await openAlone(page, name);
    faults.push(...(await page.evaluate(findTurned)).map((fault) => `${name}, ${fault}`));
    await page.evaluate(() => program.closePages());
  }
  expect(faults).toEqual([]);
});

it("so they do among results, and in what is asked", async () => {
  const page = await openInHebrew();
  await openAlone(page, "chatInfo");
  await page.getByRole("button", { name: /^Leave/ }).click();
  await page.getByRole("alertdialog").waitFor();
  expect(await page.evaluate(findTurned)).toEqual([]);
  await page.keyboard.press("Escape");
  await page.evaluate(() => program.closePages());

  await openAlone(page, "search");
  // Latin letters still find something: only what the library tells is turned, while the simulator
  // keeps its texts.
  await page.getByRole("searchbox").last().fill("the");
  for (const kind of ["Message", "File"]) {
    await page.getByRole("tab", { name: kind, exact: true }).click();
    // `inHebrew` ends a turned name with "!" but keeps a file's ending, so these marks show that
    // results of the right kind have come.
    await page
      .getByRole("option", { name: kind === "File" ? ".pdf" : "!" })
      .first()
      .waitFor();
    expect(await page.evaluate(findTurned)).toEqual([]);
  }
});

/** What somebody writes, and what then stands there from left to right. Hebrew words are whole. */
const written: readonly (readonly [text: string, words: string])[] = [
  ["נפגשים ב 18:30 ליד Nero טוב?", "טוב? Nero ליד 18:30 ב נפגשים"],
  ["Dinner אצל דנה tonight?", "Dinner דנה אצל tonight?"],
  ["@benokafor ראית את זה?", "זה? את ראית @benokafor"],
  ["https://example.org/a/ זה הקישור", "הקישור זה https://example.org/a/"],
  ["המספר שלי +972 50 123 4567", "+972 50 123 4567 שלי המספר"],
  ["תמונות #Travel2026 בדרך", "בדרך #Travel2026 תמונות"],
  ["הקישור https://example.org/__long__/b כאן", "כאן https://example.org/ long /b הקישור"],
  ["קראו [iPhone החדש יצא](https://example.org/) היום", "היום יצא החדש iPhone קראו"],
  ["הפקודה ``npm i -D`` לא עובדת", "עובדת לא npm i -D הפקודה"],
];

/** Runs in the page. */
function wordsFromLeft(message: Element): string {
  const range = document.createRange();
  const words: { readonly left: number; readonly word: string }[] = [];
  const texts = document.createTreeWalker(message, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    // Leaves out text outside the message's own lines, and whatever stands in its corner.
    if (
      !node.parentElement!.closest("[data-format], [class*=lines]") ||
      node.parentElement!.closest("[data-corner]")
    )
      continue;
    // Words end where a text node ends, so a link with a bold part in its middle counts as three.
    for (const { 0: word, index } of (node as Text).data.matchAll(/\S+/g)) {
      const letters = [...word].map((letter, at) => {
        range.setStart(node, index + at);
        range.setEnd(node, index + at + 1);
        return { letter, left: range.getBoundingClientRect().left };
      });
      // Hebrew letters run from right to left, so such a word is given as written. Others are put
      // together by position: a number shown the wrong way round, "972+" for "+972", comes out
      // wrong and fails.
      const isHebrew = /[\u0590-\u05ff]/.test(word);
      letters.sort((a, b) => a.left - b.left);
      words.push({
        left: letters[0]!.left,
        word: isHebrew ? word : letters.map(({ letter }) => letter).join(""),
      });
    }
  }
  // Compares only the left edges, so the message has to fit on one line. The wide window of the
  // test sees to that.
  return words
    .sort((a, b) => a.left - b.left)
    .map(({ word }) => word)
    .join(" ");
}

it("what people write stands as they read it, with links, names and numbers in it", async () => {
  // `program.receive` needs the open world; without the option there is none to write into.
  const page = await openProgram({ isOpenWorld: true }, { viewport: { width: 1000, height: 800 } });
  await page.getByRole("option").filter({ hasText: "Ana Ferreira" }).click();
  await page.locator("[data-bubble-row]").last().waitFor();
  for (const [source, words] of written) {
    const text = formatted(source);
    await page.evaluate((text) => {
      program.receive("Ana Ferreira", {
        content: { "@type": "messageText", text } as messageText,
      });
    }, text);
    // Searches for the text without its markup, as the bubble shows it.
    const message = page.locator("[data-bubble-row]").filter({ hasText: text.text });
    await message.waitFor();
    expect(await message.evaluate(wordsFromLeft)).toBe(words);
  }
  // A short quote with a longer answer still begins at its own side.
  await page.evaluate((text) => {
    program.receive("Ana Ferreira", { content: { "@type": "messageText", text } as messageText });
  }, formatted("> קצר\nתשובה ארוכה הרבה יותר מהציטוט"));
  const quote = page.locator("blockquote").filter({ hasText: "קצר" });
  const roomBefore = await quote.evaluate((element) => {
    const words = document.createRange();
    words.selectNodeContents(element);
    // The gap on the right: a quote that ends at 500 with words ending at 488 leaves 12. Words at
    // the left side would leave far more than 30.
    return element.getBoundingClientRect().right - words.getBoundingClientRect().right;
  });
  expect(roomBefore).toBeLessThan(30);
});
