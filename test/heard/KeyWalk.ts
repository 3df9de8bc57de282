/*
 * Presses random keys in the program and collects what would leave a listener lost. Before a key,
 * the walk hears the focused element through the browser's accessibility tree and has the page
 * remember the focus; after it, it waits for the place to be in order, then judges layers,
 * announcements and names. The page keeps its notes in `heard`, which `listenToRegions` must have
 * made before the first step.
 */
import type { CDPSession, Page } from "playwright-core";
import { openProgram } from "../chats/openProgram.ts";
import { SeededWalk } from "../support/SeededWalk.ts";
import { countLayers, faultOfFocus, listenToRegions, rememberFocus, twinOfFocus } from "./inPage.ts";

declare const heard: { announced: { text: string; region: string; at: number }[]; nameless: string[] };

/**
 * Repeats are weights: 6 of these 27 are Tab and 5 are Enter.
 */
const keys = [
  ..."Tab Tab Tab Tab Tab Tab Shift+Tab Shift+Tab ArrowDown ArrowDown ArrowDown ArrowUp ArrowRight ArrowLeft".split(
    " ",
  ),
  ..."Enter Enter Enter Enter Enter Space Shift+F10 Shift+F10 Escape Escape Home End PageDown".split(" "),
];
/** There would be nothing left to walk through. */
const last = /log out|delete (my )?account|remove account|reset|restart|decoy|lock now/i;
const patienceMs = 2500;

/** Somebody who sees nothing: they go by keys alone, and know only what is said. */
export class KeyWalk extends SeededWalk {
  private constructor(
    private readonly page: Page,
    private readonly browser: CDPSession,
    seed: number,
  ) {
    super(seed);
  }

  static async start(seed: number): Promise<KeyWalk> {
    const width = seed % 2 ? 360 : 1024;
    const page = await openProgram({}, { viewport: { width, height: 800 }, reducedMotion: "reduce" });
    await page.evaluate(listenToRegions);
    const walk = new KeyWalk(page, await page.context().newCDPSession(page), seed);
    page.on("pageerror", (error) => walk.fault(`Page error: ${error.stack ?? error.message}`));
    await page.getByRole("option").first().waitFor();
    return walk;
  }

  async walk(steps: number, until = Number.POSITIVE_INFINITY): Promise<readonly string[]> {
    for (let step = 0; step < steps && Date.now() < until; step++) await this.step();
    await this.page.context().close();
    return this.faults;
  }

  private async step(): Promise<void> {
    const { page } = this;
    const before = await this.heardNow();
    const isField = /^(textbox|searchbox|combobox)/.test(before);
    // The extra draw happens in a field alone, so a seed repeats its keys only while the page says
    // the same.
    const key = isField && this.random() < 0.3 ? this.pick(["a", "b", "e", "1"]) : this.pick(keys);
    if (/Enter|Space/.test(key) && last.test(before)) return;
    const layers = await page.evaluate(countLayers);
    // `faultOfFocus` forgives an element out of view only if it had the focus before the key.
    await page.evaluate(rememberFocus);
    await page.keyboard.press(key);
    await page.waitForTimeout(30);
    const now = await this.settled();
    this.note(`${key}: ${now}`);
    // Three layers before and one after give 2, which is a fault for Escape; one closed layer is
    // right.
    const left = layers - (await page.evaluate(countLayers));
    if (key === "Escape" && left > 1) this.fault(`Escape closes ${left} layers`);
    await this.judgeAnnouncements();
    // `splice(0)` empties the list in the page, so that nothing is reported again at the next key.
    for (const name of await page.evaluate(() => heard.nameless.splice(0)))
      this.fault(`${name} gets the keyboard before it has a name`);
    const twin = await page.evaluate(twinOfFocus);
    if (twin) this.fault(twin);
  }

  /** What a screen reader says of the place of the keyboard, once nothing is wrong with it or it stays so. */
  private async settled(): Promise<string> {
    const limit = Date.now() + patienceMs;
    for (;;) {
      const place = await this.page.evaluate(faultOfFocus);
      const said = await this.heardNow();
      const fault = place ?? faultOfWords(said);
      // A fault already noted isn't waited for again, or each step beside it would take 2.5
      // seconds.
      if (!fault || this.faults.includes(fault)) return said;
      if (Date.now() > limit) {
        this.fault(fault);
        return said;
      }
      await this.page.waitForTimeout(100);
    }
  }

  private async heardNow(): Promise<string> {
    const own = await this.describe("document.activeElement");
    // A list can keep the focus itself and name its row by id; `-` is looked up where no row is
    // named.
    const row =
      "document.getElementById(document.activeElement?.getAttribute('aria-activedescendant') ?? '-')";
    const active = await this.describe(row);
    return active ? `${own} > ${active}` : own;
  }

  private async describe(expression: string): Promise<string> {
    const { result } = await this.browser.send("Runtime.evaluate", { expression });
    const { objectId } = result;
    // `null` comes without an `objectId`, which is how an absent row becomes an empty text.
    if (!objectId) return "";
    // The element may vanish between the two calls. If it had the focus, the empty text counts as
    // a fault in `settled`, which asks again.
    const found = await this.browser
      .send("Accessibility.getPartialAXTree", { objectId, fetchRelatives: false })
      .catch(() => undefined);
    const node = found?.nodes[0];
    if (!node) return "";
    const role = node.ignored ? "ignored" : node.role?.value;
    return `${role} "${node.name?.value ?? ""}"`;
  }

  /** What changes is said once. */
  private async judgeAnnouncements(): Promise<void> {
    const announced = await this.page.evaluate(() => heard.announced.splice(0));
    for (const [index, { text, region }] of announced.entries()) {
      this.note(`  said by ${region}: ${text}`);
      // One region may repeat itself; two regions with the same words since the last look are a
      // fault.
      const twin = announced.slice(0, index).find((other) => other.text === text && other.region !== region);
      if (twin) this.fault(`"${text}" is said twice, by ${twin.region} and ${region}`);
    }
  }
}

/** Undefined when somebody who hears that knows where they are. */
function faultOfWords(said: string): string | undefined {
  // `listbox "Chats" > option ""` gives the role listbox and the name Chats; the empty name of its
  // row is caught by the second test below.
  const [, role, name] = /^(\S*) "(.*?)"(?: > |$)/s.exec(said) ?? [];
  if (!role || /^(ignored|generic|none)$/.test(role)) return `What has the keyboard has no role: ${said}`;
  if (!name?.trim() || / > \S* ""$/.test(said)) return `What has the keyboard has no name: ${said}`;
  return undefined;
}
