/*
 * Tests the sheet for long posts on the composer's test page, with keys and clicks, and compares
 * the result with the requests that the simulated account recorded. The tests share one page and
 * one chat, so the field is emptied before each. `open` starts the sheet from whatever the chat's
 * draft holds; sending, editing or discarding then decides what becomes of that text.
 */
import type { Page } from "playwright-core";
import { afterEach, beforeAll, beforeEach, expect, it } from "vitest";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { openTestPage } from "../support/openTestPage.ts";
import type { Handles } from "./composerPage.tsx";

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openTestPage("test/composer/composer.html", {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
  });
});

beforeEach(async () => {
  // The keys go to whatever has the focus, so the click has to come first.
  await field().click();
  await press("Control+a", "Backspace");
});

afterEach(() => page.evaluate(() => handles.account.allow("sendMessage")));

const field = () => page.getByRole("textbox").first();
const sheet = () => page.getByRole("dialog");
const press = async (...keys: string[]) => {
  for (const key of keys) await page.keyboard.press(key);
};
const use = (name: string) =>
  page.getByRole("toolbar").getByRole("button", { name, exact: true }).first().click();
/**
 * The list grows across the tests, so they compare its length with an earlier one or look at its
 * last entry.
 */
const sent = (type: string) => page.evaluate((name) => handles.account.sent(name), type);
const draft = () => page.evaluate(() => handles.vm.writing.text);
const marked = (offset: number, length: number, type: string) =>
  expect.objectContaining({ offset, length, type: { "@type": `textEntityType${type}` } });

/**
 * Returns only when the sheet's text has the keyboard, because the tests type right afterwards
 * without a click.
 */
async function open(): Promise<void> {
  await page.evaluate(() => handles.writeLongPost());
  await getsKeyboard(sheet().getByRole("textbox").first());
}

it("sends what was written once, however often Send is pressed", async () => {
  await page.keyboard.type("Plan");
  await open();
  await use("Heading");
  // The new line keeps the two formats apart: the heading stays on "Plan", and italic holds for
  // what is typed next.
  await press("End", "Enter");
  await use("Italic");
  await page.keyboard.type("soon");
  await use("Table");
  // The table brings a second text field of this name, so a count of 2 shows that it has arrived.
  await expect.poll(() => sheet().getByRole("textbox", { name: "Enter rich text" }).count()).toBe(2);
  await sheet().getByRole("textbox", { name: "2, 1", exact: true }).fill("tea");
  // Enter goes on to the next cell, so "cake" lands beside "tea" in the second column.
  await press("Enter");
  await page.keyboard.type("cake");
  const before = (await sent("sendMessage")).length;
  await sheet().getByRole("button", { name: "Send" }).dblclick();
  await sheet().waitFor({ state: "detached" });
  await expect.poll(async () => (await sent("sendMessage")).length).toBe(before + 1);
  // In the sent text the heading has become bold and the table is drawn with bars and dashes.
  // "Plan" fills 0 to 3 and the line break 4, so "soon" starts at 5.
  expect((await sent("sendMessage")).at(-1)).toMatchObject({
    input_message_content: {
      text: {
        text: expect.stringMatching(/^Plan\nsoon\n\n\| Column 1 .*\n\| -+ .*\n\| tea +\| cake +\| +\|\n/),
        entities: [marked(0, 4, "Bold"), marked(5, 4, "Italic")],
      },
    },
  });
  expect((await draft()).text).toBe("");
});

it("an edited message keeps its formatting and links", async () => {
  const entities = await page.evaluate(() => {
    const message = handles.vm.messages.findLast(
      (one) => one.isOutgoing && one.contentType === "messageText",
    )!;
    // Offsets are UTF-16 units: "one " takes 0 to 3, the balloon 4 and 5, a space 6, and "two" 7
    // to 9.
    handles.vm.setEdit({
      ...message,
      id: message.id,
      sourceText: "one 🎈 two",
      sourceEntities: [
        { offset: 4, length: 2, type: "textEntityTypeCustomEmoji", customEmojiId: 7n },
        { offset: 7, length: 3, type: "textEntityTypeTextUrl", url: "https://example.org" },
      ],
    });
    // These are the ranges as the draft holds them before the sheet opens; the sent edit must have
    // just as many, though "!" was typed right behind the link.
    return handles.vm.writing.text.entities;
  });
  await open();
  await press("Control+End");
  await page.keyboard.type("!");
  await sheet().getByRole("button", { name: "Edit" }).click();
  await expect.poll(async () => (await sent("editMessageText")).length).toBeGreaterThan(0);
  const edit = (await sent("editMessageText")).at(-1);
  expect(edit).toMatchObject({ input_message_content: { text: { text: "one 🎈 two!" } } });
  const { text } = edit!.input_message_content as { text: { entities: unknown[] } };
  expect(text.entities).toHaveLength(entities.length);
});

it("what was written stays when it is too long and when its price is too high", async () => {
  await open();
  // One more than the 4096 that are allowed, put in as one piece instead of 4097 key presses.
  await page.keyboard.insertText("x".repeat(4097));
  await sheet().getByText("1 character too many").waitFor();
  const send = sheet().getByRole("button", { name: "Send" }).first();
  // Counted before both attempts, since neither the text that is too long nor the price that is
  // declined may send anything.
  const before = (await sent("sendMessage")).length;
  await send.click();
  await press("Control+a");
  await use("Bold");
  await page.keyboard.insertText("Dear");
  await page.evaluate(() => Object.assign(handles.vm, { paidMessageStarCount: 5 }));
  await send.click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  expect(await sheet().getByRole("textbox").innerText()).toBe("Dear");
  expect((await sent("sendMessage")).length).toBe(before);
  // Without a price the same text goes out unasked. The chat is shared, so the price must not stay
  // for the next test either.
  await page.evaluate(() => Object.assign(handles.vm, { paidMessageStarCount: 0 }));
  await send.click();
  await sheet().waitFor({ state: "detached" });
});

it("is kept while it is written, and asks before it is thrown away", async () => {
  await page.keyboard.type("Before");
  await open();
  await page.keyboard.type(" and after");
  // The draft follows the sheet while it is being written, though not necessarily at once, hence
  // the poll.
  await expect.poll(async () => (await draft()).text).toBe("Before and after");
  await sheet().getByRole("button", { name: "Cancel" }).click();
  // This "Cancel" answers the question and not the sheet, so the sheet stays open with its text.
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("alertdialog").waitFor({ state: "detached" });
  expect(await sheet().getByRole("textbox").innerText()).toBe("Before and after");
  await sheet().getByRole("button", { name: "Cancel" }).click();
  await page.getByRole("button", { name: "Discard" }).click();
  await sheet().waitFor({ state: "detached" });
  // Discarding brings back what the field held before the sheet was opened, without " and after".
  await expect.poll(() => field().innerText()).toBe("Before");
  // Nothing is changed this time, so "Cancel" closes the sheet without a question.
  await open();
  await sheet().getByRole("button", { name: "Cancel" }).click();
  await sheet().waitFor({ state: "detached" });
});
