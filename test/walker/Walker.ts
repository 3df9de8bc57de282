import type { CDPSession, Page } from "playwright-core";
import type { AnswerRules } from "../../simulator/AnswerRules.ts";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import { delay } from "../../src/base/timing.ts";
import type { Program, StartOptions } from "../chats/programPage.tsx";
import { pageAddress } from "../support/pageAddress.ts";
import { SeededWalk } from "../support/SeededWalk.ts";
import { actions, chat, field, pin } from "./actions.ts";
import {
  findSpots,
  formTexts,
  listItemAt,
  readFile,
  readTelegram,
  type Spot,
  stolenTaps,
  type WritingPlace,
  watch,
  writingPlace,
} from "./inPage.ts";
import { pickedFiles } from "./pickedFiles.ts";
import { Words } from "./Words.ts";

declare const program: Program;
declare const rawTexts: string[];
declare const cancelled: string[];
declare const saved: string[];

/** How long the program may take to bring everything to where it belongs. */
const restLimitMs = 30_000;
/** A slow processor alone doesn't keep the page from answering for so long. */
const hangMs = 40_000;

/** An impatient person, who holds what Telegram has in the end against what they did. */
export class Walker extends SeededWalk {
  readonly words = new Words();
  private readonly since = Math.floor(Date.now() / 1000) - 1;
  /** Who calls. */
  friend = 0;
  private hasReloaded = false;

  private constructor(
    readonly page: Page,
    readonly browser: CDPSession,
    seed: number,
  ) {
    super(seed);
  }

  static async start(page: Page, seed: number): Promise<Walker> {
    const walker = new Walker(page, await page.context().newCDPSession(page), seed);
    page.on("pageerror", (error) => walker.faults.push(`Page error: ${error.stack ?? error.message}`));
    page.on("console", (message) => {
      // Pictures lie on no server here, there is no host to open files with, and a page may end while it reads a film.
      const expected = /^Failed to load resource|No channel in this test|^Retrying failed fetch/;
      const isExpected = expected.test(message.text());
      // A new page has forgotten the chats that began in the old one.
      const isForgotten = walker.hasReloaded && /TdError: Chat not found/.test(message.text());
      const isFault = message.type() === "error" && !isExpected && !isForgotten;
      if (isFault) walker.faults.push(`Reported: ${message.text()}`);
    });
    page.on("filechooser", (chooser) =>
      chooser.setFiles(pickedFiles(walker, chooser.isMultiple())).catch(() => {}),
    );
    await walker.serveFiles();
    await page.addInitScript(watch);
    await page.goto(pageAddress("test/chats/program.html"));
    const distance = walker.pick([0, 5, 50, 300]);
    walker.note(`${distance} ms to the library`);
    const simulator: SimulatorOptions = {
      answers: {},
      distance,
      history: 1000,
      isLively: true,
      storm: { updates: 1, kinds: ["updateNewMessage"] },
    };
    await walker.startProgram({
      simulator,
      preferences: { "kestrum.accountSlots": ["0", "1"] },
      files: { "/support/tdlib/account-1/td.binlog": '{"phone":"12025550101"}' },
    });
    await page.getByRole("option").first().waitFor();
    walker.friend = await page.evaluate(async () => {
      const { user_ids } = await program.models!.client.query({ "@type": "getContacts" });
      return user_ids[0]!;
    });
    await walker.browser.send("Debugger.enable");
    void walker.watchForHangs();
    return walker;
  }

  /** What the user picked can be looked at and drawn on. A route of the page's would keep the browser from caching. */
  private async serveFiles(): Promise<void> {
    const { page, browser } = this;
    browser.on("Fetch.requestPaused", async ({ requestId, request }) => {
      const path = decodeURIComponent(new URL(request.url).pathname.replace(/^.*?\/file/, ""));
      const bytes = await page.evaluate(readFile, path).catch(() => null);
      const answer = bytes
        ? { responseCode: 200, body: Buffer.from(bytes).toString("base64") }
        : { responseCode: 404 };
      await browser.send("Fetch.fulfillRequest", { requestId, ...answer }).catch(() => {});
    });
    await browser.send("Fetch.enable", { patterns: [{ urlPattern: "*/file/tmp/*" }] });
  }

