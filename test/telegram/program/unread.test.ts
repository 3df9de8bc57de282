import { afterAll, beforeAll, expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { smallTown } from "../smallTown.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { Somebody } from "./Somebody.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

describeLibrary("what is unread, over the real library", () => {
  const town = smallTown();
  const { account, others, club, news } = town;
  const cleo = account.addPerson({ id: 1003, firstName: "Cleo", isContact: true });
  let program: TelegramProgram;
  let mia: Somebody;

  beforeAll(async () => {
    for (let number = 1; number <= 80; number++) account.addMessage(cleo, cleo.id, `Hello ${number}.`);
    club.readInbox = club.messages[159]!.id;
    club.messages[4]!.isPinned = true;
    news.readInbox = news.messages[9]!.id;
    program = await TelegramProgram.open(town.telegram);
    mia = await program.start();
  });
  afterAll(() => program.stop());

  /** The list and Telegram agree on how much is left. */
  const agrees = async (name: string, chat: ServerChat) => {
    const left = () => account.unreadIn(chat).length;
    const label = () => mia.row(name).getAttribute("aria-label");
    await expect.poll(async () => (await label())?.includes(`, ${left()} unread`)).toBe(true);
    return left();
  };

  it("begins at the first message of a chat that was never read, and only what was on screen is read", async () => {
    await mia.open("Cleo");
    await mia.bubble("Hello 1.").waitFor();
    await expect.poll(() => cleo.readInbox).toBeGreaterThan(0);
    expect(await agrees("Cleo", cleo)).toBeGreaterThan(50);
  });

  it("leads from an old message on to the first unread one", async () => {
    const { page } = mia;
    await mia.open("Big club");
    await mia.bubble("Big club 161").waitFor();
    await expect.poll(() => club.readInbox).toBeGreaterThan(161);
    await page.getByRole("button", { name: "Big club 5" }).click();
    await mia.bubble("Big club 6").waitFor();
    const next = club.readInbox + 1;
    await page.getByRole("button", { name: /new messages$/ }).click();
    await mia.bubble(`Big club ${next}`).waitFor();
    expect(await agrees("Big club", club)).toBeGreaterThan(5);
  });

  it.each([
    ["the line is there again", async () => {}],
    [
      "the program was killed",
      async () => {
        await mia.page.close();
        await program.end("abruptly");
        // Telegram says how far the chat was read before it hears of this.
        account.rules.push({ method: "channels.readHistory", times: 1, waitMs: 1000 });
        mia = await program.start();
      },
    ],
  ])("what was read in a tunnel stays read when much was missed and %s", async (_, happen) => {
    const count = async () =>
      Number(/(\d+) unread/.exec((await mia.row("News").getAttribute("aria-label"))!)?.[1]);
    const readOn = async () => {
      const before = await count();
      const scrolled = () => mia.scroll(100).then(count);
      await expect.poll(scrolled).toBeLessThan(before);
    };
    await mia.open("News");
    await readOn();
    const tunnel = town.telegram.line.breakDown();
    await readOn();
    const left = await count();
    const missed = 150;
    for (let number = 0; number < missed; number++) others.say(news, -news.id, `Missed ${number}`);
    await happen();
    tunnel.end();
    const unread = () => account.unreadIn(news).length;
    await expect.poll(async () => unread() <= left + missed && unread() === (await count())).toBe(true);
  });
});
