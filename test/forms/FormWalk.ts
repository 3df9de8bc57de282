/*
 * Drives the program in a browser page through rounds of opening a form, writing into it,
 * interrupting it and then finishing it, abandoning it or leaving and reopening it. What was lost,
 * thrown away unasked or requested without a reason is collected as a fault instead of ending the
 * walk. The reading taken after `write` is the standard for later ones, and requests are judged
 * from the position in `program.sent` noted before the interruptions. A round ends in `clear`,
 * because the next one expects nothing to be open.
 */
import type { Page } from "playwright-core";
import type { AnswerRules } from "../../simulator/AnswerRules.ts";
import type { Program, StartOptions } from "../chats/programPage.tsx";
import { setAnswers } from "../chats/setAnswers.ts";
import { missCall } from "../support/missCall.ts";
import { SeededWalk } from "../support/SeededWalk.ts";
import { type Form, forms, openChat } from "./forms.ts";
import { type FieldsInPage, readFields } from "./readFields.ts";

declare const program: Program;

type Values = FieldsInPage["values"];

const pin = "2580";
const phone = { width: 360, height: 800 };
const tablet = { width: 1024, height: 768 };
/**
 * The limit for Playwright's own waiting, for a form to come to rest and for it to recover from an
 * interruption.
 */
const patienceMs = 8000;

/** Whatever makes something of what is only half made. */
const making =
  /^(send(Message|Inline|Bot)|create|add(Proxy|Chat)|edit(Message|Chat|Proxy)|delete|remove|set(Name|Bio|Birth|Accent|Profile|Chat(Title|Desc|Photo)|User)|forward|toggle)/;
/**
 * These match `making` through its `create`, so `made` has to take them out again.
 */
const notMaking = /^(createPrivateChat|createSupergroupChat|createBasicGroupChat|createCall)$/;

/** Somebody who fills in one form after another and is interrupted all the time. */
export class FormWalk extends SeededWalk {
  /**
   * Counts on over all rounds, so that a typed word isn't mistaken for one from an earlier form.
   */
  private words = 0;
  /** What the next run may ask again, since it hasn't heard the answer. */
  private readonly finished = new Set<string>();

  /**
   * Private because a walk needs the awaited steps of `start` first: the error listener, a window
   * size, a started program and a PIN.
   */
  private constructor(
    private readonly page: Page,
    seed: number,
  ) {
    super(seed);
  }

  static async start(page: Page, seed: number, options: StartOptions): Promise<FormWalk> {
    const walk = new FormWalk(page, seed);
    page.on("pageerror", (error) => walk.fault(`Page error: ${error.stack ?? error.message}`));
    page.setDefaultTimeout(patienceMs);
    await page.setViewportSize(walk.pick([phone, tablet]));
    await page.evaluate((given) => program.start(given), options);
    await page.getByRole("option").first().waitFor();
    // `unlock` types this same PIN whenever the lock has fallen.
    await page.evaluate((code) => program.models!.appLock.setPin(code), pin);
    return walk;
  }

  /**
   * `until` is a time as `Date.now()` gives it. It is looked at between rounds alone, so a round
   * that began before it runs to its end.
   */
  async walk(rounds: number, until: number): Promise<readonly string[]> {
    for (let round = 0; round < rounds && Date.now() < until; round++) {
      const name = this.pick(Object.keys(forms));
      try {
        await this.fillIn(name, forms[name]!);
      } catch (error) {
        // An error, such as a wait that timed out, costs only this round: it is kept as a fault,
        // and the open pages are cleared away for the next form.
        this.fault(`${name}: ${(error as Error).stack}`);
        await this.clear();
      }
    }
    return this.faults;
  }