  /** A page that answers nothing any more is asked where it is, and torn away from there. */
  private async watchForHangs(): Promise<void> {
    const { page, browser } = this;
    browser.on("Debugger.paused", ({ callFrames }) => {
      const names = callFrames.map(({ functionName, location }) => `${functionName}:${location.lineNumber}`);
      this.fault(`The page hangs in ${names.slice(0, 30).join(" < ")}`);
      void browser.send("Debugger.resume").then(() => browser.send("Runtime.terminateExecution"));
    });
    while (!page.isClosed()) {
      const answer = page.evaluate(() => true).catch(() => true);
      if (!(await Promise.race([answer, delay(hangMs)]))) await browser.send("Debugger.pause");
      await answer;
      await delay(hangMs / 10);
    }
  }

  private async startProgram(options: StartOptions): Promise<void> {
    await this.page.waitForFunction(() => "program" in window);
    // Without a graphics card they take most of the time.
    await this.page.addStyleTag({ content: "* { backdrop-filter: none !important }" });
    await this.page.evaluate((given) => program.start(given), options);
  }

  async reload({ isCrash = false } = {}): Promise<void> {
    this.words.reloaded();
    this.hasReloaded = true;
    await this.noteShown();
    const rest = await this.page.evaluate((crashes) => program.leave({ isCrash: crashes }), isCrash);
    await this.page.reload({ waitUntil: "commit" });
    await this.startProgram(rest);
    await this.unlock();
  }

  /** Types the PIN where it is asked for. */
  async unlock(): Promise<void> {
    const isLocked = () => this.page.evaluate(() => program.models!.appLock.locked);
    if (!(await isLocked())) return;
    await this.page.getByRole("heading", { name: "Enter PIN" }).waitFor();
    await this.page.keyboard.type(pin);
    if (await isLocked()) this.fault("The PIN doesn't open the program");
  }

  /** Does so many things, or fewer when time is up, leaves everything, and tells what is wrong then. */
  async walk(steps: number, until = Number.POSITIVE_INFINITY): Promise<string[]> {
    const usual = { takes: [0, this.pick([0, 100, 800, 3000])] as const, refused: this.pick([0, 0.05, 0.3]) };
    const sendMessage = { ...usual, refused: this.pick([0, 0.2, 0.5]) };
    await this.answer({ seed: this.seed, "*": usual, sendMessage });
    try {
      for (let step = 0; step < steps && Date.now() < until; step++) await this.step();
      await this.answer({});
      return await this.leave();
    } catch (error) {
      // Without what was done before, nobody could tell why.
      return [...this.faults, String((error as Error).stack)];
    }
  }

  /** How Telegram answers from now on. */
  private async answer(rules: AnswerRules): Promise<void> {
    this.note(`Telegram answers by ${JSON.stringify(rules)}`);
    await this.page.evaluate((next) => {
      const answers = program.simulator.answers as Record<string, unknown>;
      for (const name of Object.keys(answers)) delete answers[name];
      Object.assign(answers, next);
    }, rules);
  }

  /** Does one of the things that can be done now. */
  private async step(): Promise<void> {
    const found = await this.page.evaluate(
      findSpots,
      actions.map(({ on }) => on ?? "html"),
    );
    const possible = actions.flatMap((action, index) => {
      const spots = found[index]!.filter(
        ({ text }) => !action.not?.test(text) && (action.only?.test(text) ?? true),
      );
      return spots.length > 0 ? Array.from({ length: action.often ?? 1 }, () => ({ action, spots })) : [];
    });
    const { action, spots } = this.pick(possible);
    const spot = this.pick(spots);
    const shown = spot.text.replace(/\s+/g, " ").slice(0, 60);
    this.note(action.on ? `${action.name} "${shown}"` : action.name);
    await action.act(this, spot);
    await this.page.waitForTimeout(this.pick([0, 0, 20, 50, 150, 400]));
    await this.checkTaps();
  }

