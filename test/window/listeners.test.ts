import { type ChildProcess, spawn } from "node:child_process";
import { chmodSync, mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type Browser, chromium, type Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, describe, expect, it, onTestFinished, vi } from "vitest";
import { findBrowser } from "../../host/window/browser.mjs";
import { openWindow } from "../../host/window/openWindow.ts";
import { prepareProfile } from "../../host/window/prepareProfile.ts";
import { delay } from "../../src/base/timing.ts";
import { endProcess } from "../support/endProcess.ts";
import { prepareContext } from "../support/openBrowser.ts";
import { RealScreen } from "../support/RealScreen.ts";
import { settledPreferences } from "../support/runSetUpHost.ts";
import { findNetworkProblem, OwnNetwork } from "../telegram/line/OwnNetwork.ts";
import { TelegramLine } from "../telegram/line/TelegramLine.ts";

const start = join(import.meta.dirname, "../../scripts/start.mjs");

/** Says whether it has been here before. */
const curious = `
  const text = localStorage.getItem("met") || document.cookie ? "Welcome back" : "Who are you?";
  const button = { eventType: "web_app_setup_main_button", eventData: { is_visible: true, text } };
  parent.postMessage(JSON.stringify(button), "*");
  localStorage.setItem("met", "yes");
  document.cookie = "met=yes; SameSite=None; Secure; Max-Age=1000";`;

describe.skipIf(RealScreen.isMissing || findNetworkProblem() !== null)("the demo in its own window", () => {
  let data: string;
  const line = new TelegramLine();
  let screen: RealScreen;
  let network: OwnNetwork;
  let program: ChildProcess;
  let browser: Browser;
  let page: Page;

  const press = (name: string) => page.getByRole("button", { name }).last().click();

  /** A driver may look into this window, which users' own don't allow. */
  function writeBrowser(): string {
    const file = join(data, "browser");
    const allow = `sed -i 's/"availability":2/"availability":1/' "${join(data, "window/Default/Preferences")}"`;
    const command = `exec "${findBrowser()}" "$@" --remote-debugging-port=${network.port}`;
    writeFileSync(file, `#!/bin/sh\n${allow}\n${command}\n`);
    chmodSync(file, 0o700);
    return file;
  }

  async function open(preferences: Readonly<Record<string, unknown>> = {}): Promise<void> {
    writeFileSync(join(data, "preferences.json"), JSON.stringify({ ...settledPreferences, ...preferences }));
    const [command = "", ...rest] = network.wrap([
      process.execPath,
      start,
      "--data",
      data,
      "--simulator",
      "{}",
    ]);
    const env = { ...process.env, DISPLAY: screen.display, HOME: data, ZELK_BROWSER: writeBrowser() };
    program = spawn(command, rest, { env, stdio: "ignore" });
    browser = await vi.waitFor(() => chromium.connectOverCDP(`http://127.0.0.1:${network.port}`), {
      timeout: 40_000,
      interval: 300,
    });
    const [context] = browser.contexts();
    await prepareContext(context!);
    page = context!.pages()[0]!;
    await page.getByRole("option").first().waitFor();
  }

  beforeAll(async () => {
    data = mkdtempSync(join(tmpdir(), "zelk-heard-"));
    screen = await RealScreen.open();
    network = await OwnNetwork.open(line, true);
  });
  afterEach(async () => {
    await browser.close();
    await endProcess(program);
  });
  afterAll(async () => {
    network.close();
    line.close();
    await screen.close();
    rmSync(data, { recursive: true, force: true, maxRetries: 5 });
  });

  it("asks nobody outside: not at its start, nor for what one writes or where one is", async () => {
    await open();
    await page.getByRole("option").nth(1).click();
    await page
      .getByRole("textbox", { name: /^Message/ })
      .last()
      .pressSequentially("Where are you?");
    await press("More");
    await press("Location");
    await page.getByRole("application").waitFor();
    // The browser takes its time.
    await page.waitForTimeout(10_000);
    expect(network.heard).toEqual([]);
  });

  it.each([
    { who: "the first account that opens one", known: {}, greeting: "Welcome back" },
    { who: "no other", known: { "miniApps.storages": ["somebody"] }, greeting: "Who are you?" },
  ])("lets mini apps know $who again", async ({ known, greeting }) => {
    await open({ "account.0.miniAppAllowed.5900000002": true, ...known });
    const answer = { contentType: "text/javascript", body: curious };
    await page.context().route("**/shop.js", (route) => route.fulfill(answer));
    const meet = async (words: string) => {
      await page.getByText("Corner Bakery").first().click();
      await press("Order something");
      await page.getByText(words).waitFor();
    };
    await meet("Who are you?");
    await page.reload();
    await meet(greeting);
  });
});

describe.skipIf(RealScreen.isMissing || findNetworkProblem() !== null)("the window's browser", () => {
  it("asks its maker for nothing when it starts", async () => {
    const folder = mkdtempSync(join(tmpdir(), "zelk-heard-"));
    onTestFinished(() => rmSync(folder, { recursive: true, force: true, maxRetries: 5 }));
    const line = new TelegramLine();
    onTestFinished(() => line.close());
    const screen = await RealScreen.open();
    onTestFinished(() => screen.close());
    const network = await OwnNetwork.open(line, true);
    onTestFinished(() => network.close());
    const quoted = network.wrap([findBrowser()]).map((part) => `'${part}'`);
    const browser = join(folder, "browser");
    const setting = `export DISPLAY=${screen.display} HOME="${folder}"`;
    writeFileSync(browser, `#!/bin/sh\n${setting}\nexec ${quoted.join(" ")} "$@"\n`, { mode: 0o700 });
    const profile = join(folder, "profile");
    const address = "data:text/html,<title>Zelk</title>";
    await prepareProfile(profile, address);
    const child = openWindow(browser, address, profile);
    onTestFinished(() => endProcess(child));
    await vi.waitFor(() => expect(screen.xdotool("search", "--name", "Zelk")).not.toBe(""), 30_000);
    await delay(15_000);
    expect(network.heard).toEqual([]);
  });
});
