/*
 * Drives the program through a seeded series of journeys, clock errors, sleeps and long waits,
 * looking for times that have gone stale. `start` must run first, since it opens the page,
 * installs the fake clock and starts the program. A step opens a page, lets things happen, and
 * notes the times shown; then it opens the page afresh and expects to find the same ones. The chat
 * list is checked against dates worked out here instead. True time is the page's clock less
 * `ahead`, and the simulator is given the same correction.
 */
import type { CDPSession, Page } from "playwright-core";
import type { PageName } from "../../src/navigation/Pages.ts";
import type { Program } from "../chats/programPage.tsx";
import { openTestPage } from "../support/openTestPage.ts";
import { SeededWalk } from "../support/SeededWalk.ts";

declare const program: Program;

const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

/** Where clocks are put forward and back by other steps and at other hours, and on both sides of the date line. */
const zones = [
  "Europe/Berlin",
  "America/New_York",
  "Australia/Lord_Howe",
  "Asia/Kathmandu",
  "Africa/Cairo",
  "Pacific/Kiritimati",
  "Pacific/Pago_Pago",
];

/** Shortly before another day, year or summer time begins or ends in one of them. */
const beginnings = [
  "2028-02-28T22:50Z",
  "2028-03-12T04:50Z",
  "2028-03-25T22:50Z",
  "2028-04-27T21:50Z",
  "2028-10-28T21:50Z",
  "2028-12-31T09:50Z",
  "2028-12-31T22:50Z",
];

const group = { chatId: -1001420000014, title: "Canal Street 14" };

/** Pages that tell when something was, with what they open with. */
const pages: readonly (readonly [PageName, object])[] = [
  ["chat", group],
  ["chatMembers", group],
  ["pinnedMessages", { chatId: -1001420000900, title: "Scrapbook" }],
  ["sharedMedia", { chatId: 0, title: "", titleKey: "", initialTab: 2 }],
  ["sharedMedia", { chatId: 0, title: "", titleKey: "", initialTab: 5 }],
  ["archivedChats", {}],
  ["channelMoments", { title: "" }],
  ["profile", { userId: 5020000001, name: "Ana" }],
];

/** Everything on the screen that looks like a time or a date. */
function toldTimes(): string[] {
  // Runs inside the page, so it can't use anything declared outside its own body.
  return [...document.querySelectorAll("#root *")].flatMap((element) => {
    // Text is taken from elements without children, as every ancestor would otherwise repeat it.
    const words = element.childElementCount === 0 ? element.textContent : "";
    return [words, element.ariaLabel ?? ""].filter((text) => /\d\d:\d\d|\d\/\d/.test(text));
  });
}

/** Somebody leaves the program open for a month: they travel, their machine sleeps, and its clock is wrong at times. */
export class MonthWalk extends SeededWalk {
  private page!: Page;
  private browser!: CDPSession;
  private zone = this.pick(zones);
  /** By how much the machine's clock is ahead. */
  private ahead = 0;

  async start(): Promise<void> {
    this.page = await openTestPage("test/chats/program.html", { locale: "en" });
    this.browser = await this.page.context().newCDPSession(this.page);
    // The zone is set and the clock installed before the program starts, so its first dates and
    // timers already depend on both.
    await this.travel();
    const time = Date.parse(this.pick(beginnings));
    await this.page.clock.install({ time });
    await this.page.evaluate(() => {
      // The simulator's time in seconds, freed of the machine's error. Before the first leap the
      // attribute is missing and counts as 0.
      const now = () => Math.floor(Date.now() / 1000) - Number(document.body.getAttribute("data-ahead"));
      return program.start({ simulator: { now } });
    });
    await this.page.getByRole("option", { name: "Group Assistant" }).waitFor();
    this.note(`starts at ${new Date(time).toISOString()} in ${this.zone}`);
  }

  async step(): Promise<void> {
    const [name, input] = this.pick(pages);
    await this.open(name, input);
    // One to three events: a draw of 0.5 gives 1 + 1 = 2.
    for (let left = 1 + Math.floor(this.random() * 3); left > 0; left--) await this.happen();
    // Fires the timers of 11 seconds, which is the time the program gets to notice what happened.
    await this.page.clock.runFor(11 * second);
    await this.compareList();
    const told = await this.page.evaluate(toldTimes);
    await this.page.evaluate(() => program.closePages());
    await this.page.clock.runFor(second);
    await this.open(name, input);
    let wrong = told;
    // Looks up to 30 times, 100 milliseconds of page time apart, as the fresh page may still be
    // filling. Just the texts told earlier must turn up again; additional ones are no fault.
    for (let looks = 0; wrong.length > 0 && looks < 30; looks++) {
      const anew = new Set(await this.page.evaluate(toldTimes));
      wrong = told.filter((text) => !anew.has(text));
      await this.page.clock.runFor(100);
    }
    if (wrong.length > 0) this.fault(`${name} went on saying ${JSON.stringify(wrong.slice(0, 5))}`);
    await this.page.evaluate(() => program.closePages());
  }

