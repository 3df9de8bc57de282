/*
 * Locks a program with a PIN and tries the two ways past the lock: entering the PIN and giving up
 * the accounts. Both tests share one page and one host, so their order counts. The first leaves
 * the program locked, and the second reloads it and resets it, after which there is no PIN left to
 * ask for.
 */
import type { Page } from "playwright-core";
import { beforeAll, expect, test } from "vitest";
import { openPage } from "../support/openPage.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

const pin1234 = "03ac674216f3e15c761ee1a5e255f067953623c8b388b4459e13f978d7c846f4";

/** A program with an account, locked with the PIN 1234. */
let page: Page;

beforeAll(async () => {
  const lock = { "zelk.appLock.enabled": true, "zelk.appLock.pinHash": pin1234 };
  const { address } = await runSetUpHost(lock);
  page = await openPage({ locale: "en" });
  await page.goto(address);
});

test("a locked program shows and takes nothing but the PIN, and locks when it loses the keyboard", async () => {
  await page.getByText("Enter PIN").waitFor();
  await page.keyboard.press("Escape");
  // The right PIN at the end of a longer number must not open the lock. Its seven digits are then
  // taken back one by one.
  await page.keyboard.type("9991234");
  await page.getByText("Enter PIN").waitFor();
  for (let digit = 0; digit < 7; digit += 1) await page.keyboard.press("Backspace");
  await page.keyboard.type("123");
  await page.getByRole("button", { name: "4", exact: true }).click();
  const chat = page.getByText("Ana Ferreira");
  // A trial click does nothing to the chat, but it waits until the chat could be clicked, with
  // nothing lying over it.
  await chat.click({ trial: true });

  await page.evaluate(() => {
    document.hasFocus = () => false;
    window.dispatchEvent(new Event("blur"));
  });
  await page.getByText("Enter PIN").waitFor();
  // The chat has to be gone from the document, not just covered.
  expect(await chat.count()).toBe(0);
});

test("whoever forgot the PIN gets a program without accounts", async () => {
  await page.reload();
  await page.getByText("Forgot PIN?").click();
  await page.getByRole("button", { name: "Sign out & reset" }).click();
  await page.getByText("Log in to Telegram").waitFor();
  expect(await page.getByText("Enter PIN").count()).toBe(0);
});
