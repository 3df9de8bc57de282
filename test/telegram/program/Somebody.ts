import type { Locator, Page } from "playwright-core";

/** Found in the page in one step: rows come and go meanwhile. */
const scrollerOfMessages = `[...document.querySelectorAll("main article:not([data-covered] *)")].at(-1).closest("section")`;

/** What somebody does with the program's page, and what they see. */
export class Somebody {
  page!: Page;
  /** The program asks for it whenever they were away. */
  pin: string | undefined;

  /** Waits until the program is there, and unlocks it. */
  async comeIn(): Promise<void> {
    if (this.pin) await this.unlock();
    await this.page.getByRole("option").first().waitFor();
  }

  async unlock(): Promise<void> {
    await this.page.getByRole("heading", { name: "Enter PIN" }).waitFor();
    await this.page.keyboard.type(this.pin!);
  }

  /** A chat in the list. */
  row(name: string): Locator {
    return this.page.getByRole("option", { name: new RegExp(`^${name}(,|$)`) }).first();
  }

  /** Goes from one account to another, by the names of their users. */
  async changeAccount(from: string, to: string): Promise<void> {
    const { page } = this;
    await page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();
    await page.getByRole("button", { name: from, exact: true }).first().click();
    const hasPhone = new RegExp(`^.${to}\\+`);
    await page.getByRole("button").filter({ hasText: hasPhone }).click();
    await page.getByRole("heading", { name: to, exact: true }).waitFor();
  }

  async open(name: string): Promise<void> {
    await this.row(name).click();
    await this.page.getByRole("heading", { name, level: 1 }).last().waitFor();
  }

  async openTopic(forum: string, topic: string): Promise<void> {
    await this.open(forum);
    await this.page.getByRole("button", { name: "Topics", exact: true }).click();
    await this.page.getByRole("main").getByRole("option", { name: topic }).click();
    await this.page.getByRole("heading", { name: topic, level: 1 }).last().waitFor();
  }

  /** Searches all chats for a message, and goes to it. */
  async find(text: string, chat: string): Promise<void> {
    const { page } = this;
    await page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();
    await page.getByRole("button", { name: "Search", exact: true }).first().click();
    await page.getByRole("searchbox").last().fill(text);
    await page.getByRole("tab", { name: "Message" }).click();
    await page.getByRole("main").getByRole("option").filter({ hasText: text }).first().click();
    await page.getByRole("heading", { name: chat, level: 1 }).last().waitFor();
  }

  get field(): Locator {
    return this.page.getByRole("textbox", { name: /^Message/ }).last();
  }

  async send(text: string): Promise<void> {
    await this.field.fill(text);
    await this.field.press("Enter");
  }

  /** Not those of a chat that another page covers. */
  get bubbles(): Locator {
    return this.page.locator("main article:not([data-covered] *)");
  }

  bubble(text: string): Locator {
    return this.bubbles.filter({ hasText: text }).last();
  }

  /** The words of the messages that are drawn, the oldest first. */
  async texts(): Promise<string[]> {
    return this.bubbles.evaluateAll((all) => all.map((one) => one.getAttribute("aria-label") ?? ""));
  }

  /** Waits until a message stands as not sent. */
  async seeRefusal(text: string): Promise<void> {
    await this.bubble(text).and(this.page.locator('[aria-label*="not sent"]')).waitFor();
  }

  /** Waits until Telegram has a message. */
  async seeSent(text: string): Promise<void> {
    await this.bubble(text).and(this.page.locator('[aria-label$=", sent"]')).waitFor();
  }

  /** Opens the menu of a message. */
  async choose(message: string, action: string): Promise<void> {
    await this.bubble(message).getByText(message).first().click({ button: "right" });
    await this.page.getByRole("menuitem", { name: action }).click();
  }

  /** Leaves the window for another one beside it, or comes back. */
  async turnTo(isHere: boolean): Promise<void> {
    await this.page.evaluate((hasFocus) => {
      document.hasFocus = () => hasFocus;
      window.dispatchEvent(new Event(hasFocus ? "focus" : "blur"));
    }, isHere);
  }

