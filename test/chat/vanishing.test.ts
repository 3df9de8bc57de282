import { expect, it } from "vitest";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

it("what is said in a secret chat can't be copied, and its photo is gone once it was seen", async () => {
  const [browser, host] = await Promise.all([openBrowser(), runSetUpHost()]);
  const page = await browser.newPage({ viewport: { width: 390, height: 844 }, locale: "en" });
  await page.goto(host.address);
  await page.getByRole("button", { name: "Search" }).click();
  await page.getByPlaceholder("Search").fill("Elif");
  await page.getByText("Elif Yıldız").last().click();
  await page.locator("[data-bubble-row]").getByText("Tell him: taxes").click({ button: "right" });
  await page.getByRole("menuitem", { name: "Delete" }).waitFor();
  expect(await page.getByRole("menuitem").allInnerTexts()).not.toContain("Copy");
  await page.keyboard.press("Escape");

  const covers = page.getByRole("button", { name: "Spoiler", includeHidden: true });
  const photo = page.getByRole("img", { name: "Image" });
  expect(await covers.count()).toBe(2);
  await covers.first().click();
  await photo.waitFor();
  await page.getByText("[Expired photo]").waitFor({ state: "attached" });
  expect(await photo.isVisible()).toBe(true);
  expect(await page.getByRole("button", { name: "Save Image" }).isVisible()).toBe(false);
  await page.keyboard.press("Escape");
  await photo.waitFor({ state: "detached" });
  expect(await covers.count()).toBe(1);
  await browser.close();
  await host.stop();
});