  /**
   * One round. `initial` is the untouched form and `written` what must survive. A form without
   * `done`, or one that wasn't changed, never takes the path to `finish`; the others do so when
   * the draw is below 0.3, and else share the two remaining ways out.
   */
  private async fillIn(name: string, form: Form): Promise<void> {
    const initial = await this.open(name, form);
    await this.write(initial);
    const written = await this.read();
    // Writing can leave all as it was, for instance when the picked field lay outside the window.
    // Then no question may be expected later.
    const isChanged = !isSame(initial.values, written.values);
    this.note(`  ${JSON.stringify(changed(initial.values, written.values))}`);
    // Noted after the writing and before the interruptions, so that a request set off by an
    // interruption is counted too.
    const sent = await this.sentCount();
    for (let count = this.pick([0, 1, 1, 2]); count > 0; count--) await this.disturb(name, written);

    const isFinished = form.done && isChanged && this.random() < 0.3;
    if (isFinished) {
      await this.finish(name, form, written.values);
      return;
    }
    if (this.random() < 0.5) {
      const isGone = await this.goBack(name, form, written, isChanged);
      // The form is still open after `goBack` when its question was answered with Escape, so it
      // has to be thrown away properly now.
      if (!isGone) await this.discard(name, isChanged && !form.staysAnyway);
    } else {
      await this.leadAway();
      const again = await this.open(name, form, written.values);
      // The simulated Telegram forgets most settings when it ends: only what was being written must be there.
      if (isChanged && !isSame(written.values, again.values))
        this.fault(`${name}: came back as ${JSON.stringify(changed(written.values, again.values))}`);
      await this.discard(name, isChanged && !form.staysAnyway);
    }
    // Nobody pressed the finishing button on this path, so anything made since `sent` is a fault,
    // except what an earlier round may still be repeating.
    const made = (await this.made(sent)).filter((request) => !this.finished.has(request));
    if (made.length > 0 && !form.staysAnyway) this.fault(`${name}: nobody asked for ${made.join(", ")}`);
    await this.clear();
    // Forms that keep their text, or that are changed by being opened, would rightly have
    // something left.
    if (!form.staysAnyway && !form.isBegun) await this.lookForGhost(name, form);
  }

  /** Waits until the form rests; with `values` until they are there, as far as that happens. */
  private async open(name: string, form: Form, values?: Values): Promise<FieldsInPage> {
    this.note(`opens "${name}"`);
    await form.open(this.page);
    const limit = Date.now() + patienceMs;
    let fields = await this.read();
    // At rest means three readings in a row, 60 ms apart, without a difference; one that differs
    // starts the count again. When the time is up the last reading is returned without a fault,
    // and the caller compares it.
    for (let rests = 0; rests < 3 && Date.now() < limit; ) {
      await this.page.waitForTimeout(60);
      const next = await this.read();
      const isThere = Object.keys(next.values).length > 0 && (!values || isSame(values, next.values));
      rests = isThere && isSame(fields.values, next.values) ? rests + 1 : 0;
      fields = next;
    }
    return fields;
  }

  private async write(before: FieldsInPage): Promise<void> {
    const { page } = this;
    for (let count = this.pick([1, 2, 3]); count > 0; count--) {
      const { places } = await this.read();
      // A click may have brought up further fields. Those that were there at the start are
      // preferred, since only their values are compared with the first reading.
      const all = Object.keys(places).filter((name) => name in before.places);
      const name = this.pick(all.length > 0 ? all : Object.keys(places));
      const { x, y, kind } = places[name]!;
      // A click outside the window would hit nothing, so this turn is given up.
      if (y < 0 || y > page.viewportSize()!.height) continue;
      await page.mouse.click(x, y);
      if (kind === "aria-valuetext") {
        for (let turns = this.pick([1, 3]); turns > 0; turns--) await page.keyboard.press("ArrowDown");
      } else if (kind === "text") {
        this.words += 1;
        // The click put the cursor somewhere inside the text. At the end of the line the new word
        // stays in one piece beside the old ones.
        await page.keyboard.press("End");
        const word = `w${this.words}`;
        const meanwhile = this.pick([
          null,
          null,
          "the window becomes another one",
          "others write",
          "the line breaks",
        ]);
        if (meanwhile) this.note(`  types ${word} while ${meanwhile}`);
        // Both run at once. At 80 ms a key, `w12` takes about a quarter of a second, which lets
        // the interruption fall between the letters. Without one, the null simply counts as done.
        await Promise.all([
          meanwhile && this.disturbances[meanwhile]!(),
          page.keyboard.type(word, { delay: meanwhile ? 80 : 0 }),
        ]);
        // For `w12` both `w12` and `12` will do. A field that has vanished has no text and counts
        // as a loss.
        const isWhole = async () => {
          const text = (await this.read()).values[name];
          // Some take digits alone.
          return text?.includes(word) || text?.includes(word.slice(1));
        };
        // The field may still be catching up after an interruption, so it is a fault only if the
        // word is missing half a second later as well.
        if (!(await isWhole())) await page.waitForTimeout(500);
        if (!(await isWhole())) this.fault(`${name}: lost what was typed`);
      }
    }
    await page.waitForTimeout(50);
  }

