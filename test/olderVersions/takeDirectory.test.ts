import { existsSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Locator, Page } from "playwright-core";
import { it } from "vitest";
import { openPage } from "../support/openPage.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

const pin = "1234";
const owner = "Mara Lindqvist";

let page: Page;
const button = (name: string | RegExp) => page.getByRole("button", { name, exact: true });
const field = (name: string | RegExp) => page.getByRole("textbox", { name }).last();
const row = (title: string) => page.getByRole("option").filter({ hasText: title }).first();
const bubble = (text: string) => page.getByRole("article").filter({ hasText: text }).last();

/** Words are on the disk within a second. */
const isSaved = () => page.waitForTimeout(2000);

async function openChat(title: string): Promise<void> {
  await row(title).click();
  await field(/^Message/).click();
}

async function send(text: string): Promise<void> {
  await page.keyboard.type(text);
  await page.keyboard.press("Enter");
  await bubble(text).waitFor();
}

async function choose(target: Locator, item: string): Promise<void> {
  await target.click({ button: "right" });
  await page.getByRole("menu").getByText(item, { exact: true }).click();
}

async function openSettings(...path: string[]): Promise<void> {
  await button(owner).first().click();
  await button("Settings").last().click();
  for (const name of path) await page.getByRole("button", { name }).last().click();
}

async function pick(caption: string, ...names: string[]): Promise<void> {
  const png = await page.evaluate(async () => {
    const canvas = new OffscreenCanvas(400, 300);
    canvas.getContext("2d")!.fillRect(0, 0, 400, 300);
    return [...new Uint8Array(await (await canvas.convertToBlob()).arrayBuffer())];
  });
  const chooser = page.waitForEvent("filechooser");
  await page.getByTitle("Image", { exact: true }).click();
  await (await chooser).setFiles(
    names.map((name) => ({ name, mimeType: "image/png", buffer: Buffer.from(png) })),
  );
  await field("Add description...").fill(caption);
}

async function speak(end: () => Promise<unknown>): Promise<void> {
  await page.getByTitle(/^Voice/).click();
  await button("Hold to talk").hover();
  await page.mouse.down();
  await page.locator("[data-recording]", { hasText: "0:01" }).waitFor();
  await end();
  await page.mouse.up();
}

async function ask(question: string): Promise<void> {
  await button("More").last().click();
  await button("Poll").click();
  await field("Enter a question").fill(question);
  await field("Option 1").fill("Yes");
  await field("Option 2").fill("No");
}

async function signIn(phone: string): Promise<void> {
  await button(owner).first().click();
  await button(/Add account/i).click();
  await field(/phone/i).fill(phone);
  await page.keyboard.press("Enter");
  await page.getByText(/^Enter the code/).waitFor();
  await page.keyboard.type("12345");
  await row("Ana Ferreira").waitFor();
}

/** Telegram takes its time for whatever is done. */
const waits = [
  "addChatToList",
  "editMessageText",
  "sendMessage",
  "sendMessageAlbum",
  "setUserPrivacySettingRules",
  "toggleChatIsPinned",
]
  .map((request) => `${request} 9999s`)
  .join("; ");

