import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import type { PageName, Pages } from "../../src/navigation/Pages.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { appears } from "../support/appears.ts";

declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram(
    { simulator: { contacts: 3000, answers: {} } },
    { viewport: { width: 390, height: 800 } },
  );
  await row("Slow Hikers").waitFor();
});

const row = (text: string) => page.getByRole("option").filter({ hasText: text }).last();

const open = <K extends PageName>(name: K, input: Pages[K]["input"]) =>
  page.evaluate(([name, input]) => program.open(name as "chatMembers", input as { chatId: number }), [
    name,
    input,
  ] as const);

/** The chat with this public name. */
const publicChat = (username: string) =>
  page.evaluate(async (username) => {
    const { td } = program.models!.openAccounts.active;
    return (await td.query({ "@type": "searchPublicChat", username })).id;
  }, username);

const canalStreet = -1_001_420_000_014;

it("reads and searches 200,000 members", async () => {
  await open("chatMembers", { chatId: await publicChat("tramspotters") });
  await page.getByRole("heading", { name: "Group Members (200,000)" }).waitFor();
  const list = page.getByRole("listbox", { name: "Group Members" });
  const loaded = async () => Number(await list.getByRole("option").last().getAttribute("aria-setsize"));
  while ((await loaded()) < 1000) await list.getByRole("option").last().scrollIntoViewIfNeeded();
  expect(await list.getByRole("option").count()).toBeLessThan(60);
  await page.getByRole("searchbox", { name: "Search" }).last().fill("zora tamm");
  await expect.poll(() => list.getByRole("option").first().innerText()).toContain("Zora Tamm");
});

it("removes members by keyboard, and goes on beside them", async () => {
  await open("chatMembers", { chatId: canalStreet });
  await page.getByRole("heading", { name: "Group Members (34)" }).waitFor();
  await page.getByRole("listbox", { name: "Group Members (34)" }).focus();
  for (const key of ["ArrowDown", "ArrowDown", "Shift+F10"]) await page.keyboard.press(key);
  await page.getByText(/^Remove .*Ben Okafor.* \(@\w+\) from the group\?/).waitFor();
  await page.getByRole("button", { name: "Remove" }).click();
  await page.getByRole("heading", { name: "Group Members (33)" }).waitFor();
  expect(await page.locator("[data-active]").innerText()).toContain("Björn Eriksen");

  await setAnswers(page, { setChatMemberStatus: { refused: 1, error: "CHAT_ADMIN_REQUIRED" } });
  await page.keyboard.press("Delete");
  await page.getByRole("button", { name: "Remove" }).click();
  await appears(page, "Remove failed. You may not have permission.");
  expect(await row("Björn Eriksen").isVisible()).toBe(true);
});

it("keeps who was chosen when adding them is refused, and names who couldn't be added", async () => {
  await open("addMembers", { chatId: canalStreet });
  await page.getByRole("heading", { name: "Invite Members" }).waitFor();
  const search = page.getByRole("searchbox", { name: "Search" }).last();
  for (const name of ["Yara Haddad", "Clara Hoffmann"]) {
    await search.fill(name);
    await row(name).click();
  }
  await setAnswers(page, { addChatMembers: { refused: 1, error: "PEER_FLOOD" } });
  await page.getByRole("button", { name: "Done (2)" }).click();
  await appears(page, "Telegram has limited your account. Ask @SpamBot why");
  // Also when the answer comes only after the page has closed.
  await setAnswers(page, { addChatMembers: { refused: 1, error: "CHAT_ADMIN_REQUIRED", takes: 2500 } });
  await page.getByRole("button", { name: "Done (2)" }).click();
  await page.getByRole("heading", { name: "Invite Members" }).waitFor({ state: "detached" });
  await appears(page, "Invite failed. You may not have permission.");
  await open("addMembers", { chatId: canalStreet });
  await setAnswers(page, { addChatMembers: {} });
  await page.getByRole("button", { name: "Done (2)" }).click();
  await page.getByText("Can only be added with Telegram Premium: Yara Haddad").waitFor();
  await page.getByRole("button", { name: "OK" }).click();
  await page.getByRole("heading", { name: "Invite Members" }).waitFor({ state: "detached" });
});

it("quick choices of several permissions hold over slow answers", async () => {
  await setAnswers(page, { setChatPermissions: { takes: [50, 400] } });
  await open("groupManagement", { chatId: canalStreet, title: "" });
  const names = ["Send photos", "Send videos", "Send files", "Send photos", "Pin messages"];
  for (const name of names) await page.getByRole("switch", { name }).click();
  const permissions = () =>
    page.evaluate(async (chat_id) => {
      const { td } = program.models!.openAccounts.active;
      return (await td.query({ "@type": "getChat", chat_id })).permissions;
    }, canalStreet);
  await expect.poll(permissions).toMatchObject({
    can_send_photos: true,
    can_send_videos: false,
    can_send_documents: false,
    can_pin_messages: true,
    can_react_to_messages: true,
  });
  const shown = names.map((name) => page.getByRole("switch", { name }).getAttribute("aria-checked"));
  expect(await Promise.all(shown)).toEqual(["true", "false", "false", "true", "true"]);
});

it("keeps a new name that Telegram refused for the next try", async () => {
  await setAnswers(page, { setChatTitle: { refused: 1 } });
  await open("groupManagement", { chatId: canalStreet, title: "" });
  const name = page.getByRole("button", { name: "Group name" }).last();
  await name.click();
  const field = page.getByRole("textbox", { name: "Group name" });
  await field.fill("Canal Street 14 to 16");
  await field.press("Enter");
  await appears(page, "Failed to update");
  await name.click();
  expect(await field.inputValue()).toBe("Canal Street 14 to 16");
});

it("adds who was chosen before, though the contacts are still on their way", async () => {
  const early = await openProgram({ simulator: { answers: { getContacts: { takes: 60_000 } } } });
  await early.getByRole("option").first().waitFor();
  await early.evaluate(async (chatId) => {
    const { td } = program.models!.openAccounts.active;
    const { user_ids } = await td.query({ "@type": "searchContacts", query: "Clara", limit: 1 });
    await td.preferences.set(`unfinished.members.${chatId}`, JSON.stringify(user_ids));
    void program.open("addMembers", { chatId });
  }, canalStreet);
  await early.getByRole("button", { name: "Done (1)" }).click();
  const asked = () => early.evaluate(() => program.sent.map((request) => request["@type"]));
  await expect.poll(asked).toContain("addChatMembers");
});