  /** Something happens, and all is as it was. */
  private async disturb(name: string, written: FieldsInPage): Promise<void> {
    const what = this.pick(Object.keys(this.disturbances));
    this.note(`  ${what}`);
    // The cursor is compared with this moment, but the values with what was written, so a loss
    // that shows late is still found.
    const before = await this.read();
    await this.disturbances[what]!();
    const limit = Date.now() + patienceMs;
    const isAsBefore = async () => {
      const { values, cursor } = await this.read();
      return isSame(written.values, values) && cursor === before.cursor;
    };
    // Asks again every 50 ms, because the form may need a while to return. The first reading in
    // which both values and cursor agree ends the wait.
    while (!(await isAsBefore())) {
      if (Date.now() > limit) {
        const { values, cursor } = await this.read();
        const found = JSON.stringify(changed(written.values, values));
        this.fault(`${name}: after "${what}" ${found}, cursor in "${cursor}" instead of "${before.cursor}"`);
        return;
      }
      await this.page.waitForTimeout(50);
    }
  }

  /**
   * Both `disturb` and `write` start these by name, so a name that is changed here must be changed
   * in the list in `write` too. Each leaves the program unlocked and connected.
   */
  private readonly disturbances: Readonly<Record<string, () => Promise<unknown>>> = {
    "the lock falls": async () => {
      await this.page.evaluate(() => program.models!.appLock.lock());
      await this.unlock();
    },
    "a call comes and goes": () => missCall(this.page),
    "the window becomes another one": async () => {
      // Swaps to the other of the two sizes and stays there, so a second call leads back to the
      // first.
      const isPhone = this.page.viewportSize()!.width === phone.width;
      await this.page.setViewportSize(isPhone ? tablet : phone);
    },
    "the line breaks": async () => {
      const turn = (type: "networkTypeNone" | "networkTypeOther") =>
        this.page.evaluate(async (name) => {
          const { client } = program.models!;
          await client.query({ "@type": "setNetworkType", type: { "@type": name } });
        }, type);
      await turn("networkTypeNone");
      await this.page.waitForTimeout(this.pick([0, 500]));
      await turn("networkTypeOther");
    },
    "others write": () =>
      this.page.evaluate(async () => {
        await program.models!.client.query({ "@type": "testGetDifference" });
      }),
    "the user looks for something in another window": async () => {
      await this.page.evaluate(() => window.dispatchEvent(new Event("blur")));
      await this.page.waitForTimeout(100);
      await this.page.evaluate(() => window.dispatchEvent(new Event("focus")));
      await this.unlock();
    },
  };

  private async unlock(): Promise<void> {
    // Without a lock there is no heading to wait for, and the wait would run into its timeout. So
    // this may be called whenever a lock is merely possible.
    if (!(await this.page.evaluate(() => program.models!.appLock.locked))) return;
    await this.page.getByRole("heading", { name: "Enter PIN" }).waitFor();
    await this.page.keyboard.type(pin);
    // Keys pressed before the lock is gone would end up in it instead of in the form.
    await this.page.getByRole("heading", { name: "Enter PIN" }).waitFor({ state: "detached" });
  }

  private async leadAway(): Promise<void> {
    const { page } = this;
    const ways: Readonly<Record<string, () => Promise<unknown>>> = {
      "a notification": () =>
        page.evaluate(() => {
          const { chats, chatDeepLinks } = program.models!.openAccounts.active;
          const { chatId, title } = chats.list("main")[0]!;
          chatDeepLinks.openChat({ chatId, title });
        }),
      "another account": async () => {
        await page.evaluate(() => program.models!.accounts.addAccount(program.models!.auth));
        await page.getByRole("textbox", { name: "Phone number" }).waitFor();
        await page.evaluate(() => program.models!.accounts.cancelAddAccount(program.models!.auth));
        await page.getByRole("option").first().waitFor();
      },
      "a new page": () => this.reload(false),
      "a crash of the library": () => this.reload(true),
    };
    const way = this.pick(Object.keys(ways));
    this.note(`  is led away by ${way}`);
    await ways[way]!();
  }