  private async open(name: PageName, input: object): Promise<void> {
    this.note(`opens ${name} ${JSON.stringify(input)}`);
    await this.page.evaluate(([page, given]) => program.open(page, given as never), [name, input] as const);
    await this.page.clock.runFor(2 * second);
    // This pause is in real time, for work that doesn't wait on the page's clock.
    await this.page.waitForTimeout(300);
  }

  private async happen(): Promise<void> {
    const chance = this.random();
    if (chance < 0.35) return this.travel();
    if (chance < 0.5) {
      // The new lead over true time, not the size of the leap. From 3 minutes ahead to 3 behind,
      // the clock leaps by -6 minutes. Zero is listed twice to make a right clock likelier.
      const next = this.pick([0, 0, 3 * minute, -3 * minute, 3 * day, -30 * hour, 400 * day]);
      return this.moveClock(next - this.ahead, next);
    }
    const untilMidnight = await this.untilMidnight();
    const sleep = this.pick([
      untilMidnight - minute,
      untilMidnight + minute,
      10 * minute,
      9 * hour,
      21 * day,
    ]);
    // Timers stand still while the machine sleeps.
    if (this.random() < 0.5) return this.moveClock(sleep, this.ahead);
    this.note(`${sleep / hour} hours go by`);
    // Due timers fire at most once here, unlike with `runFor`, which goes through every tick.
    await this.page.clock.fastForward(sleep);
  }

  private async untilMidnight(): Promise<number> {
    const now = (await this.page.evaluate(() => Date.now())) - this.ahead;
    // At 23:50:10 this gives 24 h - 23 h - 50 min = 10 minutes. Seconds are dropped, so the result
    // is up to a minute too long, and never below one minute.
    const [hours = 0, minutes = 0] = this.local(now).split(" ")[1]!.split(":").map(Number);
    return day - hours * hour - minutes * minute;
  }

  private local(time: number): string {
    // The Swedish form reads like "2028-03-25 23:50:10", which the callers split at the space and
    // cut by position.
    return new Date(time).toLocaleString("sv", { timeZone: this.zone });
  }

  private async travel(): Promise<void> {
    this.zone = this.pick(zones);
    this.note(`is in ${this.zone}`);
    await this.browser.send("Emulation.setTimezoneOverride", { timezoneId: this.zone });
  }

  /**
   * Both values are in milliseconds, while the attribute holds seconds for the simulator. A true
   * leap of time passes the old `ahead`; a clock error changes `by` and `ahead` alike, so true
   * time stays put.
   */
  private async moveClock(by: number, ahead: number): Promise<void> {
    this.note(`the clock leaps by ${by / hour} hours, and is ahead by ${ahead / hour}`);
    this.ahead = ahead;
    const now = await this.page.evaluate((seconds) => {
      document.body.setAttribute("data-ahead", `${seconds}`);
      return Date.now();
    }, ahead / second);
    // Sets the time without firing timers, as after a sleep or a corrected clock.
    await this.page.clock.setSystemTime(now + by);
  }

  /** What the rows of the list say, against what the calendar here makes of it. */
  private async compareList(): Promise<void> {
    // A chat whose row isn't drawn, or has no time in it, yields undefined and is passed over
    // below.
    const { now, rows } = await this.page.evaluate(() => ({
      now: Date.now(),
      rows: program.models!.openAccounts.active.chats.list("main").map(({ title, lastMessageDate }) => {
        const row = [...document.querySelectorAll("[role=option]")].find((one) =>
          one.ariaLabel?.startsWith(`${title}, `),
        );
        return [title, lastMessageDate, row?.querySelector("time")?.textContent] as const;
      }),
    }));
    const today = this.local(now - this.ahead);
    for (const [title, date, label] of rows) {
      const [written = "", time = ""] = this.local(date * second).split(" ");
      const isSameYear = written.slice(0, 4) === today.slice(0, 4);
      // With today being 2028-03-25, a message of that day shows "23:50", one from the day before
      // "03/24", and one from the last day of 2027 "2027/12/31".
      const expected = today.startsWith(written)
        ? time.slice(0, 5)
        : written.slice(isSameYear ? 5 : 0).replaceAll("-", "/");
      if (label !== undefined && label !== expected)
        this.fault(`${title} is of ${label}, not ${expected}, at ${today}`);
    }
  }
}
