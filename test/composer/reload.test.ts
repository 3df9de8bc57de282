import { expect, it } from "vitest";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { openPage } from "../support/openPage.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

it("a page that is loaded anew in the middle of a sentence still has the chat and the sentence, also of one being edited", async () => {
  const page = await openPage({ viewport: { width: 1100, height: 800 } });
  await page.goto((await runSetUpHost()).address);
  const field = page.getByRole("textbox", { name: "Message…" });
  await page.getByRole("option").filter({ hasText: "Ana Ferreira" }).first().click();
  await field.click();
  await page.keyboard.type("In the middle of a sen");
  await page.reload();
  await expect.poll(() => field.innerText()).toBe("In the middle of a sen");
  await getsKeyboard(field);
  await page.keyboard.press("Enter");
  const message = page.locator("[data-bubble-row]").filter({ hasText: "In the middle of a sen" });
  await message.getByText("In the middle").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Edit" }).click();
  await getsKeyboard(field);
  await page.keyboard.type("tence");
  await page.reload();
  await expect.poll(() => field.innerText()).toBe("In the middle of a sentence");
  await page.getByText("Edit Message: In the middle of a sen").waitFor();
});
