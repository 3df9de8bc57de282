import { delay } from "../../src/base/timing.ts";
import { RealScreen } from "../support/RealScreen.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { SeededWalk } from "../support/SeededWalk.ts";
import { patienceFor } from "../telegram/walk/patienceFor.ts";
import { Person } from "./Person.ts";
import { RealWindow } from "./RealWindow.ts";
import { thingsInHand } from "./thingsInHand.ts";
import { type Desk, type Way, waysToLeave, waysToStay } from "./waysToLeave.ts";
import { type Shown, whatIsShown } from "./whatIsShown.ts";

const pin1234 = "03ac674216f3e15c761ee1a5e255f067953623c8b388b4459e13f978d7c846f4";
/** From the moment in which the user left until nothing is to be seen any more. */
const lockMs = 500;

/** All that the page holds. The names of the program's own files tell nothing. */
const readable = '(document.title + document.documentElement.outerHTML).replace(/(src|href)="[^"]*"/g, \'\')';
/** What lies over the chats, or goes on in them until it is ended. */
const layers = "[data-modal], [role=menu], [role=toolbar]";

/** Somebody leaves the program's window again and again, in the middle of something, and judges its lock. */
export class LeavingWalk extends SeededWalk {
  private sinceRare = 15;
  /** What is being tried. */
  private now = "";

  private constructor(
    seed: number,
    private readonly screen: RealScreen,
    private readonly desk: Desk,
    /** Of a program that was never opened. */
    private readonly padSays: string,
  ) {
    super(seed);
  }

  static async start(seed: number): Promise<LeavingWalk> {
    const screen = await RealScreen.open();
    const host = await runSetUpHost({
      "zelk.appLock.enabled": true,
      "zelk.appLock.pinHash": pin1234,
      "account.0.miniAppAllowed.5900000002": true,
    });
    const window = await RealWindow.open(screen, host.address);
    const other = await RealWindow.open(screen, "data:text/html,<title>Other</title>");
    const me = new Person(window);
    const padSays = await window.ask<string>(readable);
    me.do("windowsize", window.id, 900, 850, "windowmove", window.id, 10, 30);
    me.do("windowsize", other.id, 280, 300, "windowmove", other.id, 950, 30);
    const walk = new LeavingWalk(seed, screen, { me, host, other }, padSays);
    await walk.begin();
    // A chat with a new draft goes up in the list, once.
    await thingsInHand[0]!.take(me);
    const placeOf = async (chat: string) => (await me.find("[role=option]", chat)).y;
    while ((await placeOf("Karin")) > (await placeOf("Canal Street"))) await delay(100);
    return walk;
  }

  async stop(): Promise<void> {
    await this.desk.other.close();
    await this.desk.me.window.close();
    await this.screen.close();
  }

  override fault(what: string): void {
    super.fault(`${this.now}: ${what}`);
  }

  /** Takes something up, leaves or nearly does, and comes back to it. */
  async step(): Promise<void> {
    await this.tryNext().catch((error: Error) => this.fault(String(error.stack)));
  }

  private async tryNext(): Promise<void> {
    const { desk } = this;
    const { me } = desk;
    const thing = this.pick(thingsInHand);
    const isLeaving = this.random() < 0.8;
    const isPossible = ({ takesMouse, startsAnew, isRare }: Way) =>
      !(takesMouse && thing.holdsMouse) && !(startsAnew && thing.isKept) && !(isRare && this.sinceRare < 15);
    const way = this.pick((isLeaving ? waysToLeave : waysToStay).filter(isPossible));
    this.sinceRare = way.isRare ? 0 : this.sinceRare + 1;
    const times = isLeaving && !way.startsAnew && this.random() < 0.2 ? 2 : 1;
    const slowness = this.random() < 0.2 ? 4 : 1;
    this.now = `${thing.name}: ${way.name}${times > 1 ? ", twice" : ""}${slowness > 1 ? ", slowly" : ""}`;
    this.note(this.now);

    await this.begin();
    await thing.take(me);
    await way.prepare?.(desk);
    const before = await this.settled();
    await me.window.slowDown(slowness);
    for (let time = 0; time < times; time++) {
      if (way.startsAnew) await me.window.ask("void (window.isOld = true)");
      await way.go(desk);
      if (isLeaving) await this.expectLock(way, before);
      else await delay(lockMs);
      if (thing.holdsMouse) me.do("mouseup", 1);
      await way.end?.(desk);
      if (isLeaving) await this.comeBack();
      else if (await this.isLocked()) this.fault("It locked, though nobody left");
    }
    await me.window.slowDown(1);
    if (!way.startsAnew) {
      if (isLeaving && thing.becomes) await me.find(thing.becomes);
      else if (isLeaving || !thing.holdsMouse) await this.compare(way, before);
    }
    await way.tidyUp?.(desk);
  }