/** What is done in one run after the other, and how Telegram answers meanwhile. */
const runs: readonly (readonly [answers: string, act: () => Promise<void>])[] = [
  [
    "",
    async () => {
      await openChat("Ana Ferreira");
      await send("What Telegram has");
      await send("What will be changed");
      await choose(page.getByText("Also: do you still have").last(), "Read later");
      await signIn("12025550102");
      await openChat("Canal Street 14");
      await page.keyboard.type("Half a text of another account");
      await isSaved();
      await button(owner).first().click();
      await page.getByRole("button", { name: /555 ?0100/ }).click();
      await page.getByText("What will be changed").waitFor();
    },
  ],
  [
    "sendMessage 400 USER_PRIVACY_RESTRICTED",
    async () => {
      await openChat("Karin Lindqvist");
      await send("A text that Telegram refuses");
      await isSaved();
    },
  ],
  [
    waits,
    async () => {
      await choose(row("Slow Hikers"), "Pin");
      await row("City Trams").click();
      await button("Chat Info").click();
      await page.getByRole("switch", { name: /Group Assistant/ }).click();
      await page.reload();
      await openChat("Slow Hikers");
      await ask("A poll that waits?");
      await button("Send").click();
      await openChat("Ana Ferreira");
      await choose(page.getByText("What Telegram has").last(), "Edit");
      await page.keyboard.press("Control+A");
      await page.keyboard.type("An edit that waits");
      await page.keyboard.press("Enter");
      await send("A text that waits");
      for (const [caption, ...names] of [
        ["A photo that waits", "one.png"],
        ["An album that waits", "one.png", "two.png"],
      ]) {
        await pick(caption!, ...names);
        await button(/^Send/).last().click();
        await bubble(caption!).waitFor();
      }
      await speak(async () => {});
      await speak(() => page.keyboard.press("Escape"));
      await choose(page.getByText("What will be changed").last(), "Edit");
      await page.keyboard.press("Control+A");
      await page.keyboard.type("Half an edit");
      await openChat("Oscar Nyström");
      await page.keyboard.type("Half a text");
      await openChat("Canal Street 14");
      await ask("Half a poll?");
      await isSaved();
    },
  ],
  [
    waits,
    async () => {
      await button("Moments").click();
      await button("Friends' Moments").click();
      await button("New post").click();
      await field("Share something…").fill("Half a post");
      await isSaved();
      await page.reload();
      await openSettings("Privacy and security", "Last seen");
      await page.getByText("Nobody").last().click();
      await page.reload();
      await openSettings("Privacy and security", "App Lock");
      await page.getByRole("switch", { name: "Lock with PIN" }).click();
      for (let times = 0; times < 2; times++) {
        await page.keyboard.type(pin);
        await page.keyboard.press("Enter");
      }
      await page.getByRole("switch", { name: "Decoy PIN" }).click();
      await page.keyboard.type("9999");
      await page.keyboard.press("Enter");
      await page.reload();
      await page.getByRole("heading", { name: "Enter PIN" }).waitFor();
      await page.keyboard.type(pin);
      await openChat("Ben Okafor");
      await pick("Half a caption", "half.png");
      await isSaved();
    },
  ],
];

const name = process.env.ZELK_DIRECTORY;

/** `ZELK_DIRECTORY=NAME npx vitest run test/olderVersions` keeps what this version leaves, for later ones to open. */
it.runIf(name)("keeps a data directory", { timeout: 600_000 }, async () => {
  const data = mkdtempSync(join(tmpdir(), "zelk-left-"));
  const stored = join(data, "preferences.json");
  for (const [answers, act] of runs) {
    const preferences = existsSync(stored) ? JSON.parse(readFileSync(stored, "utf8")) : {};
    // A half-written form covers the window, and would be there again.
    const atList = { ...preferences, "account.0.openChat": "null" };
    const host = await runSetUpHost(atList, { data, simulator: { answers } });
    page = await openPage({ locale: "en", viewport: { width: 1280, height: 800 } });
    await page.goto(host.address);
    await act();
    await page.close();
    await host.stop();
  }
  // Nothing tells where it was. The simulator makes numbers of files from their paths.
  const read = (file: string) =>
    readFileSync(join(data, file), "utf8")
      .replaceAll(data, "%DATA%")
      .replaceAll(data.replace(/\W/g, "_"), "_");
  const ofLibrary = ["", "account-1/"].flatMap((account) =>
    ["td.binlog", "own-words.json"].map((file) => `support/tdlib/${account}${file}`),
  );
  const files = {
    "preferences.json": JSON.parse(read("preferences.json")),
    ...Object.fromEntries(ofLibrary.map((file) => [file, read(file)])),
  };
  const kept = join(import.meta.dirname, "directories", `${name}.json`);
  writeFileSync(kept, `${JSON.stringify(files, null, 2)}\n`);
  rmSync(data, { recursive: true, force: true });
});
