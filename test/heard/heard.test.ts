/*
 * Checks in a real browser what a screen reader or a high-contrast display gets from the program.
 * The tests up to the message menu share one page, opened once before them, and go in order: the
 * searches close their pages again, while the chat opened in the test of sent messages stays open
 * and gives the menu test its message. The contrast test opens a page of its own, and compares
 * pictures of elements instead of words.
 */
import type { Locator, Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";

/**
 * Exists in the page, so it can be used only inside `evaluate`.
 */
declare const program: Program;

const ana = 5020000001;
let page: Page;

beforeAll(async () => {
  page = await openProgram({ simulator: { answers: {} } }, { viewport: { width: 1024, height: 800 } });
  await row("Slow Hikers").waitFor();
});

const row = (title: string) => page.getByRole("option").filter({ hasText: title });

/** The row of which a screen reader tells while the keyboard is in the field above. */
const heardRow = () =>
  page.evaluate(() => {
    // An id that leads to no element throws below, so a dangling reference can't pass for `null`.
    const id = document.activeElement?.getAttribute("aria-activedescendant");
    return id ? document.getElementById(id)!.textContent : null;
  });

it.each([
  ["chatPicker", { titleKey: "chatForwardToTitle" }, "okafor", "Ben Okafor"],
  ["search", {}, "okafor", "Ben Okafor"],
  ["addPeople", {}, "bjorneriksen", "@bjorneriksen"],
] as const)(
  "says on the page %s which row the arrow keys are at, until something else is typed",
  async (name, input, query, found) => {
    await page.evaluate(([to, given]) => program.open(to, given as never), [name, input] as const);
    await page.getByRole("searchbox").last().waitFor();
    // No field needs a click first.
    await page.keyboard.type(query);
    await row(found).last().waitFor();
    // Finding something chooses nothing yet: the field has the focus, and no row is named.
    expect(await heardRow()).toBe(null);
    await page.keyboard.press("ArrowDown");
    await expect.poll(heardRow).toContain(found);
    await page.keyboard.press("Backspace");
    await expect.poll(heardRow).toBe(null);
    // With no row named, Enter must choose nothing: "okafor" less one letter leaves "okafo" in a
    // field that is still open.
    await page.keyboard.press("Enter");
    expect(await page.getByRole("searchbox").last().inputValue()).toBe(query.slice(0, -1));
    // The next case looks for the last search field, which must not be this one.
    await page.evaluate(() => program.closePages());
  },
);

it("walks from a chat's search into what it finds", async () => {
  await page.evaluate((chatId) => program.open("chatSearch", { chatId, title: "Ana Ferreira" }), ana);
  await page.getByRole("searchbox").last().fill("blue");
  await page.getByRole("listitem").filter({ hasText: "The kiln is open" }).waitFor();
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  // Here the focus itself moves into the results, whereas in the test above the field keeps it and
  // names the row.
  await page.keyboard.press("ArrowDown");
  expect(await focused()).toContain("The kiln is open");
  await page.keyboard.press("ArrowDown");
  expect(await focused()).toContain("the blue or the grey one");
  await page.keyboard.press("Enter");
  await page.getByRole("article").filter({ hasText: "the blue or the grey one" }).first().waitFor();
  await page.evaluate(() => program.closePages());
});

it("leads the keyboard to the line above what is new first", async () => {
  await row("Slow Hikers").click();
  await page.getByRole("main", { name: "Slow Hikers" }).waitFor();
  await page.getByRole("heading", { name: "New messages below" }).waitFor();
  const composer = page.getByRole("textbox", { name: "Message" });
  await composer.focus();
  const focused = () => page.evaluate(() => document.activeElement?.textContent);
  // Five steps back are the most it may take; the loop stops at the line, as one step more would
  // pass it.
  for (let step = 0; step < 5 && (await focused()) !== "New messages below"; step++)
    await page.keyboard.press("Shift+Tab");
  expect(await focused()).toBe("New messages below");
  await page.keyboard.press("ArrowDown");
  expect(await focused()).toContain("Count something else");
});

it("says once what became of a message", async () => {
  await row("Ana Ferreira").click();
  await page.getByText("The kiln is open").first().waitFor();
  const said = page.getByRole("log");
  // `undefined` lets the message through, `false` has it refused later and `true` at once. The log
  // tells of the first two, the status of the third.
  for (const [isRefusedAtOnce, text, words] of [
    [undefined, "Good morning", /^sent$/],
    [false, "Good day", /Good day, not sent$/],
    [true, "Good night", /^$/],
  ] as const) {
    // Replaces the rule for `sendMessage` alone; `answers` is there because `beforeAll` gave an
    // empty one.
    await page.evaluate(
      (rule) => Object.assign(program.simulator.answers!, { sendMessage: rule }),
      isRefusedAtOnce === undefined ? {} : { refused: 1, isRefusedAtOnce },
    );
    await page.getByRole("textbox", { name: "Message" }).pressSequentially(text);
    await page.keyboard.press("Enter");
    // `attached` is enough for the log, since `waitFor` otherwise wants it visible.
    if (isRefusedAtOnce) await page.getByRole("status").filter({ hasText: "Not sent" }).waitFor();
    else await said.filter({ hasText: words }).waitFor({ state: "attached" });
  }
  // Everybody was told of the last one.
  expect(await said.allInnerTexts()).not.toContainEqual(expect.stringContaining("Good night"));
  // What stayed there would be said again whenever a dialog closes.
  await expect.poll(() => said.allInnerTexts()).toEqual(["", ""]);
});

it("comes by everything that can be done with a message, with the Down key alone", async () => {
  // Taken from the chat that the test before left open.
  await page.getByRole("article").last().focus();
  await page.keyboard.press("Shift+F10");
  const entries = page.locator("[role^=menuitem]");
  await entries.first().waitFor();
  const all = await entries.count();
  // The whole markup tells entries apart: with 8 entries, 8 different ones must come by, and a key
  // that sticks or skips leaves fewer.
  const passed = new Set<string | null | undefined>();
  for (let step = 0; step < all; step++) {
    // Noted before the key, so that the entry focused at the opening counts as the first.
    passed.add(await page.evaluate(() => document.activeElement?.outerHTML));
    await page.keyboard.press("ArrowDown");
  }
  expect(passed.size).toBe(all);
  await page.keyboard.press("Escape");
});

it("with high contrast, shows what is chosen and nothing that is covered", async () => {
  const contrast = await openProgram({}, { forcedColors: "active", reducedMotion: "reduce" });
  await contrast.evaluate(async () => {
    const { td } = program.models!.openAccounts.active;
    const { id } = await td.query({ "@type": "getMe" });
    await td.query({ "@type": "createPrivateChat", user_id: id, force: true });
    // The same digits in the same number, so that once covered the two can differ only by what
    // shows through.
    for (const word of ["1234", "4321"]) {
      const text = {
        "@type": "formattedText" as const,
        text: word,
        entities: [
          {
            "@type": "textEntity" as const,
            offset: 0,
            length: 4,
            type: { "@type": "textEntityTypeSpoiler" as const },
          },
        ],
      };
      await td.query({
        "@type": "sendMessage",
        chat_id: id,
        input_message_content: { "@type": "inputMessageText", text, clear_draft: false },
      });
    }
    program.open("chat", { chatId: id, title: "Me" });
  });
  const look = async (element: Locator) => (await element.screenshot()).toString("base64");
  const covered = contrast.locator("article [role=button]").filter({ hasText: /^(1234|4321)$/ });
  await expect.poll(() => covered.count()).toBe(2);
  expect(await look(covered.first())).toBe(await look(covered.last()));
  await contrast.locator("article").last().focus();
  await contrast.keyboard.press("Shift+F10");
  await contrast.getByRole("menuitem", { name: "Delete" }).press("Enter");
  const box = contrast.getByRole("alertdialog").getByRole("checkbox").first();
  const ticked = await look(box);
  await box.press("Space");
  // Polled, because the tick may be drawn a moment after the key.
  await expect.poll(() => look(box)).not.toBe(ticked);
  await contrast.keyboard.press("Escape");

  await contrast.evaluate(() => program.open("proxyEdit", {}));
  const kind = contrast.getByRole("radio", { name: "MTProto" });
  const left = await look(kind);
  await kind.click();
  // Else the look of hovering could make the difference, and a choice that shows nothing would
  // pass.
  await contrast.mouse.move(0, 0);
  expect(await look(kind)).not.toBe(left);

  await contrast.evaluate(async () => {
    const { appLock } = program.models!;
    await appLock.setPin("1234");
    appLock.lock();
  });
  await contrast.getByText("Enter PIN").waitFor();
  const digit = contrast.locator('[class*="circle"]').first();
  const empty = await look(digit);
  // One digit doesn't complete the PIN, so the circles stay to be looked at.
  await contrast.keyboard.press("1");
  await expect.poll(() => look(digit)).not.toBe(empty);
});
