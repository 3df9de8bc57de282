import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { appears } from "../support/appears.ts";

declare const program: Program;

const phone = { width: 360, height: 800 };
const tablet = { width: 1280, height: 800 };

async function openNew(what: string, size: typeof phone): Promise<Page> {
  const page = await openProgram({ simulator: { answers: {} } }, { viewport: size });
  await page.getByRole("button", { name: "Add friend/group" }).click();
  await page.getByText(what, { exact: true }).click();
  return page;
}

it.each([
  ["phone", phone, tablet],
  ["tablet", tablet, phone],
])("turning a %s keeps who was chosen for a group, and its conversation opens", async (_, before, after) => {
  const page = await openNew("Create group", before);
  await page
    .getByRole("listbox", { name: "Start group chat" })
    .getByRole("option", { name: "Ana Ferreira" })
    .click();
  await page.setViewportSize(after);
  await page.getByRole("button", { name: "Done (1)" }).click();
  await page.getByRole("textbox", { name: "Group name" }).fill("Picnic");
  await page.setViewportSize(before);
  await page.getByRole("button", { name: "Done", exact: true }).click();
  await page.getByRole("textbox", { name: "Message…" }).waitFor();
});

it("a channel that is being made while the screen is turned is made once, and asks for its first subscribers", async () => {
  const page = await openNew("Create channel", phone);
  await setAnswers(page, { createNewSupergroupChat: { takes: 800 } });
  await page.getByRole("textbox", { name: "Channel name" }).fill("Birds");
  await page.getByRole("button", { name: "Done" }).click();
  await page.setViewportSize(tablet);
  await page.getByRole("radio", { name: "Public" }).click();
  await page.locator("input").last().fill("birds_of_the_harbour");
  await appears(page, "This username is available.");
  await page.setViewportSize(phone);
  expect(await page.locator("input").last().inputValue()).toBe("birds_of_the_harbour");
  await page.getByRole("button", { name: "Done" }).click();
  await page.getByRole("button", { name: "Skip" }).waitFor();
  await page.setViewportSize(tablet);
  await page.getByRole("button", { name: "Skip" }).click();
  await page.getByRole("heading", { name: "Birds" }).waitFor();
});

it("turning the screen keeps what is searched for, and what was found", async () => {
  const page = await openProgram({}, { viewport: phone });
  await page.getByRole("option", { name: /Lindqvists/ }).click();
  await page.getByRole("button", { name: "Chat Info" }).click();
  await page.getByText("Search chat history").click();
  const field = page.getByRole("searchbox").last();
  await field.fill("speech");
  for (const size of [tablet, phone]) {
    await page.setViewportSize(size);
    await page.getByRole("listitem").filter({ hasText: "speech" }).first().waitFor();
    expect(await field.inputValue()).toBe("speech");
  }
});
