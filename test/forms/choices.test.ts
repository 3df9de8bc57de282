/*
 * Checks that choices made without typing, such as a point on a map, a crop or a date, are
 * protected like written text. Each test opens a page of its own, makes a choice and leaves the
 * form by a key or a finger. The map and the crop share `staysUntilDiscarded`, which takes a way
 * to open the form and a way to read the choice, and compare what `pictures` finds in the
 * account's preferences before and after.
 */
import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { readFile } from "../walker/inPage.ts";

declare const program: Program;

const group = { chatId: -1_001_420_000_014, title: "Canal Street 14" };

const openChat = (page: Page, target = group) =>
  page.evaluate((chat) => program.models!.openAccounts.active.chatDeepLinks.openChat(chat), target);

async function start(): Promise<Page> {
  const page = await openProgram({ simulator: { answers: {}, history: 300 } }, { reducedMotion: "reduce" });
  await page.getByRole("option").first().waitFor();
  return page;
}

/** Asked once, kept then, and there again after a notification. */
async function staysUntilDiscarded(page: Page, open: () => Promise<unknown>, read: () => Promise<unknown>) {
  // Expects the form to be open with something chosen in it, or no question would come.
  const question = page.getByRole("alertdialog").filter({ hasText: "Discard your changes?" });
  const chosen = await read();
  await page.keyboard.press("Escape");
  await question.waitFor();
  // The second Escape closes the question alone, and the form stays.
  await page.keyboard.press("Escape");
  await question.waitFor({ state: "detached" });
  // Leads away with the form still open, as a tap on a notification does. The message field shows
  // that the chat has arrived.
  await openChat(page);
  await page.locator("[contenteditable=true]").waitFor();
  await open();
  // Asks repeatedly, since the form may need a moment to take up what was kept.
  await expect.poll(read).toEqual(chosen);
  await page.keyboard.press("Escape");
  await question.getByRole("button", { name: "Discard" }).click();
  await question.waitFor({ state: "detached" });
}

const pictures = (page: Page) =>
  page.evaluate(() => {
    const { preferences } = program.models!.openAccounts.active.td;
    // A key that doesn't match gives an empty list, which `flatMap` drops, so the length is the
    // number of kept choices: one while the form waits, none once it was discarded.
    return preferences.keys().flatMap((key) => (/avatar|point/.test(key) ? preferences.getString(key) : []));
  });

it("a point on the map waits for its user", async () => {
  const page = await start();
  const open = async () => {
    await openChat(page);
    const location = page.getByRole("button", { name: "Location", exact: true });
    // Location may be hidden behind More, depending on the room there is.
    if (!(await location.isVisible())) await page.getByRole("button", { name: "More", exact: true }).click();
    await location.click();
    await page.getByRole("application").waitFor();
  };
  await open();
  await page.getByRole("application").focus();
  await page.keyboard.press("ArrowRight");
  // The choice isn't stored in the same moment as the key is pressed, so the reading below has to
  // wait.
  await page.waitForTimeout(600);
  expect(await pictures(page)).toHaveLength(1);
  await staysUntilDiscarded(page, open, () => pictures(page));
  expect(await pictures(page)).toEqual([]);
});

it("a photo that is being cropped waits for its user", async () => {
  const page = await start();
  await page.route("**/file/tmp/**", async (route) => {
    // A path like `/x/file/tmp/me.png` becomes `/tmp/me.png`, which `readFile` then looks up
    // inside the page.
    const path = decodeURIComponent(new URL(route.request().url()).pathname.replace(/^.*?\/file/, ""));
    await route.fulfill({ body: Buffer.from(await page.evaluate(readFile, path)) });
  });
  const photo = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(900, 600);
    canvas.getContext("2d")!.fillRect(0, 0, 300, 300);
    // Bytes leave the page as a plain list of numbers and become a buffer again on this side.
    return [...new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())];
  });
  await page.evaluate(() => program.open("createChannel", {}));
  // The wait begins before the click, or the event could pass unheard.
  const chooser = page.waitForEvent("filechooser");
  await page.getByRole("button", { name: "Profile photo" }).click();
  await (await chooser).setFiles({ name: "me.png", mimeType: "image/png", buffer: Buffer.from(photo) });
  const crop = page.getByRole("heading", { name: "Crop avatar" });
  await crop.waitFor();
  await page.waitForTimeout(500);
  const area = page.locator("[data-presentation=dialog] canvas").first();
  const { x, y, width, height } = (await area.boundingBox())!;
  // Drags from the middle 40 pixels to the right, in steps, so that the crop differs from the one
  // it opened with.
  await page.mouse.move(x + width / 2, y + height / 2);
  await page.mouse.down();
  await page.mouse.move(x + width / 2 + 40, y + height / 2, { steps: 4 });
  await page.mouse.up();
  await page.waitForTimeout(400);
  expect(await pictures(page)).toHaveLength(1);
  // Unlike the first time no file is handed over, so the crop can only appear if the photo was
  // kept.
  const open = async () => {
    await page.evaluate(() => program.open("createChannel", {}));
    await page.getByRole("button", { name: "Profile photo" }).click();
    await crop.waitFor();
    await page.waitForTimeout(500);
  };
  await staysUntilDiscarded(page, open, () => pictures(page));
  expect(await pictures(page)).toEqual([]);
});

it("a sheet that is pulled down asks before it throws away what was chosen, and springs back", async () => {
  const page = await start();
  await page.evaluate(() => program.open("editProfile", {}));
  await page.getByText("Birthday", { exact: true }).click();
  const month = page.getByRole("spinbutton", { name: "month" });
  await month.press("ArrowDown");
  const sheet = page.getByRole("dialog", { name: "Birthday" });
  // The sheet must have stopped moving, because this box is the one it has to return to exactly.
  await page.waitForTimeout(400);
  const before = await sheet.boundingBox();
  // Playwright's mouse makes no touches, so the finger goes through Chromium's own protocol.
  const finger = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", y?: number) =>
    finger.send("Input.dispatchTouchEvent", { type, touchPoints: y === undefined ? [] : [{ x: 180, y }] });
  const top = before!.y + 12;
  await touch("touchStart", top);
  // Seven moves, from 40 to 280 pixels below the start, make a pull instead of a jump.
  for (let way = 40; way <= 280; way += 40) await touch("touchMove", top + way);
  await touch("touchEnd");
  await page.getByRole("alertdialog").filter({ hasText: "Discard your changes?" }).waitFor();
  await page.keyboard.press("Escape");
  await expect.poll(() => sheet.boundingBox()).toEqual(before);
  // Springing back must not reset the wheel: the month chosen before the pull is still there.
  expect(await month.getAttribute("aria-valuenow")).toBe("1");
});
