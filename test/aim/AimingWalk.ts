/*
 * Plays a user who aims at something on the page and presses it about half a second later, while
 * chats, messages and buttons change around the target. One walk opens the program, then repeats:
 * perhaps open a page, wait, choose a target, let things happen, press, and have the page-side
 * "hand" judge what was hit. The seeded random numbers decide every choice, so a seed stands for
 * one sequence of decisions, though timing still depends on the machine. Faults and notes gather
 * in the walk for the caller to read.
 */
import type { Page } from "playwright-core";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { Pointer } from "../support/Pointer.ts";
import { SeededWalk } from "../support/SeededWalk.ts";
import { happenings, prepareHappenings } from "./happenings.ts";
import { giveHand, type Hand } from "./inPage.ts";

declare const program: Program;
declare const hand: Hand;

/** From the first look at something to the press. */
const aimMs = 500;
/**
 * An aim of 500 ms in 10 steps gives one step every 50 ms.
 */
const steps = 10;
const longPressMs = 450;

/** Somebody who looks at something, goes there and presses it, while everything around it lives. */
export class AimingWalk extends SeededWalk {
  private page!: Page;
  /**
   * Where the mouse was left, which is where the next movement starts.
   */
  private at = { x: 5, y: 5 };
  private turn = 0;

  async go(presses: number): Promise<void> {
    // Odd seeds get the phone's width, and every second one of those also touch: 1 and 5 are
    // narrow with a mouse, 3 and 7 narrow with a finger, and even seeds are wide with a mouse.
    const isPhone = this.seed % 2 === 1;
    const hasTouch = this.seed % 4 === 3;
    const viewport = isPhone ? { width: 360, height: 800 } : { width: 1100, height: 800 };
    this.page = await openProgram({ simulator: { history: 500, isLively: true } }, { viewport, hasTouch });
    this.page.on("pageerror", (error) => this.fault(`Page error: ${error.message}`));
    // Both must be in the page before the first press: looking and judging call the hand, and the
    // happenings call the helpers that the second one puts on the window.
    await this.page.evaluate(giveHand);
    await this.page.evaluate(prepareHappenings);
    await this.page.getByRole("option").nth(5).waitFor();
    for (let press = 0; press < presses; press++) {
      if (this.random() < 0.3) await this.openSomething();
      else if (this.random() < 0.12) await this.page.keyboard.press("Escape");
      // They look at what the last press did.
      await this.page.waitForTimeout(700);
      if (hasTouch) await this.tap();
      else if (this.random() < 0.25) await this.pressByKeys();
      else await this.click();
    }
    await this.page.context().close();
  }

  private async click(): Promise<void> {
    const aimed = await this.look();
    if (!aimed) return;
    const from = this.at;
    this.at = aimed;
    const isQuiet = await this.duringAim(async (share) => {
      // Fast at first and slow near the target, as a hand moves: after half the time, 1 - 0.5³ =
      // 87.5% of the way is done.
      const ease = 1 - (1 - share) ** 3;
      await this.page.mouse.move(from.x + (aimed.x - from.x) * ease, from.y + (aimed.y - from.y) * ease);
    });
    await this.page.mouse.down();
    await this.page.mouse.up();
    await this.judge(isQuiet);
  }

  private async tap(): Promise<void> {
    const aimed = await this.look();
    if (!aimed) return;
    const isQuiet = await this.duringAim(async () => {});
    const began = Date.now();
    const finger = await Pointer.press(this.page, "finger", aimed);
    // Compared with false on purpose: undefined means that the aim took too long, and such a press
    // isn't judged anyway. Otherwise one more thing happens while the finger is down.
    if (isQuiet === false) await this.happen();
    await this.page.waitForTimeout(100);
    await finger.release();
    // On a busy machine it became a long press.
    await this.judge(Date.now() - began < longPressMs ? isQuiet : undefined);
  }

