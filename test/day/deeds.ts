import type { Page } from "playwright-core";
import { pastePicture } from "../support/pastePicture.ts";

const field = '[contenteditable="true"]';
const modal = "[data-modal]";
const search = "input[type=search]:focus";

async function openChat(page: Page, title: string): Promise<void> {
  await page.getByRole("option", { name: new RegExp(`^${title}`) }).click();
  await page.getByRole("heading", { name: title }).first().waitFor();
}

/** Goes back once, and waits until it has faded away. */
async function close(page: Page, selector: string): Promise<void> {
  await page.keyboard.press("Escape");
  await page.locator(selector).waitFor({ state: "detached" });
}

export async function readOtherChats(page: Page): Promise<void> {
  for (const title of ["Lindqvists", "Slow Hikers", "Karin Lindqvist"]) await openChat(page, title);
}

/** What people do again and again in a chat that is open all day, which is Karin's. */
export const deedsInChat: readonly ((page: Page) => Promise<void>)[] = [
  async function lookThroughPastedPicture(page) {
    await page.locator(field).focus();
    await page.evaluate(pastePicture);
    await page.locator(`${modal} button`, { hasText: "Edit" }).waitFor();
    await close(page, modal);
  },
  async function lookAtPhoto(page) {
    await page.locator("[data-bubble-row]").getByRole("button", { name: "Image" }).last().click();
    await page.locator(modal).waitFor();
    await close(page, modal);
  },
  async function openMenu(page) {
    await page.locator("[data-bubble-row] [class*=content]").last().click({ button: "right" });
    await page.getByRole("menuitem").first().waitFor();
    await close(page, "[role=menu]");
  },
  async function searchMessages(page) {
    await page.getByRole("button", { name: "Search" }).first().click();
    await page.locator(search).fill("jam");
    await page.getByRole("heading", { name: "Karin Lindqvist" }).waitFor({ state: "detached" });
    // The first one empties the field.
    await page.keyboard.press("Escape");
    await close(page, search);
  },
  async function lookForSticker(page) {
    for (const name of ["Emoji", "Sticker"]) {
      await page.getByRole("button", { name, exact: true }).last().click();
      await page.locator("[data-cell]").first().waitFor();
      await page.locator(field).click();
      await page.locator("[data-cell]").first().waitFor({ state: "detached" });
    }
  },
];
