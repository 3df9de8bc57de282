import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openAlone } from "../chats/everyPage.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { InputMethod } from "./InputMethod.ts";

declare const program: Program;

let page: Page;
let method: InputMethod;

beforeAll(async () => {
  page = await openProgram({ simulator: { answers: {} } }, { viewport: { width: 1024, height: 768 } });
  await page.getByRole("option").first().waitFor();
  page.setDefaultTimeout(8000);
  method = await InputMethod.of(page);
});

const closePages = () => page.evaluate(() => program.closePages());
const textbox = (name: string) => page.getByRole("textbox", { name }).last();

/** Runs in the page: gives the keyboard to a field of the page on top, once there is one. */
function enterField(): boolean {
  const kinds =
    "input:not([type=checkbox], [type=radio], [type=range], [type=file]), textarea, [contenteditable=true]";
  const field = [...document.querySelectorAll<HTMLElement>(kinds)].findLast(
    (one) => !one.closest("[inert]") && !one.matches(":disabled, [readonly]") && one.checkVisibility(),
  );
  field?.focus();
  return field !== undefined && document.activeElement === field;
}

/** Once nothing moves any more. */
async function readAtRest() {
  for (let before = await page.evaluate(readPage); ; ) {
    await page.waitForTimeout(120);
    const now = await page.evaluate(readPage);
    if (JSON.stringify(now) === JSON.stringify(before)) return now;
    before = now;
  }
}

/** Runs in the page: all that a key could change. */
function readPage() {
  const field = document.activeElement as HTMLInputElement;
  return {
    field: `${field.tagName} ${field.getAttribute("aria-label")}: ${field.value ?? field.textContent}`,
    titles: [...document.querySelectorAll("h1, h2")].map(({ textContent }) => textContent),
    marked: document.querySelectorAll("[aria-selected=true]").length,
    scrolled: [...document.querySelectorAll("*")].map(({ scrollTop }) => scrollTop).filter(Boolean),
  };
}

it.each([
  "chat",
  "channelPost",
  "search",
  "chatSearch",
  "chatPicker",
  "countryPicker",
  "editField",
  "nameGroup",
  "createChannel",
  "keywordBlocker",
] as const)("takes its keys for itself on the page %s", async (name) => {
  await openAlone(page, name);
  await page.waitForFunction(enterField);
  await method.compose("に", "にほ", "にほん");
  const before = await readAtRest();
  await method.press("PageUp", "ArrowDown", "ArrowLeft", " ", "Tab", "Escape", "Enter");
  expect(await readAtRest()).toEqual(before);
  await method.choose("");
  await closePages();
});

it.each([
  {
    open: () => openAlone(page, "proxyEdit"),
    field: "Port",
    typed: ["１", "１０", "１０８０"],
    shown: "1080",
  },
  {
    open: () => page.evaluate(() => program.models!.accounts.addAccount(program.models!.auth)),
    field: "Phone number",
    typed: ["８", "８１", "８１９０", "８１９０１２３４５６７８"],
    shown: "+81 90 1234 5678",
  },
  // Telegram counts the balloons once, though each takes two units of a text.
  {
    open: () => openAlone(page, "createChannel"),
    field: "Channel name",
    typed: ["🎈".repeat(127), `${"🎈".repeat(127)}👨‍👩‍👧`],
    shown: "🎈".repeat(127),
  },
])("is done before $field makes $shown of it", async ({ open, field, typed, shown }) => {
  await open();
  await textbox(field).focus();
  await page.keyboard.press("Control+a");
  await page.keyboard.press("Backspace");
  await method.compose(...typed);
  await method.choose(typed.at(-1)!);
  await expect.poll(() => textbox(field).inputValue()).toBe(shown);
  await page.evaluate(() => program.models!.accounts.cancelAddAccount(program.models!.auth));
  await closePages();
});

it("leaves nothing behind in a field that the lock has taken away", async () => {
  await openAlone(page, "keywordBlocker");
  const field = textbox("Enter keyword");
  await field.focus();
  await method.compose("ね", "ねこ");
  await page.evaluate(async () => {
    await program.models!.appLock.setPin("2580");
    program.models!.appLock.lock();
  });
  await page.getByRole("heading", { name: "Enter PIN" }).waitFor();
  await page.keyboard.type("2580");
  await expect.poll(() => field.inputValue()).toBe("ねこ");
  await page.getByRole("button", { name: "Add", exact: true }).last().click();
  await page.getByText("ねこ").waitFor();
  expect(await field.inputValue()).toBe("");
  await closePages();
});

it("isn't disturbed by a comment that comes back", async () => {
  const error = "400 CHAT_WRITE_FORBIDDEN";
  await openAlone(page, "channelPost");
  const field = textbox("Comment…");
  await field.focus();
  await setAnswers(page, { sendMessage: { refused: 1, takes: 300, isRefusedAtOnce: false, error } });
  await page.keyboard.type("First");
  await page.keyboard.press("Enter");
  await method.compose("に", "にほ");
  await page.getByRole("status").filter({ hasText: /\S/ }).first().waitFor();
  expect(await field.inputValue()).toBe("にほ");
  await method.compose("にほん");
  await method.choose("日本");
  await expect.poll(() => field.inputValue()).toBe("First\n日本");
});

it.each([
  { what: "a Russian keyboard", key: "ы" },
  { what: "a Greek keyboard", key: "σ" },
  { what: "an input method at work", key: "s", composed: "한" },
])("the browser saves no page by a key of $what", async ({ key, composed }) => {
  await openAlone(page, "nameGroup");
  await page.waitForFunction(enterField);
  if (composed) await method.compose(composed);
  await page.evaluate(() => {
    window.addEventListener("keydown", (event) => Object.assign(window, { pressed: event }), true);
  });
  await method.command(key, "KeyS", 83);
  const isRefused = () => page.evaluate(() => (window as { pressed?: Event }).pressed?.defaultPrevented);
  await expect.poll(isRefused).toBe(true);
  await closePages();
});
