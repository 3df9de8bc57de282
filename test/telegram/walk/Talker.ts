import { delay } from "../../../src/base/timing.ts";
import { SeededWalk } from "../../support/SeededWalk.ts";
import type { End } from "../program/TwoEnds.ts";
import type { Telegram } from "../Telegram.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { compareBadge, compareList } from "./compareLists.ts";
import { compareMessages } from "./compareMessages.ts";
import { nameOf } from "./Place.ts";
import { patienceFor } from "./patienceFor.ts";
import { readShownPage, type ShownPage } from "./shownPage.ts";
import { talkingDeeds } from "./talkingDeeds.ts";

/** How long a program may take until it shows what Telegram knows. */
const patienceMs = 20_000;

/** One of two people who talk to each other, and do what comes to their mind. */
export class Talker extends SeededWalk {
  /** The open chat. */
  here: ServerChat | undefined;
  night: { end: () => void } | null = null;
  isAway = false;
  private wordCount = 0;

  constructor(
    seed: number,
    readonly end: End,
    private readonly name: string,
    log: string[],
    /** Chats that both are in. */
    readonly chats: readonly ServerChat[],
    readonly picture: Buffer,
  ) {
    super(seed, log);
  }

  get telegram(): Telegram {
    return this.end.telegram;
  }

  protected override clock(): string {
    return `${super.clock()} ${this.name}:`;
  }

  /** Nobody else writes these. */
  newWords(): string {
    this.wordCount += 1;
    return `m${this.wordCount}${this.end.account.me}.`;
  }

  nameOf(chat: ServerChat): string {
    return nameOf(this.end.account, chat);
  }

  async open(chat: ServerChat): Promise<void> {
    await this.end.user.open(this.nameOf(chat));
    this.here = chat;
  }

  async step(): Promise<void> {
    const possible = talkingDeeds.filter(({ when }) => when?.(this) ?? true);
    const deed = this.pick(possible.flatMap((one) => Array<typeof one>(one.often ?? 1).fill(one)));
    try {
      const what = await deed.act(this);
      this.note(`${deed.name}${what ? ` ${what}` : ""}`);
    } catch (error) {
      // The other one may have deleted it under their hand.
      this.note(`${deed.name} fails: ${String(error).slice(0, 200)}`);
      await this.closeDialogs();
    }
    await delay(this.pick([0, 0, 50, 300]));
  }

  private async closeDialogs(): Promise<void> {
    const { page } = this.end.user;
    const open = page.getByRole("menu").or(page.getByRole("alertdialog")).or(page.getByRole("dialog"));
    for (let depth = 0; depth < 3 && (await open.count()) > 0; depth++) {
      await page.keyboard.press("Escape");
      await delay(300);
    }
    if ((await this.shown()).messages.length === 0) this.here = undefined;
  }

  /** There is a line again, and they sit before the program. */
  async comeBack(): Promise<void> {
    this.night?.end();
    this.night = null;
    if (this.isAway) await this.end.user.turnTo(true);
    this.isAway = false;
  }

  async goToNewest(chat: ServerChat): Promise<void> {
    await this.open(chat);
    await this.end.user.pressInMessages("End");
  }

  shown(): Promise<ShownPage> {
    return this.end.user.page.evaluate(readShownPage);
  }

  /** Where the program shows something else than Telegram knows, also after a while. */
  async compare(): Promise<readonly string[]> {
    const { account, program } = this.end;
    const limit = Date.now() + patienceFor(patienceMs);
    for (;;) {
      const shown = await this.shown();
      const found = [
        ...compareBadge(account, "The tab", this.chats, shown.badge),
        ...compareList(account, this.chats, shown.chats, { draftDates: program.draftDates }),
        ...compareMessages({ town: { account }, chat: this.here! }, shown),
      ];
      if (found.length === 0 || Date.now() > limit)
        return found.map((fault) => `${this.name}, ${this.nameOf(this.here!)}: ${fault}`);
      await delay(100);
    }
  }
}
