import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { appears } from "../support/appears.ts";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { restingBox } from "../support/restingBox.ts";

declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram({ simulator: { answers: {} } });
  await page.getByRole("button", { name: "Contacts" }).click();
});

const contacts = () => page.getByRole("listbox", { name: "Friends" }).getByRole("option");

it("leads by keyboard from a name to somebody whom the user doesn't know yet", async () => {
  await contacts().first().waitFor();
  await page.getByRole("button", { name: "Add friend/group" }).click();
  await page.getByRole("searchbox").fill("bjorneriksen");
  await page.getByRole("option", { name: "Björn Eriksen" }).waitFor();
  await page.keyboard.press("ArrowDown");
  await page.keyboard.press("Enter");
  await page.getByRole("option", { name: "Björn Eriksen" }).waitFor({ state: "hidden" });
  for (let depth = 0; depth < 2; depth++) await page.keyboard.press("Escape");
  await contacts().first().waitFor();
});

it("draws a line between names, however coarse the screen", async () => {
  const { x, y, height } = await restingBox(contacts().first());
  const clip = { x: x + 100, y: y + height - 2, width: 100, height: 4 };
  const withLine = await page.screenshot({ clip });
  await page.addStyleTag({ content: "* { --color-separator: transparent !important }" });
  expect(withLine.equals(await page.screenshot({ clip }))).toBe(false);
});

it("goes from tab to tab with the arrow keys, and past them with the Tab key", async () => {
  const tab = (name: string) => page.getByRole("tab", { name, selected: true });
  await tab("Friends").focus();
  for (const [key, name] of [
    ["ArrowRight", "Group chat"],
    ["ArrowLeft", "Friends"],
    ["ArrowLeft", "Bots"],
    ["ArrowRight", "Friends"],
  ] as const) {
    await page.keyboard.press(key);
    await getsKeyboard(tab(name));
  }
  await page.keyboard.press("Tab");
  await page.locator("[role=listbox]:focus").waitFor();
});

it("doesn't make a group of a double click on those who belong to it", async () => {
  await page.getByRole("button", { name: "Add friend/group" }).click();
  await page.getByRole("button", { name: "Create group" }).click();
  const people = page.getByRole("listbox", { name: "Start group chat" });
  await people.getByRole("option", { name: "Ana Ferreira" }).click();
  const next = await restingBox(page.getByRole("button", { name: "Done (1)" }));
  await page.mouse.click(next.x + next.width / 2, next.y + next.height / 2);
  const done = await restingBox(page.getByRole("button", { name: "Done", exact: true }));
  await page.mouse.move(done.x + done.width / 2, done.y + done.height / 2);
  await page.mouse.down({ clickCount: 2 });
  await page.mouse.up({ clickCount: 2 });
  await page.getByRole("textbox", { name: "Group name" }).fill("Picnic");
  for (let depth = 0; depth < 2; depth++) await page.keyboard.press("Escape");
  await page.getByRole("alertdialog").getByRole("button", { name: "Discard" }).click();
  await page.keyboard.press("Escape");
  await contacts().first().waitFor();
});

it("keeps the keyboard where it is while a channel is refused, and leads it to the next question", async () => {
  const refuse = (refused: number) => setAnswers(page, { createNewSupergroupChat: { refused } });
  await refuse(1);
  await page.getByRole("button", { name: "Add friend/group" }).click();
  await page.getByRole("button", { name: "Create channel" }).click();
  await page.getByRole("textbox", { name: "Channel name" }).fill("Birds");
  await page.getByRole("button", { name: "Done" }).press("Enter");
  await appears(page, "Failed to create channel");
  await page.locator("button[aria-label=Done]:focus").waitFor();
  await refuse(0);
  await page.keyboard.press("Enter");
  await page.locator("[role=radio][aria-checked=true]:focus").waitFor();
  for (let depth = 0; depth < 2; depth++) await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Contacts" }).click();
  await contacts().first().waitFor();
});

it("shows nobody to somebody with the decoy PIN", async () => {
  await page.evaluate(() => program.openWithDecoyPin());
  await page.getByRole("button", { name: "Contacts" }).click();
  await appears(page, "No contacts yet");
  await page.getByRole("button", { name: "Me", exact: true }).waitFor();
  await page.getByRole("tab", { name: "Group chat" }).click();
  await appears(page, "No group chats yet");
  await page.getByRole("button", { name: "Add friend/group" }).click();
  await page.getByRole("searchbox").fill("bjorneriksen");
  await appears(page, "No users found");
  expect(await contacts().count()).toBe(0);
});
