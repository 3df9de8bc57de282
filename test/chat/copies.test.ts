import type { Locator, Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import type { formattedText } from "../../protocol/generated/td.ts";
import { openTestPage } from "../support/openTestPage.ts";
import type { Handles } from "./screenPage.tsx";

declare const handles: Handles;

const motley = "Everything at once: bold";
let page: Page;
/** As its writer sent it. */
let original: formattedText;

/** The messages of the chat that have the words, the newest first. */
const find = (query: string) =>
  page.evaluate(async (query) => {
    const { client } = handles;
    const { chat_ids } = await client.query({ "@type": "searchChats", query: "Scrapbook", limit: 1 });
    const { messages } = await client.query({
      "@type": "searchChatMessages",
      chat_id: chat_ids[0]!,
      query,
      filter: { "@type": "searchMessagesFilterEmpty" },
      from_message_id: 0,
      offset: 0,
      limit: 10,
    });
    const nothing: formattedText = { "@type": "formattedText", text: "", entities: [] };
    return messages.map(({ id, content }) => ({
      id,
      text: content["@type"] === "messageText" ? content.text : nothing,
    }));
  }, query);

beforeAll(async () => {
  page = await openTestPage("test/chat/screen.html", {
    viewport: { width: 500, height: 900 },
    permissions: ["clipboard-read", "clipboard-write"],
  });
  original = await openAt(motley);
});

async function openAt(text: string): Promise<formattedText> {
  const found = (await find(text)).at(-1)!;
  await page.evaluate((id) => handles.open("Scrapbook", id), found.id);
  await bubble(text).waitFor();
  await page.evaluate(() => handles.stood());
  return found.text;
}

const bubble = (text: string) =>
  page.locator("[data-bubble-row]:not([data-covered] *)", { hasText: text }).first();

/** From a place in one text to a place in another. */
async function select(from: Locator, start: number, to: Locator, end: number): Promise<void> {
  const last = await to.elementHandle();
  await from.evaluate(
    (first, { start, last, end }) => {
      const textIn = (element: Element) => {
        const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
        return walker.nextNode()!;
      };
      getSelection()!.setBaseAndExtent(textIn(first), start, textIn(last as Element), end);
    },
    { start, last, end },
  );
  await page.keyboard.press("Control+c");
}

/** What comes out of the field where it was pasted and sent. */
async function paste(): Promise<formattedText> {
  const before = (await find("")).length;
  await page.locator("[contenteditable=true]:not([data-covered] *)").click();
  await page.keyboard.press("Control+v");
  await page.keyboard.press("Enter");
  await expect.poll(async () => (await find("")).length).toBeGreaterThan(Math.min(9, before));
  return (await find(""))[0]!.text;
}

/** Without what Telegram finds by itself. */
function written({ text, entities }: formattedText): string[] {
  const own = entities.filter(
    ({ type }) => !/(Mention|Hashtag|Cashtag|Command|Address|Number)$/.test(type["@type"]),
  );
  const pieces = own.map(({ offset, length, type }) => {
    const { "@type": name, ...more } = type;
    return `${text.slice(offset, offset + length)}: ${name.slice(14)} ${Object.values(more)}`.trim();
  });
  return [text, ...pieces.sort()];
}

it("a copied message is the same when it is pasted, with its covers and links", async () => {
  await bubble(motley).getByText("Everything at once").first().click({ button: "right" });
  await page.getByRole("menuitem", { name: "Copy" }).click();
  expect(written(await paste())).toEqual(written(original));
});

it("so is selected text, also a part of a link or of code, without what only stands around it", async () => {
  const text = bubble(motley).locator("[dir=auto]").first();
  const emoji = bubble(motley).locator("[data-format*=CustomEmoji]").last();
  // What is covered stays where it is.
  await select(text, 0, emoji, 2);
  expect((await paste()).text).toBe(original.text.replace("the butler did it", ""));
  await bubble(motley).getByRole("button", { name: "•••" }).click();
  await select(text, 0, emoji, 2);
  expect(written(await paste())).toEqual(written(original));

  const link = bubble(motley).getByRole("link", { name: "a link with a name" });
  await select(link, 2, link, 6);
  expect(written(await paste())).toEqual(["link", "link: TextUrl https://example.org/bread"]);

  await openAt("export function greet");
  const code = bubble("export function greet");
  await select(code.getByText("ts", { exact: true }), 0, code.locator("pre span").first(), 15);
  expect(written(await paste())).toEqual(["export function", "export function: PreCode ts"]);
});

it("what is selected across messages are their words, without those of the program", async () => {
  await openAt("Pineapple on pizza?");
  const copied = async (from: Locator, to: Locator, end: number) => {
    await select(from, 0, to, end);
    return page.evaluate(() => navigator.clipboard.readText());
  };
  const quiz = bubble("Which tram goes").getByText("Which tram goes to the harbour?");
  const task = bubble("Before the picnic").getByText("Something with lemon");
  expect((await copied(quiz, task, 9)).split("\n")).toEqual([
    "Which tram goes to the harbour?",
    "5",
    "11",
    "Every tram, if you wait long enough",
    "Pineapple on pizza?",
    "Yes",
    "No",
    "Before the picnic",
    "Blankets",
    "Something",
  ]);
  await openAt("opens on Friday");
  const post = bubble("How much water");
  await post.locator(".katex").first().waitFor({ state: "attached" });
  const whole = await copied(
    post.getByText("Plant", { exact: true }),
    post.getByText("Questions go below"),
    9,
  );
  expect(whole).toMatch(
    /^Plant\tLitres a day\tMood\nTomatoes\t1.5\tthirsty\n.*\nBasil\t0.3\teasily offended\nThe formula\n/,
  );
  expect(whole).toMatch(/\nFor a pot of radius r and height h:\nV = .frac.*\n.*Questions$/s);
});

it("of several selected messages the words are copied, one below the other", async () => {
  await openAt(motley);
  const welcome = "Welcome! Rules: there are no rules. Post whatever made you smile.";
  await bubble("Show-off").getByText("Show-off").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Select multiple" }).click();
  await bubble("Welcome!").click({ force: true });
  await page.keyboard.press("Control+c");
  await expect
    .poll(() => page.evaluate(() => navigator.clipboard.readText()))
    .toBe(`${welcome}\nEverything at once\n\nShow-off 😁`);
});

it("from a protected chat nothing is copied", async () => {
  await page.evaluate(() => navigator.clipboard.writeText("as before"));
  await page.evaluate(() => handles.open("Hausmusik am Kanal 🎻"));
  await page.locator("[data-protected] [data-bubble-row]").last().waitFor();
  await page.evaluate(() => handles.stood());
  await page.evaluate(() => getSelection()!.selectAllChildren(handles.scroller()!));
  await page.keyboard.press("Control+c");
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe("as before");
});

it("selected text can be dragged into the next message as it is", async () => {
  await openAt(motley);
  const dropped = await bubble(motley)
    .locator("[data-format*=Bold]")
    .first()
    .evaluate((bold) => {
      getSelection()!.selectAllChildren(bold);
      const dataTransfer = new DataTransfer();
      const options = { bubbles: true, cancelable: true, dataTransfer };
      bold.firstChild!.dispatchEvent(new DragEvent("dragstart", options));
      const fields = [...document.querySelectorAll("[contenteditable=true]")];
      fields.find((field) => !field.closest("[data-covered]"))!.dispatchEvent(new DragEvent("drop", options));
      return dataTransfer.getData("text/plain");
    });
  expect(dropped).toBe("bold");
  await page.keyboard.press("Enter");
  await expect.poll(async () => written((await find(""))[0]!.text)).toEqual(["bold", "bold: Bold"]);
});
