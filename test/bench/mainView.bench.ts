import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { format, median, type Result } from "./Result.ts";

const runs = 5;

/** From the first picture of a signed-in program to a chat list that can be used, and to the first chat. */
export default async function mainView(): Promise<Result[]> {
  const browser = await openBrowser();
  const totals: number[] = [];
  const openings: number[] = [];
  const chats: number[] = [];
  const host = await runSetUpHost({}, { simulator: { chats: 1000, latency: 0 } });
  const page = await browser.newPage({ viewport: { width: 360, height: 800 } });
  await page.addInitScript(markMoments);
  await page.goto(host.address);
  // The first run fills the browser's caches.
  while (totals.length <= runs) {
    await page.waitForFunction(() => performance.getEntriesByName("chat").length > 0);
    const between = (from: string, to: string) =>
      page.evaluate(([a, b]) => performance.measure("wait", a, b).duration, [from, to] as const);
    totals.push(await between("picture", "usable"));
    openings.push(await between("authorizationStateWaitTdlibParameters", "authorizationStateReady"));
    chats.push(await between("usable", "chat"));
    // A reload would show the chat again.
    await page.goto(page.url());
  }
  await browser.close();
  await host.stop();
  const own = totals.map((total, run) => total - openings[run]!);
  const what = "1,000 chats, first picture to usable list";
  return [
    { what, value: format(median(totals.slice(1)), "ms") },
    {
      what: `${what}, without the time in which the simulator invents its database`,
      value: format(median(own.slice(1)), "ms"),
      target: "under 500 ms",
    },
    { what: "from a tap in that moment to the chat's messages", value: format(median(chats.slice(1)), "ms") },
  ];
}

/** Runs in the page: notes the frame after the first picture, after the first rows, and after the messages of a chat. */
function markMoments(): void {
  const log = console.debug;
  console.debug = (line: string) => {
    const state = /authorizationState\w+$/.exec(line)?.[0];
    if (state) performance.mark(state);
    log(line);
  };
  const moments = [
    { name: "picture", isThere: () => document.querySelector("#root > *") !== null },
    { name: "usable", isThere: () => document.querySelectorAll('[role="option"]').length >= 10 },
    { name: "chat", isThere: () => document.querySelector("article") !== null },
  ];
  const look = () => {
    while (moments[0]?.isThere()) {
      const { name } = moments.shift()!;
      // Once the frame is drawn the page takes taps.
      requestAnimationFrame(() =>
        setTimeout(() => {
          performance.mark(name);
          if (name === "usable") document.querySelector<HTMLElement>('[role="option"]')!.click();
        }),
      );
    }
    if (moments.length > 0) requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}
