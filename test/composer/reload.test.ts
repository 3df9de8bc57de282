import { expect, it } from "vitest";
import { openBrowser } from "../support/openBrowser.ts";
import { runHost } from "../support/runHost.ts";

it("a page that is loaded anew in the middle of a sentence still has the chat and the sentence", async () => {
  const [host, browser] = await Promise.all([runHost(), openBrowser()]);
  try {
    const page = await browser.newPage({ viewport: { width: 360, height: 800 } });
    await page.goto(host.address);
    await page.getByRole("button", { name: "Agree and continue" }).click();
    const field = page.getByRole("textbox", { name: "Message…" });
    await page.getByRole("option").filter({ hasText: "Oscar Nyström" }).first().click();
    await field.click();
    await page.keyboard.type("In the middle of a sen");
    await page.reload();
    await expect.poll(() => field.innerText()).toBe("In the middle of a sen");
  } finally {
    await browser.close();
    await host.stop();
  }
});
