import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { appears } from "../support/appears.ts";

declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram({
    simulator: { answers: { leaveChat: { refused: 1, error: "Not now" } } },
    preferences: { "translation.enabled": true },
  });
  await row("Group Assistant").waitFor();
});

const row = (title: string) => page.getByRole("option").filter({ hasText: title });
const button = (name: string) => page.getByRole("button", { name });
const answer = (name: string) => page.getByRole("alertdialog").getByRole("button", { name });

it("asks before leaving, and stays with the reason when Telegram refuses", async () => {
  await row("Slow Hikers").click();
  await button("Chat Info").click();
  await button("Leave group").click();
  await appears(page, "You can come back through @slowhikers");
  await answer("Leave group").click();
  await appears(page, "Action failed: Not now");
  expect(await page.getByRole("heading", { name: "Chat Info" }).isVisible()).toBe(true);
  await page.keyboard.press("Escape");
  await page.keyboard.press("Escape");
});

it("doesn't offer a channel's readers to see what is scheduled there", async () => {
  await row("City Trams").click();
  await button("Chat Info").click();
  await button("Leave Channel").waitFor();
  expect(await button("Scheduled messages").count()).toBe(0);
  await page.keyboard.press("Escape");
  await page.keyboard.press("Escape");
});

it("asks before a folder goes with its only chat", async () => {
  await row("Slow Hikers").click();
  await button("Chat Info").click();
  await button("Chat folders").click();
  await button("New folder").click();
  await page.getByRole("dialog").getByRole("textbox").fill("Walks");
  await button("Create").click();
  const folder = page.getByRole("switch", { name: "Walks" });
  await folder.click();
  await answer("Cancel").click();
  expect(await folder.isChecked()).toBe(true);
  await folder.click();
  await answer("Delete").click();
  await folder.waitFor({ state: "detached" });
  for (let pages = 3; pages > 0; pages--) await page.keyboard.press("Escape");
});

it("sends nothing of a secret chat to other services, and closes its conversation once it is deleted", async () => {
  await row("Community Garden").waitFor();
  await page.getByRole("listbox").focus();
  await expect
    .poll(async () => {
      await page.keyboard.press("PageDown");
      return row("Tell him: taxes").count();
    })
    .toBe(1);
  await row("Tell him: taxes").click();
  await page.locator("[data-bubble-row]").getByText("Tell him: taxes").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).waitFor();
  expect(await page.getByRole("menuitem", { name: "Translate" }).count()).toBe(0);
  await page.keyboard.press("Escape");
  expect(await button("Chat summary").count()).toBe(0);
  await button("Chat Info").click();
  await button("Delete secret chat").waitFor();
  const never = /^(Chat summary|Pinned Messages|Scheduled messages)$/;
  expect(await page.getByRole("button", { name: never }).count()).toBe(0);
  await button("Delete secret chat").click();
  await answer("Delete secret chat").click();
  await page.getByRole("listbox").waitFor();
  await row("Tell him: taxes").waitFor({ state: "detached" });
  expect(await button("Chat Info").count()).toBe(0);
});
