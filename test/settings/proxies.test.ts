import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { afterReading } from "../support/afterReading.ts";

declare const program: Program;

it("takes a stranger's proxy only from somebody who means it, not from the Enter that followed the link", async () => {
  const page = await openProgram();
  const chosen = () => page.evaluate(() => program.models?.proxies.chosen?.server);
  await page.getByRole("option", { name: /^Slow Hikers/ }).click();
  const field = page.locator("[contenteditable=true]");
  await field.fill("tg://socks?server=strange.example&port=1080");
  await field.press("Enter");
  const offer = page.getByRole("dialog", { name: "Proxy" });
  const agree = offer.getByRole("button", { name: "Add proxy" });

  await page.getByRole("link", { name: /strange/ }).focus();
  await afterReading(page);
  await page.keyboard.down("Enter");
  await agree.waitFor();
  // It is still held down, and repeats itself.
  for (let count = 0; count < 3; count++) await page.keyboard.down("Enter");
  await page.keyboard.up("Enter");
  expect([await offer.count(), await chosen()]).toEqual([1, undefined]);
  await afterReading(page);
  await page.keyboard.press("Enter");
  await offer.waitFor({ state: "detached" });
  expect(await chosen()).toBe(undefined);

  await afterReading(page);
  await page.keyboard.press("Enter");
  await agree.click();
  await expect.poll(chosen).toBe("strange.example");
});
