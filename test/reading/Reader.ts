import type { CDPSession, Page } from "playwright-core";
import type { Handles } from "../chat/screenPage.tsx";
import { openTestPage } from "../support/openTestPage.ts";
import { type EyeInPage, ReadersEye, type SeenRow, type Sight } from "../support/ReadersEye.ts";
import { type Known, type Others, type Truth, wordPattern } from "./Others.ts";
import type { turnWindow as TurnWindow } from "./turnWindow.ts";

declare const handles: Handles;
declare const others: Others;
declare const turnWindow: typeof TurnWindow;

/** Between two movements of a hand, in milliseconds. */
const handMs = 16;
/** So long a conversation must stand still. */
const stillMs = 300;
const settledMs = 20_000;
/** Until the newest messages are loaded and shown. */
const reachMs = 5000;

/** A chat, or a topic of a forum. */
export interface Conversation {
  readonly title: string;
  readonly topic?: number;
}

/** What somebody sees, and what is true. */
export interface State extends Truth {
  readonly eye: EyeInPage;
  readonly firstUnread: Known | undefined;
}

/** Somebody who reads a conversation: their hands, and what is before their eyes. */
export class Reader {
  /** A finger pushed the list, which may still run on. */
  private isFlung = false;

  private constructor(
    readonly page: Page,
    private readonly session: CDPSession,
  ) {}

  static async sitDown(
    { title, topic }: Conversation,
    seed: number,
    opensAtNewest: boolean,
  ): Promise<Reader> {
    const query = new URLSearchParams({ with: title, seed: String(seed), history: "300" });
    if (topic) query.set("topic", String(topic));
    if (opensAtNewest) query.set("latest", "");
    const page = await openTestPage(`test/reading/reading.html?${query}`, {
      viewport: { width: 400, height: 800 },
      hasTouch: true,
      hasScrollbars: true,
    });
    await ReadersEye.open(page, wordPattern);
    const session = await page.context().newCDPSession(page);
    const rate = Number(process.env.SLOW ?? 1);
    await session.send("Emulation.setCPUThrottlingRate", { rate });
    return new Reader(page, session);
  }

  async look(): Promise<State> {
    const state = await this.page.evaluate(() => ({ ...others.truth(), eye: { ...window.readersEye! } }));
    const { messages, lastRead } = state;
    const firstUnread = messages.find(({ id, isOwn }) => !isOwn && id > lastRead);
    return { ...state, firstUnread };
  }

  /** Waits until nothing happens any more, and the conversation is there if it is open. False when something never ends. */
  settle(isReading = true): Promise<boolean> {
    return this.page.evaluate(
      async ([still, patience, mustBeThere]) => {
        const start = performance.now();
        let last = "";
        let since = start;
        for (;;) {
          await new Promise((resolve) => setTimeout(resolve, 16));
          const now = performance.now();
          const { sight: seen } = window.readersEye!;
          const isLoading = document.querySelector('[aria-label="Loading…"]') !== null;
          const isWaiting = others.isBusy || isLoading || (mustBeThere && !seen);
          const sight = isWaiting ? `${now}` : JSON.stringify(seen);
          if (sight !== last) since = now;
          last = sight;
          if (now - since > still) return true;
          if (now - start > patience) return false;
        }
      },
      [stillMs, settledMs, isReading] as const,
    );
  }

  /** Waits until a message comes into view, or what follows it. Gives the id of the newest one then: others may go on writing. */
  reach(wanted: Known | undefined, patienceMs = reachMs): Promise<number | undefined> {
    return this.page.evaluate(
      async ([id, patience]) => {
        const isThere = ({ inView }: EyeInPage) =>
          others.truth().messages.some((message) => message.id >= id && inView.includes(message.word));
        for (const start = performance.now(); performance.now() - start < patience; ) {
          await new Promise((resolve) => setTimeout(resolve, 16));
          if (isThere(window.readersEye!)) return others.truth().newest?.id ?? 0;
        }
        return undefined;
      },
      [wanted?.id ?? 0, patienceMs] as const,
    );
  }

  rest(milliseconds: number): Promise<void> {
    return this.page.waitForTimeout(milliseconds);
  }

  /** Where the messages are in the window. */
  private view() {
    return this.page.evaluate(() => {
      const scroller = handles.scroller()!;
      const { left, right, top, bottom, height } = scroller.getBoundingClientRect();
      const { scrollTop, scrollHeight, clientHeight } = scroller;
      return { left, right, top, bottom, height, scrollTop, scrollHeight, clientHeight };
    });
  }

