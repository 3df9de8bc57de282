import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { messageActionLooks } from "../../src/chat/actions/MessageAction.ts";
import { loadStringTable, lookUp } from "../../src/l10n/stringTables.ts";
import type { TextKey } from "../../src/l10n/texts/defineTexts.ts";
import type { Handles } from "../chat/screenPage.tsx";
import { openProgram } from "../chats/openProgram.ts";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { openTestPage } from "../support/openTestPage.ts";
import { Pointer } from "../support/Pointer.ts";
import { restingBox } from "../support/restingBox.ts";

declare const handles: Handles;

/** What wouldn't fit under its icon in the open menu, in any language. One of the columns is wider than the others. */
async function cutLabels(page: Page): Promise<string[]> {
  const languages = ["en", "de", "es", "fr", "ja", "ko", "zhHans", "zhHant"] as const;
  await Promise.all(languages.map(loadStringTable));
  const { save, ...others } = messageActionLooks;
  const cutAt = (name: string, looks: readonly { readonly label: TextKey }[]) =>
    page
      .getByRole("menuitem", { name })
      .locator("span")
      .last()
      .evaluate(
        (field, texts) => {
          const before = field.textContent;
          const cut = texts.filter((text) => {
            field.textContent = text;
            return field.scrollWidth > field.clientWidth || field.scrollHeight > field.clientHeight;
          });
          field.textContent = before;
          return cut;
        },
        languages.flatMap((language) => looks.map(({ label }) => String(lookUp(language, label)))),
      );
  return [
    ...(await cutAt("Copy", Object.values(others))),
    ...(await cutAt("Save to Saved Messages", [save])),
  ];
}

/** On a phone, with its newest message. */
async function openChat(hasTouch: boolean) {
  const page = await openTestPage("test/chat/screen.html", {
    viewport: { width: 360, height: 800 },
    hasTouch,
  });
  await page.evaluate(() => handles.open("Oscar Nyström"));
  const message = page.locator("[data-bubble-row]").last();
  await message.waitFor();
  await page.evaluate(() => handles.stood());
  return { page, message };
}

it("a finger opens a message's menu, which stays when it is lifted; what is typed next is the answer", async () => {
  const { page, message } = await openChat(true);
  const box = await restingBox(message);

  const middle = { x: box.x + box.width / 2, y: box.y + box.height / 2 };
  const finger = await Pointer.press(page, "finger", middle);
  await page.getByRole("menuitem", { name: "Quote" }).waitFor();
  await finger.release();
  await page.waitForTimeout(300);
  expect(await cutLabels(page)).toEqual([]);
  await page.getByRole("menuitem", { name: "Quote" }).tap();

  const field = page.getByRole("textbox");
  await getsKeyboard(field);
  await page.keyboard.type("Indeed");
  await page.keyboard.press("Enter");
  await expect.poll(() => message.innerText()).toContain("Indeed");
  const sent = await page.evaluate(
    () => handles.library.sent.findLast((request) => request["@type"] === "sendMessage")?.reply_to,
  );
  expect(sent).toBeTruthy();
});

it("puts into the field what is typed after a click elsewhere, and nothing under a sheet", async () => {
  const { page, message } = await openChat(false);
  await message.click({ position: { x: 2, y: 2 } });
  await page.keyboard.type("One more thing");
  const field = page.getByRole("textbox");
  expect(await field.innerText()).toBe("One more thing");

  await message.click({ button: "right" });
  await page.getByRole("menuitem", { name: "Quote" }).waitFor();
  await page.keyboard.type("x");
  expect(await field.innerText()).toBe("One more thing");
});

it("puts the cursor into the field of the chat that is clicked in the list beside it, open or not", async () => {
  const page = await openProgram({}, { viewport: { width: 1280, height: 800 } });
  const field = page.getByRole("textbox", { name: "Message…" });
  for (const name of ["Ana Ferreira", "Oscar Nyström", "Oscar Nyström"]) {
    await page.getByRole("option").filter({ hasText: name }).first().click();
    await page.getByRole("main").getByText(name).first().waitFor();
    await getsKeyboard(field);
  }
});