  private async pressByKeys(): Promise<void> {
    const key = this.pick(["Tab", "Tab", "ArrowDown", "Shift+Tab"]);
    // Counts down to zero inclusive, so the key is pressed one to eight times.
    for (let count = Math.floor(this.random() * 8); count >= 0; count--) await this.page.keyboard.press(key);
    const what = await this.page.evaluate(() => hand.chooseFocused());
    this.note(`keys: ${what}`);
    if (!what) return;
    const isQuiet = await this.duringAim(async () => {});
    await this.page.keyboard.press("Enter");
    await this.judge(isQuiet);
  }

  private async look() {
    const aimed = await this.page.evaluate((share) => hand.choose(share), this.random());
    this.note(aimed ? `aims at ${aimed.what}` : "sees nothing");
    if (!aimed) await this.page.keyboard.press("Escape");
    return aimed;
  }

  /** Gives whether nothing happened meanwhile; undefined when a busy machine held the hand back. */
  private async duringAim(move: (share: number) => Promise<void>): Promise<boolean | undefined> {
    await this.page.evaluate(() => hand.begin());
    const isQuiet = this.random() < 0.25;
    const moments = isQuiet ? [] : [Math.ceil(this.random() * steps), Math.ceil(this.random() * steps)];
    const began = Date.now();
    for (let step = 1; step <= steps; step++) {
      // Both moments may fall on the same step, and then two things happen in a row before the
      // hand moves on.
      for (const moment of moments) if (moment === step) await this.happen();
      await move(step / steps);
      // Waits for a point in time counted from the start, not for a fixed span. If a step took 30
      // ms, only the remaining 20 are waited, so delays don't add up.
      await this.page.waitForTimeout(Math.max(0, began + (step * aimMs) / steps - Date.now()));
    }
    // Up to 100 ms of delay are tolerated. Beyond that the aim was no longer the intended one, and
    // the press can't be judged fairly.
    return Date.now() - began < aimMs + 100 ? isQuiet : undefined;
  }

  private async happen(): Promise<void> {
    const [name, run] = this.pick(Object.entries(happenings));
    this.turn += 1;
    this.note(`  ${name}`);
    // The function is sent as its source text, so it can use only what exists in the page, nothing
    // from its module. The void keeps the walk from waiting for it. With seed 7 the third
    // happening gets 7003.
    await this.page.evaluate(`void (${run})(${this.seed * 1000 + this.turn})`);
  }

  private async judge(isQuiet: boolean | undefined): Promise<void> {
    await this.page.waitForTimeout(50);
    if (isQuiet === undefined) return this.note("  too late to tell");
    const fault = await this.page.evaluate((quiet) => hand.judge(quiet), isQuiet);
    if (fault) this.fault(fault);
  }

  /** Where a hand wouldn't come soon. */
  private async openSomething(): Promise<void> {
    const name = this.pick([
      "chat",
      "chat",
      "chat",
      "chatPicker",
      "stories",
      "newPost",
      "blockedUsers",
      "scheduledMessages",
      "chatInfo",
      "settings",
      "chatMembers",
      "channelMoments",
      "forumTopics",
      "topicChat",
      "none",
    ]);
    this.note(`opens ${name}`);
    await this.page.evaluate(
      ([page, share]) => {
        program.closePages();
        const all = program.models!.openAccounts.active.chats.list("main");
        // "opic" is found in both "forumTopics" and "topicChat", whichever way the T is written.
        // These pages need a chat with topics; the others take one of the first 25 chats.
        const forum = page.includes("opic") && all.find(({ title }) => title === "Community Garden");
        const selected = forum || all[Math.floor(share * Math.min(all.length, 25))]!;
        const { chatId, title } = selected;
        const titleKey = "chatForwardToTitle";
        if (page !== "none")
          program.open(page as "chat", { chatId, title, titleKey, chats: all, selected } as never);
      },
      [name, this.random()] as const,
    );
    await this.page.waitForTimeout(600);
  }
}