  /** To the list of chats, with nothing open. */
  private async begin(): Promise<void> {
    const { me } = this.desk;
    await this.comeBack();
    for (let tries = 0; tries < 30; tries++) {
      // A mini app keeps the Escape key for itself.
      const button =
        (await me.look("[role=alertdialog] button", "Discard")) ??
        (await me.look("body:has(iframe) button", "Close")) ??
        // Many of them leave no room for the chat.
        (await me.look('[aria-label="Unsent voice message"] button', "Discard"));
      if (button) me.do("mousemove", button.x, button.y, "click", 1);
      else if ((await me.look("[role=option]")) && !(await me.look(layers))) {
        // The Tab key may have scrolled them.
        await me.point("[role=option]");
        me.do("click", "--repeat", 5, "--delay", 10, 4);
        return;
      } else me.press("Escape");
      await delay(300);
    }
    throw new Error("There is no way back to the chats");
  }

  private async expectLock({ startsAnew }: Way, before: Shown): Promise<void> {
    const left = performance.now();
    const limit = startsAnew ? 10_000 : patienceFor(lockMs);
    while (!(await this.isLocked(startsAnew ? "!window.isOld" : "true"))) {
      if (performance.now() - left < limit) continue;
      this.fault("It didn't lock");
      return;
    }
    this.note(`  locked after ${Math.round(performance.now() - left)} ms`);
    const page = await this.desk.me.window.ask<string>(readable);
    const shown = [
      ...before.texts.map((text) => text.replace(/ at \d+, \d+$/, "")),
      before.field?.text ?? "",
    ];
    const told = shown.filter(
      (text) => text.length > 5 && page.includes(text) && !this.padSays.includes(text),
    );
    if (told.length > 0) this.fault(`The locked page has ${told.join(" | ")}`);
  }

  private async comeBack(): Promise<void> {
    const { me } = this.desk;
    const { window } = me;
    // Some windows give it back by themselves.
    await delay(100);
    if (window.screen.xdotool("getactivewindow") !== window.id) me.do("windowactivate", "--sync", window.id);
    await delay(100);
    // The browser doesn't give the keyboard back to a window that was minimised, whatever it shows.
    for (let waits = 0; !(await window.ask("document.hasFocus()")); waits++) {
      if (waits % 10 === 9) await me.click("h1, header");
      await delay(30);
    }
    if (!(await this.isLocked())) return;
    me.press("1", "2", "3", "4");
    while (await this.isLocked()) await delay(10);
  }

  private async isLocked(page = "true"): Promise<boolean> {
    const isLocked = `${page} && document.body.innerText.includes('Enter PIN')`;
    // While the page loads there is none to ask.
    return this.desk.me.window.ask<boolean>(isLocked).catch(() => false);
  }

  private look(): Promise<Shown> {
    return this.desk.me.window.ask<Shown>(`(${whatIsShown})()`);
  }

  private async settled(): Promise<Shown> {
    for (let last = await this.look(); ; ) {
      await delay(200);
      const now = await this.look();
      if (differences(last, now).length === 0 && !(await this.desk.me.window.ask(isMoving))) return now;
      last = now;
    }
  }

  /** Everything is where it was, and so is the place for the next letter. */
  private async compare({ movesKeyboard }: Way, before: Shown): Promise<void> {
    const expect = async (expected: Partial<Shown>) => {
      const until = performance.now() + patienceFor(1500);
      let found = differences(expected, await this.look());
      while (found.length > 0 && performance.now() < until) {
        await delay(50);
        found = differences(expected, await this.look());
      }
      for (const difference of found) this.fault(difference);
    };
    const { plays, field } = before;
    await expect(movesKeyboard ? { plays } : before);
    if (!field || movesKeyboard) return;
    this.desk.me.press("x");
    const text = `${field.text.slice(0, field.start)}x${field.text.slice(field.end)}`;
    await expect({ field: { text, start: field.start + 1, end: field.start + 1 } });
    // The list of chats shows it too, a little later.
    this.desk.me.press("BackSpace");
    this.desk.me.type(field.text.slice(field.start, field.end));
  }
}

/** On a busy machine something may rest on its way. */
const isMoving = `document.getAnimations().some(({ playState, effect }) =>
  playState === "running" && effect.getComputedTiming().endTime !== Infinity)`;

function differences(before: Partial<Shown>, now: Shown): string[] {
  return (Object.keys(before) as (keyof Shown)[]).flatMap((part) => {
    const [old, current] = [before[part], now[part]].map((value) =>
      [value].flat().map((one) => JSON.stringify(one)),
    );
    if (String(old) === String(current)) return [];
    const lost = old!.filter((one) => !current!.includes(one));
    const come = current!.filter((one) => !old!.includes(one));
    return [`${part} was ${lost.join()} and is ${come.join()}`];
  });
}
