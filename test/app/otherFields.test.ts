import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";

it("taking back goes no further than the field that has the keyboard", async () => {
  const page = await openProgram(
    { simulator: { answers: {} } },
    {
      viewport: { width: 1280, height: 800 },
      permissions: ["clipboard-read", "clipboard-write"],
    },
  );
  await page.getByRole("option").filter({ hasText: "Karin Lindqvist" }).first().click();
  const message = page.locator("[contenteditable=true]");
  const text = "Dear mum, we meet at six in the park.";
  await message.click();
  await page.keyboard.type(text);
  /** Held for a while. */
  const takeBack = async () => {
    for (let presses = 0; presses < 10; presses++) await page.keyboard.press("Control+Z");
    expect(await message.textContent()).toBe(text);
  };
  const button = page.getByRole("button", { name: "Search", exact: true }).first();
  await button.focus();
  await takeBack();
  await button.press("Enter");
  const search = page.locator("input:focus");
  await search.waitFor();
  await page.keyboard.type("Clara");
  await takeBack();
  expect(await search.inputValue()).toBe("");
  await page.keyboard.type("Clara");
  // What comes from a table is made visible first.
  await page.evaluate(() => navigator.clipboard.writeText("\tBerg"));
  await page.keyboard.press("Control+V");
  await page.keyboard.press("Control+Z");
  expect(await search.inputValue()).toBe("Clara");
  await page.context().close();
});