  /** Is elsewhere for so many milliseconds, and comes back to a program that was locked meanwhile. */
  async beLockedOut(milliseconds: number): Promise<void> {
    await this.turnTo(false);
    await this.page.getByRole("heading", { name: "Enter PIN" }).waitFor();
    await this.page.waitForTimeout(milliseconds);
    await this.turnTo(true);
    await this.unlock();
  }

  /** Presses a key for the messages, and not for the field below them. */
  async pressInMessages(key: string): Promise<void> {
    await this.bubbles.first().waitFor();
    await this.page.evaluate(`${scrollerOfMessages}.focus()`);
    await this.page.keyboard.press(key);
  }

  /** Pulls the scrollbar of the open chat to its end. The tests' browser draws none, and only this tells of it. */
  async pullToEnd(): Promise<void> {
    await this.page.evaluate(`(async () => {
      const scroller = ${scrollerOfMessages};
      const { top, bottom } = scroller.getBoundingClientRect();
      const tell = (type, clientY) => scroller.dispatchEvent(new PointerEvent(type, { clientY, bubbles: true }));
      tell("pointerdown", top);
      scroller.scrollTop = scroller.scrollHeight;
      for (let frame = 0; frame < 3; frame++) await new Promise(requestAnimationFrame);
      tell("pointerup", bottom);
    })()`);
  }

  /** Turns the mouse wheel over the open chat; up is below 0. */
  async scroll(pixels: number): Promise<void> {
    const main = this.page.locator("main");
    // A window that was just turned is about to have another one.
    await main.waitFor();
    const box = (await main.boundingBox())!;
    await this.page.mouse.move(box.x + box.width / 2, box.y + box.height / 2);
    await this.page.mouse.wheel(0, pixels);
  }

  /**
   * Scrolls until a text is there. Gives all that was seen on the way, the oldest first: the part of each message that
   * fits, which must be there only once.
   */
  async readTo(direction: "up" | "down", last: string, words: RegExp): Promise<string[]> {
    const view = async () => (await this.texts()).flatMap((text) => words.exec(text)?.[0] ?? []);
    const step = this.page.viewportSize()!.height * 0.8;
    let seen = await view();
    while (!seen.includes(last)) {
      await this.readOn(direction === "up" ? -step : step);
      const now = await view();
      // What is drawn now lies next to what was drawn before.
      const at = now.indexOf(direction === "up" ? seen[0]! : seen.at(-1)!);
      if (at < 0) throw new Error(`${now[0]} to ${now.at(-1)} doesn't continue ${seen[0]} to ${seen.at(-1)}`);
      seen = direction === "up" ? [...now.slice(0, at), ...seen] : [...seen, ...now.slice(at + 1)];
    }
    return seen;
  }

  /** Scrolls, and waits until that shows: a busy page would take it together with the next turn of the wheel. */
  private async readOn(pixels: number): Promise<void> {
    const middle = Math.floor((await this.bubbles.count()) / 2);
    const before = await this.bubbles.nth(middle).evaluateHandle((bubble, isUp) => {
      const view = bubble.closest("section");
      if (!view) return { bubble, top: 0, isGone: true };
      const { scrollTop, scrollHeight, clientHeight } = view;
      const wayLeft = isUp ? scrollTop : scrollHeight - clientHeight - scrollTop;
      return { bubble, top: bubble.getBoundingClientRect().top, isAtEnd: wayLeft < 10 };
    }, pixels < 0);
    const { isAtEnd, isGone } = await before.evaluate(({ isAtEnd, isGone }) => ({ isAtEnd, isGone }));
    // Its row was drawn anew in this very moment.
    if (isGone) return this.readOn(pixels);
    // More comes by itself there.
    if (isAtEnd) return;
    await this.scroll(pixels);
    await this.page.waitForFunction(
      ({ bubble, top }) => Math.abs(bubble.getBoundingClientRect().top - top) > 5,
      before,
    );
  }
}
