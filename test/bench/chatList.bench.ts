import type { Page } from "playwright-core";
import { createAccount } from "../../src/app/accounts/createAccount.ts";
import { nothingBlocked } from "../../src/app/testing/openTestAccounts.ts";
import { lastMessage, newChat, privateWith, textMessage } from "../../src/chats/store/testing/startChats.ts";
import { PreferenceScope } from "../../src/platform/PreferenceScope.ts";
import { TdAccount } from "../../src/tdlib/TdAccount.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import type { TdUpdate } from "../../src/tdlib/TdUpdate.ts";
import { LibraryTap } from "../support/LibraryTap.ts";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { format, median, type Result } from "./Result.ts";

const seconds = 10;
const updatesPerSecond = 1000;

interface Frames {
  readonly count: number;
  readonly longest: number;
  /** How long the page was busy at most without a break. */
  readonly longestTask: number;
}

/** The chat list of a large account: how it starts, and what it does while a thousand messages a second arrive. */
export default async function chatList(): Promise<Result[]> {
  const results: Result[] = [];
  const browser = await openBrowser();
  for (const chats of [1_000, 10_000]) {
    const updates = seconds * updatesPerSecond;
    const storm = { updates, perSecond: updatesPerSecond, kinds: ["updateChatLastMessage"] };
    const host = await runSetUpHost({}, { simulator: { chats, latency: 0, storm } });
    const page = await browser.newPage({ viewport: { width: 360, height: 800 } });
    const tap = await LibraryTap.install(page);
    await page.goto(host.address);
    await page.getByRole("option").nth(12).waitFor();
    const tell = (what: string, value: string, target?: string) =>
      results.push({ what: `${chats.toLocaleString("en")} chats, ${what}`, value, target });

    const sent = (await tap.sent()).filter((type) => type !== "downloadFile");
    tell("requests until the first rows are there", sent.slice(sent.indexOf("loadChats")).join(", "));

    tell("a frame's worth of new messages in the store", `${storeWork(chats).toFixed(2)} ms`);
    while ((await tap.ask({ "@type": "loadChats", limit: 100 })) === "ok");
    await page.waitForTimeout(1000);
    const stormy = await framesDuring(page, () => tap.ask({ "@type": "testGetDifference" }));
    tell("longest frame in the storm", format(stormy.longest, "ms"), "under 50 ms");
    tell("longest task in the storm", format(stormy.longestTask, "ms"), "under 50 ms");
    tell("frames in the storm", `${stormy.count} in ${seconds} s`);

    const scrolled = await framesDuring(page, () => page.evaluate(scrollThrough));
    tell("longest frame from top to end", format(scrolled.longest, "ms"), "under 50 ms");
    await page.context().close();
    await host.stop();
  }
  await browser.close();
  return results;
}

/** Milliseconds, without drawing: how the cost grows with the number of chats. */
function storeWork(chats: number): number {
  const never = () => new Promise<never>(() => {});
  const client = { queryTo: never, execute: never, tellLocally() {} };
  const td: TdAccount = new TdAccount(
    {
      ...client,
      get shownAccount() {
        return td;
      },
    },
    1,
    0,
    PreferenceScope.inMemory(),
  );
  const { chats: store } = createAccount(td, nothingBlocked);
  const perFrame = Math.ceil(updatesPerSecond / 60);
  const hear = (update: TdObject) => td.hear(update as TdUpdate);
  let messageId = 0;
  const arrive = (chatId: number) => {
    messageId += 1;
    const order = `${messageId}`;
    const place = { "@type": "chatPosition", list: { "@type": "chatListMain" }, order, is_pinned: false };
    hear(lastMessage(chatId, textMessage(messageId, chatId, `Number ${messageId}`), [place]));
  };
  for (let chatId = 1; chatId <= chats; chatId++) {
    hear(newChat(chatId, privateWith(chatId), []));
    arrive(chatId);
  }
  store.list("main");
  const times: number[] = [];
  for (let frame = 0; frame < 600; frame++) {
    const start = performance.now();
    for (let turn = 0; turn < perFrame; turn++) arrive(1 + ((messageId * 7919) % chats));
    store.publish();
    times.push(performance.now() - start);
  }
  td.dispose();
  return median(times);
}

async function framesDuring(page: Page, run: () => Promise<unknown>): Promise<Frames> {
  await page.evaluate(() => {
    const state = { frames: [] as number[], tasks: [] as number[], isOver: false };
    Object.assign(globalThis, { measured: state });
    new PerformanceObserver((list) => {
      for (const entry of list.getEntries()) state.tasks.push(entry.duration);
    }).observe({ type: "longtask" });
    let last = performance.now();
    const next = () => {
      const now = performance.now();
      state.frames.push(now - last);
      last = now;
      if (!state.isOver) requestAnimationFrame(next);
    };
    requestAnimationFrame(next);
  });
  await run();
  return page.evaluate(() => {
    const { measured } = globalThis as unknown as {
      measured: { frames: number[]; tasks: number[]; isOver: boolean };
    };
    measured.isOver = true;
    return {
      count: measured.frames.length,
      longest: Math.max(...measured.frames),
      longestTask: Math.max(0, ...measured.tasks),
    };
  });
}

/** Runs in the page: from the first chat to the last in four seconds. */
async function scrollThrough(): Promise<void> {
  const list = document.querySelector('[role="listbox"]')!.parentElement!;
  const length = list.scrollHeight - list.clientHeight;
  const began = performance.now();
  let progress = 0;
  while (progress < 1) {
    await new Promise((resolve) => requestAnimationFrame(resolve));
    progress = Math.min(1, (performance.now() - began) / 4000);
    list.scrollTop = length * progress;
  }
}
