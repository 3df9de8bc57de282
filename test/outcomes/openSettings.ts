/*
 * Moves a user into a named page of the settings and back to the chats, waiting for the page's
 * heading so that callers can act at once.
 */
import type { Locator } from "playwright-core";
import type { Somebody } from "../telegram/program/Somebody.ts";

const settingsOf = ({ page }: Somebody): Locator => page.getByRole("main", { name: "Settings" });

/** From the list of chats, or from other settings. */
export async function openSettings(user: Somebody, name: string): Promise<void> {
  const settings = settingsOf(user);
  // Answers immediately without waiting, which decides whether the way through the menu is still
  // needed.
  if (!(await settings.isVisible())) {
    await user.page.getByRole("banner").getByRole("button").first().click();
    await user.page.getByRole("dialog").getByRole("button", { name: "Settings" }).click();
  }
  await settings.getByRole("button", { name }).first().click();
  await settings.getByRole("heading", { name, level: 1 }).waitFor();
}

/** Back to the chats. */
export async function closeSettings(user: Somebody): Promise<void> {
  // Leaves the settings first, then the dialog from which they were opened.
  await settingsOf(user).getByRole("button", { name: "Back", exact: true }).first().click();
  await user.page.getByRole("dialog").getByRole("button", { name: "Close" }).click();
}
