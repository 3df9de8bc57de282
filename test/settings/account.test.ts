import type { Page } from "playwright-core";
import { beforeAll, beforeEach, expect, it } from "vitest";
import type { PageName } from "../../src/navigation/Pages.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { appears } from "../support/appears.ts";

declare const program: Program;

let page: Page;

beforeAll(async () => {
  page = await openProgram({ simulator: { answers: {} } });
  await page.getByRole("option", { name: "Slow Hikers" }).first().waitFor();
});
beforeEach(() => page.evaluate(() => program.closePages()));

const open = (name: PageName) => page.evaluate((name) => program.open(name as "settings", {}), name);
const button = (name: string | RegExp) => page.getByRole("button", { name });
const focused = () => page.evaluate(() => document.activeElement?.closest("li")?.textContent);

it("shows on the list what was chosen for a privacy setting, by keyboard alone", async () => {
  await open("privacySecurity");
  await button("Last seen Everyone").press("Enter");
  await page.getByRole("radio", { name: "Everyone" }).press("ArrowUp");
  expect(await page.getByRole("radio", { name: "Nobody" }).getAttribute("aria-checked")).toBe("true");
  await page.keyboard.press("Escape");
  await button("Last seen Nobody").waitFor();
});

it("silences all groups, and leaves them silent when Telegram refuses to change that", async () => {
  await open("notificationSettings");
  const groups = page.getByRole("switch", { name: "Group messages" });
  const isMuted = () =>
    page.evaluate(() => {
      const { chats } = program.models!.openAccounts.active;
      return chats.list("main").find(({ title }) => title === "Slow Hikers")?.isMuted;
    });
  await groups.click();
  await expect.poll(isMuted).toBe(true);
  await setAnswers(page, { setScopeNotificationSettings: { refused: 1, error: "The answer is no" } });
  await groups.click();
  await appears(page, "Action failed: The answer is no");
  expect([await groups.getAttribute("aria-checked"), await isMuted()]).toEqual(["false", true]);
});

it("turns a sound on again as it was, also after the page was closed", async () => {
  await setAnswers(page, { setScopeNotificationSettings: {} });
  const soundId = (sound_id?: string) =>
    page.evaluate(async (sound_id) => {
      const { td } = program.models!.openAccounts.active;
      const scope = { "@type": "notificationSettingsScopePrivateChats" } as const;
      const held = await td.query({ "@type": "getScopeNotificationSettings", scope });
      const notification_settings = { ...held, sound_id };
      if (sound_id) await td.query({ "@type": "setScopeNotificationSettings", scope, notification_settings });
      return held.sound_id;
    }, sound_id);
  await soundId("7");
  const sound = page.getByRole("switch", { name: "Sound" }).first();
  for (const expected of ["0", "7"]) {
    await open("notificationSettings");
    await sound.click();
    await expect.poll(() => soundId()).toBe(expected);
    await page.evaluate(() => program.closePages());
  }
});

it("shows neither people nor devices to whoever knows only the decoy PIN", async () => {
  const lock = await page.evaluateHandle(() => program.models!.appLock);
  await lock.evaluate(async (lock) => {
    await lock.setPin("1111");
    await lock.setDecoyPin("2222");
    lock.lock();
    lock.verifyPin("2222");
  });
  for (const [name, note] of [
    ["blockedUsers", "No blocked users"],
    ["activeSessions", "No other devices are logged in"],
  ] as const) {
    await open(name);
    await page.getByText(note).waitFor();
  }
  // The one that every account is logged in on.
  expect(await page.getByRole("listitem").count()).toBe(1);
  await lock.evaluate(async (lock) => {
    lock.lock();
    lock.verifyPin("1111");
    await lock.disable();
  });
});

it("says which device is logged out, and that it isn't this one", async () => {
  await open("activeSessions");
  await button(/Phone in the kitchen/).press("Enter");
  const question = page.getByRole("alertdialog");
  await question.getByText("Phone in the kitchen").waitFor();
  await question.getByText("This device stays logged in").waitFor();
  await question.getByRole("button", { name: "Cancel" }).press("Enter");
});

it("gives the keyboard to the neighbour of whoever leaves a list", async () => {
  await open("blockedUsers");
  const rows = page.getByRole("listitem");
  await rows.first().waitFor();
  const next = await rows.nth(1).textContent();
  await rows.first().getByRole("button").press("Enter");
  await expect.poll(focused).toBe(next);

  await page.evaluate(() => program.closePages());
  await open("activeSessions");
  await button(/Phone in the kitchen/).press("Enter");
  await page.getByRole("alertdialog").getByRole("button", { name: "Terminate" }).press("Enter");
  await expect.poll(focused).toContain("Firefox");
});
