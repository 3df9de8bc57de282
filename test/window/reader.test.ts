import { afterAll, beforeAll, describe, expect, it, vi } from "vitest";
import { pageAddress } from "../support/pageAddress.ts";
import { RealScreen } from "../support/RealScreen.ts";
import { RealWindow } from "./RealWindow.ts";

describe.skipIf(RealScreen.isMissing)("a chat in a real window", () => {
  let screen: RealScreen;
  let window: RealWindow;

  const becomesTrue = (expression: string) =>
    vi.waitFor(async () => expect(await window.ask(expression)).toBe(true), 60_000);

  beforeAll(async () => {
    screen = await RealScreen.open();
    const address = pageAddress("test/chats/program.html");
    // The page is built first.
    await fetch(address);
    window = await RealWindow.open(screen, address);
    await becomesTrue("'program' in window");
    await window.ask(`
      window.notified = 0;
      window.Notification = class {
        static permission = "granted";
        static requestPermission = async () => "granted";
        constructor() { notified += 1; }
        close() {}
      };
      window.storm = { updates: 1, kinds: ["updateNewMessage"], chatIds: [] };
      program.start({ simulator: { storm } }).then(() => true)`);
    await becomesTrue("document.body.innerText.includes('Karin Lindqvist')");
    await window.ask(`(async () => {
      const { client, openAccounts } = program.models;
      const find = async (query) =>
        (await client.query({ "@type": "searchChats", query, limit: 1 })).chat_ids[0];
      const karin = await find("Karin Lindqvist");
      storm.chatIds.push(karin);
      window.openChat = async (title) =>
        openAccounts.active.chatDeepLinks.openChat({ chatId: await find(title), title });
      window.receive = () => client.query({ "@type": "testGetDifference" }).then(() => true);
      window.unread = async () => (await client.query({ "@type": "getChat", chat_id: karin })).unread_count;
      window.isOnline = async () => (await client.query({ "@type": "getOption", name: "online" })).value;
    })()`);
  });
  afterAll(async () => {
    await window.close();
    await screen.close();
  });

  const unread = () => window.ask<number>("unread()");
  const notified = () => window.ask<number>("notified");

  it.each([
    ["the page", "document.querySelector('[contenteditable=true]').focus()"],
    [
      "a frame, from which nothing is heard",
      `new Promise((resolve) => {
        const frame = document.createElement("iframe");
        frame.srcdoc = "<input>";
        frame.onload = () => resolve(frame.contentDocument.querySelector("input").focus());
        document.body.append(frame);
      })`,
    ],
  ])(
    "is read by whoever is there, and tells those at another window, with the keyboard in %s",
    async (_, focus) => {
      const openChat = async (title: string) => {
        await window.ask(`openChat("${title}")`);
        await becomesTrue(`document.querySelector("section[aria-label='${title}']") !== null`);
      };
      await openChat("Ana Ferreira");
      await window.ask(focus);
      const before = await notified();
      const other = await RealWindow.open(screen, "data:text/html,<title>Other</title>");
      await window.ask("receive()");
      await expect.poll(notified).toBe(before + 1);
      // Until the page's next look, whoever left from within a frame still counts as there.
      await expect.poll(() => window.ask("isOnline()")).toBe(false);
      await openChat("Karin Lindqvist");
      // So long a reader would need at most.
      await new Promise((resolve) => setTimeout(resolve, 1000));
      expect(await unread()).toBeGreaterThan(0);
      await window.activate();
      await expect.poll(unread, { timeout: 5000 }).toBe(0);
      await window.ask("receive()");
      await expect.poll(unread).toBe(0);
      expect(await notified()).toBe(before + 1);
      await other.close();
    },
  );
});