  private async reload(isCrash: boolean): Promise<void> {
    const { page } = this;
    // What the program hands over here is kept outside the page, whose memory ends with the
    // reload, and is given to the next start.
    const rest = await page.evaluate((crashes) => program.leave({ isCrash: crashes }), isCrash);
    await page.reload();
    await page.waitForFunction(() => "program" in window);
    await page.evaluate((given) => program.start(given), rest);
    await this.unlock();
    // The chat that was open is there again.
    await page.getByRole("option").or(page.getByRole("textbox")).filter({ visible: true }).first().waitFor();
  }

  /** True when nothing is open any more. */
  private async goBack(
    name: string,
    form: Form,
    written: FieldsInPage,
    isChanged: boolean,
  ): Promise<boolean> {
    // Nothing would be lost here, so no question is expected, and the form counts as gone after
    // one step.
    if (form.staysAnyway || !isChanged) {
      await this.stepBack();
      return true;
    }
    await this.stepBack();
    if (!(await this.isAsked())) {
      this.fault(`${name}: thrown away without a question`);
      return true;
    }
    // The lock covers the question, which must be there again once the PIN was typed.
    if (this.random() < 0.3) {
      this.note("  the lock falls over the question");
      await this.disturbances["the lock falls"]!();
      await this.question.waitFor();
    }
    // Escape answers the question with no: the form stays open and must hold what it held.
    await this.page.keyboard.press("Escape");
    await this.question.waitFor({ state: "detached" });
    const { values } = await this.read();
    if (!isSame(written.values, values))
      this.fault(`${name}: after the question ${JSON.stringify(changed(written.values, values))}`);
    return false;
  }

  private async stepBack(): Promise<void> {
    const { page } = this;
    const ways: Readonly<Record<string, () => Promise<unknown>>> = {
      Escape: () => page.keyboard.press("Escape"),
      "the browser's Back": () => page.evaluate(() => history.back()),
      "the page's own button": async () => {
        const button = page.getByRole("button", { name: /^(Back|Cancel|Close)$/ }).last();
        // Beside the list of chats some need none, and who cancels a date means it.
        const isDate = (await page.getByRole("spinbutton").count()) > 0;
        await (!isDate && (await button.isVisible()) ? button.click() : page.keyboard.press("Escape"));
      },
    };
    const way = this.pick(Object.keys(ways));
    this.note(`  goes back by ${way}`);
    await ways[way]!();
  }

  private get question() {
    return this.page.getByRole("alertdialog").filter({ hasText: "Discard" });
  }

  /**
   * Turns the timeout into an answer: false means that no question came within two seconds.
   */
  private isAsked(): Promise<boolean> {
    return this.question.waitFor({ timeout: 2000 }).then(
      () => true,
      () => false,
    );
  }

  private async discard(name: string, mustAsk: boolean): Promise<void> {
    // A form that needs no question is left open here; the `clear` at the end of `fillIn` closes
    // it.
    if (!mustAsk) return;
    await this.stepBack();
    if (!(await this.isAsked())) {
      this.fault(`${name}: thrown away without a question`);
      return;
    }
    await this.question.getByRole("button", { name: "Discard" }).click();
    await this.question.waitFor({ state: "detached" });
  }