  /** What only moves by isn't in anybody's way. */
  private async checkTaps(): Promise<void> {
    const stolen = await this.page.evaluate(stolenTaps);
    if (stolen.length === 0) return;
    await this.page.waitForTimeout(400);
    const still = await this.page.evaluate(stolenTaps);
    for (const tap of stolen) if (still.includes(tap)) this.fault(tap);
  }

  /** Presses and lets go. Something may happen in between, and once isn't always enough. */
  async tap({ x, y, text }: Spot, button: "left" | "right" = "left"): Promise<void> {
    const isLeaving = /^(Back|Cancel|Close)$/.test(text);
    if (text === "Cancel") this.words.deleted(await this.page.evaluate(listItemAt, [x, y] as const));
    if (/^(Discard|Remove)\b/.test(text)) this.words.deleted(await this.page.evaluate(formTexts));
    await this.page.mouse.move(x, y);
    await this.page.mouse.down({ button });
    if (this.random() < 0.2) await this.receive();
    // A chat that was just opened goes on with its edit a moment later.
    if (isLeaving) await this.giveUpEdit();
    await this.page.mouse.up({ button });
    if (button !== "left" || this.random() >= 0.15) return;
    if (isLeaving) await this.giveUpEdit();
    await this.page.mouse.click(x, y);
  }

  /** What is within reach by now. */
  async find(selector: string): Promise<Spot[]> {
    const [spots] = await this.page.evaluate(findSpots, [selector]);
    return spots!;
  }

  writingPlace(): Promise<WritingPlace | null> {
    return this.page.evaluate(writingPlace);
  }

  /** Somebody writes in one of the chats. */
  async receive(): Promise<void> {
    // Nobody writes to an account that is only being signed in.
    await this.page.evaluate(
      () => void program.models!.client.query({ "@type": "testGetDifference" }).catch(() => {}),
    );
  }

  /** Something happens in the middle of what the user does. */
  async disturb(): Promise<void> {
    const name = this.pick([
      "turns the screen",
      "looks away",
      "gets a message",
      "gets a call",
      "has a busy processor",
    ]);
    this.note(`  ${name}`);
    await actions.find((action) => action.name === name)!.act(this, { x: 0, y: 0, text: "" });
  }

  private async leave(): Promise<string[]> {
    await this.browser.send("Emulation.setCPUThrottlingRate", { rate: 1 });
    const limit = Date.now() + restLimitMs;
    const isLate = () => Date.now() > limit;
    while ((await this.find(field)).length > 0 && !isLate()) await this.giveUp();
    // Whatever happened, there is a way to the chats.
    while ((await this.find(chat)).length === 0) {
      if (isLate()) return [...this.faults, "There is no way back to the chats"];
      const [messages] = await this.find("nav button");
      if (messages) await this.tap(messages);
      else await this.giveUp();
      await this.page.waitForTimeout(100);
    }
    await this.noteShown();
    let lost: string[];
    do {
      await this.page.waitForTimeout(200);
      lost = this.words.faults(await this.page.evaluate(readTelegram, this.since));
    } while (lost.length > 0 && !isLate());
    return [...new Set([...this.faults.splice(0), ...lost])];
  }

  async giveUp(): Promise<void> {
    await this.back();
    // What was written there asks first.
    const discard = (await this.find("button")).find(({ text }) => text === "Discard");
    if (discard) await this.tap(discard);
  }

  private async noteShown(): Promise<void> {
    const shown = await this.page.evaluate(() => rawTexts.splice(0));
    this.faults.push(...shown.map((text) => `Shown: ${text}`));
    for (const message of await this.page.evaluate(() => cancelled.splice(0))) this.words.deleted(message);
    for (const message of await this.page.evaluate(() => saved.splice(0))) this.words.repeated(message);
  }

  /** What is done next ends an edit, if there is one. */
  async giveUpEdit(): Promise<void> {
    for (const text of await this.page.locator(field).allInnerTexts()) this.words.gaveUpEdit(text);
  }

  async back(): Promise<void> {
    await this.giveUpEdit();
    await this.page.keyboard.press("Escape");
  }
}
