import type { Page } from "playwright-core";
import { beforeAll, expect, it } from "vitest";
import type { PageName, Pages } from "../../src/navigation/Pages.ts";
import { openAlone } from "../chats/everyPage.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { appears } from "../support/appears.ts";

declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram({ simulator: { answers: {} } });
  await page.getByRole("option", { name: /^Slow Hikers/ }).waitFor();
});

const open = <K extends PageName>(name: K, input: Pages[K]["input"]) =>
  page.evaluate(([name, input]) => program.open(name as "chat", input as { chatId: number; title: string }), [
    name,
    input,
  ] as const);

const button = (name: string) => page.getByRole("button", { name, exact: true }).last();

it("nobody who has just signed in can end other sessions, and reads when they can", async () => {
  await setAnswers(page, {
    terminateAllOtherSessions: { refused: 1, error: "FRESH_RESET_AUTHORISATION_FORBIDDEN" },
  });
  await open("activeSessions", {});
  const endAll = button("Terminate all other sessions");
  await endAll.click();
  await button("Terminate all other sessions").click();
  await appears(page, "Telegram allows this only once you’ve been logged in here for 24 hours");
  await expect.poll(() => endAll.getAttribute("aria-busy")).toBeNull();
});

it.each(["chatInfo", "channelPost", "forumTopics"] as const)(
  "who asked too often reads how long to wait, and goes on then: %s",
  async (name) => {
    await setAnswers(page, { "*": { refused: 1, error: "429 Too Many Requests: retry after 7000" } });
    await openAlone(page, name);
    await appears(page, "Too many attempts. Try again in 2 hours.");
    await setAnswers(page, { "*": {} });
    await button("Try again").click();
    await expect.poll(() => page.getByRole("alert").count()).toBe(0);
    await page.evaluate(() => program.closePages());
  },
);

it("nothing can be saved from a protected group, and the selection stays", async () => {
  await open("chat", { chatId: -1_001_420_000_350, title: "Hausmusik" });
  await page.getByRole("article").last().focus();
  await page.keyboard.press("Shift+F10");
  await page.getByRole("menuitem", { name: "Select multiple" }).waitFor();
  expect(await page.getByRole("menuitem", { name: /^(Save|Copy|Forward|Read later)/ }).count()).toBe(0);
  await page.getByRole("menuitem", { name: "Select multiple" }).press("Enter");
  await button("Save to Saved Messages").click();
  await appears(page, "Save failed: This message is protected and can’t be forwarded");
  await page.getByRole("heading", { name: "1 message selected" }).waitFor();
});

it("a backup that the disk refuses says why", async () => {
  await open("accountBackup", {});
  await page.evaluate(() => {
    const refuse = () => Promise.reject(new Error("EROFS: read-only file system, open '/backups/1.json'"));
    Object.assign(program.models!.platform.files, { write: refuse });
  });
  await button("Back up account to this device").click();
  await appears(page, "The system doesn’t let Zelk use this file or folder");
});
