/*
 * Starts a host and a browser page for film tests and offers the steps that a user takes with a
 * film. `open` comes first, then `find` brings a message into view and `play` starts its film; the
 * other methods work on the video that this put into a section. `watch` leaves a list in the
 * page's window, which `events` reads and empties, so a reload between the two loses it.
 */
import type { Page } from "playwright-core";
import { openPage } from "../support/openPage.ts";
import type { HostRunOptions } from "../support/runHost.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

/** What the player's element did since `watch`, in order. */
declare const filmEvents: string[];

/**
 * A video counts only inside a section, so one drawn elsewhere is never measured by `reach` or
 * `look`.
 */
const film = "section video";

/** The demo's program in a browser, with a chat full of films open. */
export class FilmPage {
  private constructor(
    readonly page: Page,
    /** Where the program keeps everything. */
    readonly data: string,
    readonly close: () => Promise<void>,
  ) {}

  static async open(
    simulator: HostRunOptions["simulator"],
    preferences: Readonly<Record<string, unknown>> = {},
    environment: HostRunOptions["environment"] = {},
  ): Promise<FilmPage> {
    const host = await runSetUpHost(preferences, { simulator, environment });
    const page = await openPage({ viewport: { width: 390, height: 844 }, locale: "en" });
    await page.goto(host.address);
    // The browser context goes before the host, so the page isn't left talking to a stopped
    // server.
    return new FilmPage(page, host.data, async () => {
      await page.context().close();
      await host.stop();
    });
  }

  /** Opens the chat at the message with these words, by searching for one of them. */
  async find(caption: string, word: string): Promise<void> {
    const { page } = this;
    await page.getByRole("button", { name: "Search" }).click();
    await page.getByPlaceholder("Search").fill(word);
    await page.getByText("Message", { exact: true }).click();
    await page.getByText(caption).first().click();
    await page.locator("[data-bubble-row]").filter({ hasText: caption }).waitFor();
  }

  async play(caption: string): Promise<void> {
    const bubble = this.page.locator("[data-bubble-row]").filter({ hasText: caption });
    await bubble.getByRole("button", { name: "Play" }).click();
  }

  /** Waits until the film shows this second of it. */
  async reach(second: number): Promise<void> {
    // The time alone isn't enough: `currentTime` takes its new value as soon as a jump begins. A
    // `readyState` above 2 and no seeking mean that there is a picture and data to go on with.
    await this.page.waitForFunction(
      ([selector, time]) => {
        const video = document.querySelector<HTMLVideoElement>(selector);
        return video && video.currentTime >= time && video.readyState > 2 && !video.seeking;
      },
      [film, second] as const,
    );
  }

  /**
   * `read` runs in the browser, so it can't use variables of the test, and its result must be
   * serializable.
   */
  look<T>(read: (video: HTMLVideoElement) => T): Promise<T> {
    return this.page.locator(film).evaluate(read);
  }

  async watch(): Promise<void> {
    // The listeners hang on the element present now; a new element in its place would report
    // nothing here.
    await this.look((video) => {
      const events: string[] = [];
      Object.assign(window, { filmEvents: events });
      for (const name of ["pause", "play", "waiting", "emptied", "seeking", "error"])
        video.addEventListener(name, () => events.push(name));
    });
  }

  events(): Promise<string[]> {
    // Emptying the array in place keeps it the one that the listeners push to, and each call gives
    // only what is new.
    return this.page.evaluate(() => filmEvents.splice(0));
  }

  async move(place: string): Promise<void> {
    await this.page.getByRole("button", { name: "Switch display mode" }).click();
    await this.page.getByRole("menuitemradio", { name: place }).click();
  }
}