  /**
   * Presses the form's button under slow or refusing answers. A refused form must come back with
   * its text, unless `isMoved` says that it went elsewhere; an accepted one must leave nothing
   * behind.
   */
  private async finish(name: string, { done, open }: Form, written: Values): Promise<void> {
    const { page } = this;
    const isRefused = this.random() < 0.3;
    const rules: AnswerRules = {
      "*": { takes: this.pick([0, 300, 2500]) },
      [done!.request]: isRefused
        ? { refused: 1, error: "400 NOT_NOW", isRefusedAtOnce: true }
        : { takes: this.pick([0, 300, 2500]) },
    };
    this.note(`  finishes it; Telegram answers by ${JSON.stringify(rules)}`);
    await setAnswers(page, rules);
    // From now on a later round no longer takes this request for one that nobody asked for.
    this.finished.add(done!.request);
    const sent = await this.sentCount();
    const button = page.getByRole("button", { name: done!.button, exact: true }).last();
    // Two quick clicks must have the same effect as one.
    await (this.random() < 0.5 ? button.dblclick() : button.click());
    // Up to 16 seconds, twice the usual patience. A request is counted when it is sent, whether or
    // not it has been answered.
    const limit = Date.now() + 2 * patienceMs;
    while ((await this.made(sent)).length === 0 && Date.now() < limit) await page.waitForTimeout(100);
    // Also for a second one.
    await page.waitForTimeout(700);
    // Takes the rules out one by one from the object in use, so that the next form meets neither
    // delay nor refusal from this round.
    await page.evaluate(() => {
      const answers = program.simulator.answers as Record<string, unknown>;
      for (const rule of Object.keys(answers)) delete answers[rule];
    });
    const made = (await this.made(sent)).filter((one) => one === done!.request);
    // Whoever is refused at once may try again with the second click.
    if (made.length !== 1 && !isRefused)
      this.fault(`${name}: ${done!.request} was asked ${made.length} times`);
    // After a refusal the text must outlast the closing, so the pages are closed without pressing
    // Discard.
    await this.clear(isRefused);
    if (isRefused && !done!.isMoved) {
      const again = await this.open(name, { open }, written);
      if (!isSame(written, again.values))
        this.fault(`${name}: refused, and ${JSON.stringify(changed(written, again.values))}`);
      await this.clear();
      return;
    }
    await this.lookForGhost(name, { open });
  }

  /** What was finished or thrown away is no longer there to be thrown away. */
  private async lookForGhost(name: string, form: Form): Promise<void> {
    const { values } = await this.open(name, form);
    // Nobody has touched this form, so Escape must close it without a question. One that appears
    // shows that something of the earlier text was left.
    await this.page.keyboard.press("Escape");
    await this.page.waitForTimeout(100);
    if (await this.question.isVisible()) this.fault(`${name}: a ghost of ${JSON.stringify(values)}`);
    await this.clear();
  }

  /** Leaves everything that is open. */
  private async clear(keeps = false): Promise<void> {
    const { page } = this;
    // A try removes one layer at most: it either answers the question or presses Escape, which may
    // in turn bring the question up. Twelve tries allow for several layers.
    for (let tries = 0; tries < 12; tries++) {
      const isOpen = await page.evaluate(
        () => document.querySelector("[data-modal]:not([aria-hidden]), [data-presentation]") !== null,
      );
      if (!isOpen) return;
      // Escape and Discard would destroy what is to be kept, so this leads to the chat and closes
      // the pages from there.
      if (keeps) {
        await openChat(page);
        await page.evaluate(() => program.closePages());
        return;
      }
      if (await this.question.isVisible())
        await this.question.getByRole("button", { name: "Discard" }).click();
      else await page.keyboard.press("Escape");
      await page.waitForTimeout(150);
    }
    this.fault("There is no way out");
  }

  private read(): Promise<FieldsInPage> {
    // Playwright sends the function to the page as text, so `readFields` can't use anything from
    // outside itself.
    return this.page.evaluate(readFields);
  }

  private sentCount(): Promise<number> {
    return this.page.evaluate(() => program.sent.length);
  }

  /** What TDLib was asked to make since then. A new page begins to count anew. */
  private async made(since: number): Promise<string[]> {
    // If 40 were counted before and a new page has sent 12, all 12 are looked at; with 55 it is
    // those from the 41st on.
    const names = await this.page.evaluate(
      (from) => program.sent.slice(program.sent.length < from ? 0 : from).map((one) => one["@type"]),
      since,
    );
    return names.filter((one) => making.test(one) && !notMaking.test(one));
  }
}

/** What there is of the first is the same in the second. */
const isSame = (one: Values, other: Values) => Object.keys(changed(one, other)).length === 0;

/**
 * Goes by the names in `one`: a field that is missing in `other` counts as changed, but one that
 * only `other` has doesn't. The order of the two therefore matters.
 */
const changed = (one: Values, other: Values) =>
  Object.fromEntries(
    Object.keys(one)
      .filter((name) => one[name] !== other[name])
      .map((name) => [name, `${one[name]} → ${other[name]}`]),
  );