  /** Waits until the list no longer runs on. */
  async stand(): Promise<void> {
    const start = performance.now();
    for (let last = -1; ; await this.rest(100)) {
      const { scrollTop } = await this.view();
      if (scrollTop === last) return;
      if (performance.now() - start > settledMs) throw new Error(`Runs on and on: ${last}, ${scrollTop}`);
      last = scrollTop;
    }
  }

  // What hands do

  async wheel(pixels: number, turns: number, pause: number): Promise<void> {
    const { left, right, top, bottom } = await this.view();
    await this.page.mouse.move((left + right) / 2, (top + bottom) / 2);
    for (let turn = 0; turn < turns; turn++) {
      await this.page.mouse.wheel(0, pixels);
      await this.rest(pause);
    }
  }

  /** Moves a finger over so many pixels, and lets the list run on. */
  async fling(pixels: number, moves: number): Promise<void> {
    const { left, right, top, bottom } = await this.view();
    const x = (left + right) / 2;
    const from = (top + bottom) / 2 - pixels / 2;
    const send = (type: "touchStart" | "touchMove" | "touchEnd", y?: number) =>
      this.session.send("Input.dispatchTouchEvent", { type, touchPoints: y === undefined ? [] : [{ x, y }] });
    await send("touchStart", from);
    for (let move = 1; move <= moves; move++) {
      await send("touchMove", from + (pixels * move) / moves);
      await this.rest(handMs);
    }
    await send("touchEnd");
    this.isFlung = true;
  }

  /** No key or button is pressed while the list runs on: a finger would stop it first. */
  private async takeHold(): Promise<void> {
    if (this.isFlung) await this.stand();
    this.isFlung = false;
  }

  async press(key: string, times = 1): Promise<void> {
    await this.takeHold();
    await this.page.evaluate(() => handles.scroller()!.focus({ preventScroll: true }));
    for (let time = 0; time < times; time++) await this.page.keyboard.press(key);
  }

  /** Pulls the scrollbar to this share of its way. */
  async pullScrollbar(share: number): Promise<void> {
    // One can only take hold of what stands still.
    await this.stand();
    const { right, top, height, scrollTop, scrollHeight, clientHeight } = await this.view();
    const { mouse } = this.page;
    const thumb = Math.max(18, (height * clientHeight) / scrollHeight);
    const middleAt = (part: number) => top + thumb / 2 + part * (height - thumb);
    const from = middleAt(scrollTop / Math.max(1, scrollHeight - clientHeight));
    // Who wants to reach an end goes past it.
    const to = share === 1 ? top + height + 40 : middleAt(share);
    await mouse.move(right - 6, from);
    await mouse.down();
    const moves = 6;
    for (let move = 1; move <= moves; move++) {
      await mouse.move(right - 6, from + ((to - from) * move) / moves);
      await this.rest(2 * handMs);
    }
    await mouse.up();
  }

  /** Presses one of the buttons that float over the messages. False when there is none. */
  async tap(what: "newest" | "unread above" | "unread below"): Promise<boolean> {
    await this.takeHold();
    const place = await this.page.evaluate((wanted) => {
      const name = wanted === "newest" ? /^Go to the newest messages$/ : /new messages?$/;
      const nameOf = (one: Element) => one.getAttribute("aria-label") ?? one.textContent;
      const button = [...document.querySelectorAll("button")].find((one) => name.test(nameOf(one)));
      if (!button) return null;
      const view = handles.scroller()!.getBoundingClientRect();
      const { left, width, top, height } = button.getBoundingClientRect();
      const isAbove = top < view.top + view.height / 2;
      const isWanted = wanted === "newest" || isAbove === (wanted === "unread above");
      return isWanted ? { x: left + width / 2, y: top + height / 2 } : null;
    }, what);
    if (place) await this.page.mouse.click(place.x, place.y);
    return place !== null;
  }

  async send(text: string): Promise<boolean> {
    await this.takeHold();
    const field = this.page.getByRole("textbox").last();
    if ((await field.count()) === 0) return false;
    await field.fill(text);
    await field.press("Enter");
    return true;
  }

  /** Goes to another window, which may hide this one, or comes back. */
  turnTo(where: "here" | "beside" | "hidden"): Promise<void> {
    return this.page.evaluate((place) => turnWindow(place), where);
  }
}

/** The row with this message, as far as it is drawn. */
export const rowOf = (sight: Sight | null, message: Known | undefined): SeenRow | undefined =>
  sight?.rows.find(({ words }) => message && words.split(" ").includes(message.word));
