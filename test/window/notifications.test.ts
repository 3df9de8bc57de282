import { expect, it } from "vitest";
import { pageAddress } from "../support/pageAddress.ts";
import { RealScreen } from "../support/RealScreen.ts";
import { RealWindow } from "./RealWindow.ts";

it.skipIf(RealScreen.isMissing)("a notification goes with the page that it would lead to", async () => {
  const screen = await RealScreen.open();
  const address = pageAddress("test/chats/program.html");
  // The page is built first.
  await fetch(address);
  const window = await RealWindow.open(screen, address);
  const becomesTrue = (expression: string) =>
    expect.poll(() => window.ask(expression), { timeout: 60_000 }).toBe(true);
  /** Whether something stands in the lower right corner of the desktop. */
  const isShown = async () => !(await screen.colorsAt(1200, 850, 1)).has(0);
  try {
    await becomesTrue("'program' in window");
    await window.ask(`
      window.storm = { updates: 1, kinds: ["updateNewMessage"], chatIds: [] };
      program.start({ simulator: { storm } }).then(() => true)`);
    await becomesTrue("document.body.innerText.includes('Karin Lindqvist')");
    screen.xdotool("windowminimize", window.id);
    await becomesTrue("document.hidden");
    await expect.poll(isShown).toBe(false);
    await window.ask(`(async () => {
      const { client } = program.models;
      const { chat_ids } = await client.query({ "@type": "searchChats", query: "Karin Lindqvist", limit: 1 });
      storm.chatIds.push(chat_ids[0]);
      await client.query({ "@type": "testGetDifference" });
    })()`);
    await expect.poll(isShown).toBe(true);
    await window.ask("location.reload()");
    await expect.poll(isShown, { timeout: 10_000 }).toBe(false);
  } finally {
    await window.close();
    await screen.close();
  }
});
