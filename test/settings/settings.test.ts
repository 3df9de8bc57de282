import type { Page } from "playwright-core";
import { afterEach, expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { afterReading } from "../support/afterReading.ts";
import { getsKeyboard } from "../support/getsKeyboard.ts";

declare const program: Program;

let page: Page;

afterEach(() => page?.context().close());

const row = (title: string) => page.getByRole("option").filter({ hasText: title });
const toggle = (name: string) => page.getByRole("switch", { name });
const isOn = (name: string) => toggle(name).getAttribute("aria-checked");

async function open(name: Parameters<Program["open"]>[0]): Promise<void> {
  await page.evaluate((given) => program.open(given, {}), name);
}

/** Types into the dialog that has the keyboard. */
async function type(title: string, pin: string, key = "Enter"): Promise<void> {
  await page.getByRole("dialog", { name: title }).getByRole("textbox").and(page.locator(":focus")).waitFor();
  await page.keyboard.type(pin);
  await page.keyboard.press(key);
}

it("keeps what was typed into a form when the screen is turned", async () => {
  page = await openProgram();
  const forms = [
    ["proxyEdit", "Server"],
    ["apiCredentials", "api_id"],
    ["keywordBlocker", "Enter keyword"],
  ] as const;
  for (const [name, label] of forms) {
    await page.setViewportSize({ width: 360, height: 800 });
    await open(name);
    if (name === "apiCredentials") await toggle("Custom Client API").click();
    const field = page.getByRole("textbox", { name: label });
    await field.fill("123");
    await page.setViewportSize({ width: 1280, height: 800 });
    await page.waitForTimeout(300);
    expect(await field.inputValue(), name).toBe("123");
  }
});

it("sets the lock by keyboard alone, and leaves it off whenever that was given up", async () => {
  page = await openProgram();
  await open("appLockSettings");
  const lock = toggle("Lock with PIN");
  const ways: (() => Promise<void>)[] = [
    () => type("Set PIN", "123", "Escape"),
    async () => {
      await type("Set PIN", "123");
      await page.getByText("A PIN has 4 to 12 digits").waitFor();
      await type("Set PIN", "4");
      await type("Confirm PIN", "1234", "Escape");
    },
    async () => {
      await type("Set PIN", "1234");
      await type("Confirm PIN", "1243");
      await page.getByText("PINs do not match").waitFor();
    },
  ];
  for (const giveUp of ways) {
    await afterReading(page);
    await lock.press("Enter");
    await giveUp();
    await getsKeyboard(lock);
    expect(await isOn("Lock with PIN")).toBe("false");
  }
  await afterReading(page);
  await lock.press("Enter");
  await type("Set PIN", "1234");
  await type("Confirm PIN", "1234");
  await toggle("Decoy PIN").press("Enter");
  await type("Decoy PIN", "1234");
  await page.getByText("Too similar to your PIN: choose a very different one").waitFor();
  expect(await isOn("Decoy PIN")).toBe("false");
  await toggle("Decoy PIN").press("Enter");
  await type("Decoy PIN", "4321");
  await expect.poll(() => isOn("Decoy PIN")).toBe("true");

  await open("settings");
  const logOut = page.getByRole("button", { name: "Log Out" });
  // One slip of the finger ends no account.
  await logOut.click();
  await page.getByRole("alertdialog").getByRole("button", { name: "Cancel" }).click();
  await logOut.waitFor();

  // Whoever comes in with the decoy PIN finds no lock, and can't log the user out.
  await page.evaluate(() => program.models!.appLock.lock());
  await page.keyboard.type("4321");
  await open("settings");
  await page.getByRole("button", { name: "General" }).waitFor();
  expect(await logOut.count()).toBe(0);
  await open("appLockSettings");
  await expect.poll(() => isOn("Lock with PIN")).toBe("false");
  await lock.click();
  expect(await page.getByRole("dialog").count()).toBe(0);
});

it("hides a message everywhere as soon as its rule is there, and shows it again without", async () => {
  page = await openProgram();
  // The list lies below the page, out of reach.
  const preview = page.locator("[role=option]").getByText("Did you eat");
  await preview.waitFor();
  await open("keywordBlocker");
  await page.getByRole("textbox", { name: "Enter keyword" }).fill(" did YOU eat ");
  await page.keyboard.press("Enter");
  const remove = page.getByRole("button", { name: "Remove: did YOU eat" });
  await remove.waitFor();
  await preview.waitFor({ state: "detached" });
  await remove.press("Enter");
  await preview.waitFor({ state: "attached" });
  expect(await page.locator(":focus").getAttribute("placeholder")).toBe("Enter keyword");
});

it("begins a line with Enter in a chat that is open, once it no longer sends", async () => {
  page = await openProgram();
  await row("Karin Lindqvist").click();
  const field = page.getByRole("textbox", { name: "Message" });
  await field.click();
  await open("generalSettings");
  await toggle("Send messages with Enter").click();
  await page.keyboard.press("Escape");
  await field.click();
  await page.keyboard.type("one\ntwo");
  expect(await field.locator(".cm-line").allTextContents()).toEqual(["one", "two"]);
});

it("shows pages beside the list on tablets, and goes back within them first", async () => {
  page = await openProgram({}, { viewport: { width: 1100, height: 800 } });
  await open("settings");
  await page.getByText("Select a settings item").waitFor();
  const heading = (name: string) => page.getByRole("heading", { name, exact: true });
  await page.getByRole("button", { name: "Features" }).click();
  await page.getByRole("button", { name: "Keyword Blocker" }).click();
  await heading("Keyword Blocker").waitFor();
  await page.keyboard.press("Escape");
  await heading("Features").waitFor();
  await page.getByRole("button", { name: "General" }).click();
  await heading("General").waitFor();
  expect(await heading("Features").count()).toBe(0);

  // Held upright, the open pages lie over the list; they are beside it again as soon as there is room.
  await page.getByRole("button", { name: "Video and Download Acceleration" }).click();
  const turn = async (width: number, height: number) => {
    await page.setViewportSize({ width, height });
    await heading("Settings").waitFor({ state: width < height ? "detached" : "visible" });
    await heading("Video and Download Acceleration").waitFor();
  };
  await turn(800, 1100);
  await turn(1100, 800);
  await turn(800, 1100);
  for (const name of ["Video and Download Acceleration", "General", "Settings"]) {
    await heading(name).waitFor();
    await page.keyboard.press("Escape");
  }
  await heading("Settings").waitFor({ state: "detached" });

  await page.setViewportSize({ width: 1100, height: 800 });
  await open("settings");
  await page.getByRole("button", { name: "Features" }).click();
  await page.getByRole("button", { name: "Keyword Blocker" }).click();
  await heading("Keyword Blocker").waitFor();
  // The list's own button leads out at once, unless something would be lost.
  const leave = () => page.getByRole("button", { name: "Back" }).first().click();
  await leave();
  await heading("Settings").waitFor({ state: "detached" });
  await open("settings");
  await page.getByRole("button", { name: "Edit profile" }).click();
  await page.getByRole("button", { name: "First name" }).click();
  await page.getByRole("textbox").fill("Maria");
  await leave();
  await page.getByRole("alertdialog", { name: "Discard what you wrote?" }).waitFor();
});
