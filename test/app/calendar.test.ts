/*
 * Moves the page's clock and time zone and checks that the times on the screen follow, in the chat
 * list, in messages, in the last-seen line and in a notice to wait. Playwright's clock replaces
 * the machine's and a DevTools session sets the zone where a test needs one, both before
 * program.start, so that the first drawing already uses them. Where a simulator gets its own now,
 * that returns seconds, while the browser's clock counts milliseconds.
 */
import { expect, it } from "vitest";
import { idOf } from "../../simulator/world/people.ts";
import type { Program } from "../chats/programPage.tsx";
import { openTestPage } from "../support/openTestPage.ts";

declare const program: Program;

/**
 * In seconds, as Unix times are; what goes to the page's clock is multiplied by 1000.
 */
const hour = 3600;
const day = 24 * hour;

/**
 * When and where the program is looked at, by how many seconds the machine's clock is wrong, and how it tells of a quarter
 * past eleven at night in Berlin: when Ana wrote last, and was last online.
 */
const looks = [
  ["2028-02-28T23:58+01:00", "Europe/Berlin", 0, "23:15", "23:15", "today at 23:15"],
  ["2028-02-29T00:01+01:00", "Europe/Berlin", 0, "02/28", "02/28 23:15", "yesterday at 23:15"],
  ["2028-02-29T00:10+01:00", "America/New_York", 0, "17:15", "17:15", "today at 17:15"],
  ["2028-02-29T00:20+01:00", "America/New_York", 3 * day, "17:15", "17:15", "today at 17:15"],
  ["2028-02-29T00:30+01:00", "America/New_York", -30 * hour, "17:15", "17:15", "today at 17:15"],
  ["2028-02-29T00:40+01:00", "Pacific/Kiritimati", 0, "12:15", "12:15", "today at 12:15"],
  ["2028-02-29T00:50+01:00", "Pacific/Pago_Pago", 0, "11:15", "11:15", "today at 11:15"],
  ["2028-03-01T09:00+01:00", "Europe/Berlin", 0, "02/28", "02/28 23:15", "2/28"],
  ["2028-03-26T09:00+02:00", "Europe/Berlin", -400 * day, "02/28", "02/28 23:15", "2/28"],
  ["2029-01-01T00:01+01:00", "Europe/Berlin", 0, "2028/02/28", "2028/02/28 23:15", "2028/2/28"],
] as const;

it("tells times rightly while days begin, zones change, the machine sleeps and its clock is wrong", async () => {
  const page = await openTestPage("test/chats/program.html", { locale: "en" });
  const browser = await page.context().newCDPSession(page);
  await browser.send("Emulation.setTimezoneOverride", { timezoneId: "Europe/Berlin" });
  // Ana wrote seven minutes before the program starts.
  await page.clock.install({ time: new Date("2028-02-28T23:22:30+01:00") });
  await page.evaluate(async () => {
    // The wrong seconds in data-ahead are taken off the page's clock at every call, so a later
    // change of the attribute counts too. Until it is set, Number(null) gives 0. The start at
    // 23:22:30 less seven minutes is 23:15:30, hence the 23:15 in the table.
    const now = () => Math.floor(Date.now() / 1000) - Number(document.body.getAttribute("data-ahead"));
    await program.start({ simulator: { now } });
  });
  const row = page.getByRole("option", { name: "Ana Ferreira" });
  await row.waitFor();
  await page.evaluate((user_id) => {
    const was_online = Date.parse("2028-02-28T23:15+01:00") / 1000;
    program.tell({
      "@type": "updateUserStatus",
      user_id,
      status: { "@type": "userStatusOffline", was_online },
    });
  }, idOf("ana"));
  await row.click();
  const message = page.getByRole("article", { name: /my big scarf/ });
  await message.waitFor();

  // A quarter past eleven in Berlin is 22:15 in UTC. New York, five hours behind that, has 17:15
  // on the 28th; Kiritimati, fourteen ahead, has 12:15 on the 29th. When that row is looked at, it
  // is 13:40 on the 29th there, so the answer is still today.
  for (const [time, timezoneId, ahead, list, chat, online] of looks) {
    await browser.send("Emulation.setTimezoneOverride", { timezoneId });
    await page.evaluate((seconds) => document.body.setAttribute("data-ahead", `${seconds}`), ahead);
    // With 3 days, 00:20 on February 29 becomes 00:20 on March 3 for the machine, and now takes
    // the 259,200 seconds off again. With -400 days the machine is in February 2027, yet no year
    // may be shown for a message of 2028.
    await page.clock.setSystemTime(Date.parse(time) + ahead * 1000);
    // Setting the system time fires no timers, much like a sleep; going forward fires those that
    // are due. The 11 seconds take no row over midnight: 23:58 becomes 23:58:11.
    await page.clock.fastForward(11_000);
    const label = `${time} ${timezoneId} ${ahead}`;
    // Polled, as the list needs a moment to draw. The $ keeps "02/28" from being met by "02/28
    // 23:15".
    await expect
      .poll(() => row.getAttribute("aria-label"), { message: label })
      .toMatch(new RegExp(`scarf\\?, ${list}$`));
    // Read once: the chat has to be right as soon as the list is. The commas on both sides keep a
    // bare "23:15" from matching "02/28 23:15".
    expect(await message.getAttribute("aria-label"), label).toMatch(`, ${chat}, `);
    expect(await page.getByText(/^Last seen/).innerText(), label).toBe(`Last seen ${online}`);
  }
});

it("tells everything anew after a journey, on whatever page", async () => {
  const page = await openTestPage("test/chats/program.html", { locale: "en" });
  const browser = await page.context().newCDPSession(page);
  const travel = (timezoneId: string) => browser.send("Emulation.setTimezoneOverride", { timezoneId });
  await travel("Europe/Berlin");
  const time = Date.parse("2028-02-28T23:55+01:00");
  await page.clock.install({ time });
  await page.evaluate((now) => program.start({ simulator: { now: () => now } }), time / 1000);
  await page.getByRole("option", { name: "Group Assistant" }).waitFor();
  const open = () =>
    page.evaluate(async (userId) => {
      const query = { "@type": "searchChats", query: "Scrapbook", limit: 1 } as const;
      const { chat_ids } = await program.models!.client.query(query);
      const chat = { chatId: chat_ids[0]!, title: "Scrapbook" };
      const forum = program.models!.openAccounts.active.chats.find(-1001420000700)!;
      program.open("profile", { userId, name: "Ana" });
      program.open("chatMembers", { chatId: -1001420000014 });
      program.open("eventLog", { chatId: -1001420000014 });
      program.open("topicChat", { chat: forum });
      program.open("forumTopics", { chats: [forum], selected: forum });
      program.open("pinnedMessages", chat);
      program.open("archivedChats", {});
      program.open("sharedMedia", { ...chat, initialTab: 3, titleKey: "" });
      program.open("chat", chat);
    }, idOf("ana"));
  // Collects what looks like a time or a date, such as 23:48 or 2/28, from texts and labels. Words
  // are taken from elements without children, or their ancestors would give them again. Duplicates
  // stay and count.
  const told = () =>
    page.evaluate(() =>
      [...document.querySelectorAll("#root *")].flatMap((element) => {
        const words = element.childElementCount === 0 ? element.textContent : "";
        return [words, element.ariaLabel ?? ""].filter((text) => /\d\d:\d\d|\d\/\d/.test(text));
      }),
    );
  await open();
  const count = async () => (await told()).length;
  await expect.poll(count).toBeGreaterThan(100);
  // Kolkata is four and a half hours ahead of Berlin in winter: 23:48 becomes 04:18 of the next
  // day, which has begun there, so the list still shows a time and no date.
  await travel("Asia/Kolkata");
  await page.clock.fastForward(11_000);
  // The list lies below the pages.
  const row = page.locator("[role=option][aria-label^='Ana Ferreira']").first();
  await expect.poll(() => row.getAttribute("aria-label")).toMatch(/, 04:\d\d$/);
  const after = await told();
  await page.evaluate(() => program.closePages());
  // The old pages have to be gone first, or their texts would pass for those of the new ones.
  await expect.poll(count).toBeLessThan(80);
  await open();
  // Texts that stood there after the journey but that freshly opened pages don't show. An empty
  // list means that none was left in the old zone; texts found just in the new pages don't matter.
  const old = async () => {
    const anew = new Set(await told());
    return after.filter((text) => !anew.has(text));
  };
  await expect.poll(old).toEqual([]);
});

it("tells a time that somebody marked as the reader's clock has it, wherever they are", async () => {
  const page = await openTestPage("test/chats/program.html", { locale: "en" });
  const browser = await page.context().newCDPSession(page);
  const travel = (timezoneId: string) => browser.send("Emulation.setTimezoneOverride", { timezoneId });
  await travel("Europe/Berlin");
  const now = Date.parse("2028-12-31T23:50+01:00");
  await page.clock.install({ time: now });
  await page.evaluate(() => program.start({ isOpenWorld: true }));
  const row = page.getByRole("option", { name: "Ana Ferreira" });
  await row.click();
  await page.evaluate(
    (unix_time) => {
      const short = { "@type": "dateTimePartPrecisionShort" } as const;
      const formats = [
        { "@type": "dateTimeFormattingTypeRelative" },
        {
          "@type": "dateTimeFormattingTypeAbsolute",
          date_precision: short,
          time_precision: short,
          show_day_of_week: false,
        },
      ] as const;
      const text = "Fireworks soon, at midnight, ok?";
      // Offsets count from zero: 10 with length 4 is "soon", 16 with length 11 is "at midnight".
      // The first gets the relative format, the second the absolute one.
      const entities = formats.map((formatting_type, index) => ({
        "@type": "textEntity" as const,
        offset: [10, 16][index]!,
        length: [4, 11][index]!,
        type: { "@type": "textEntityTypeDateTime" as const, unix_time, formatting_type },
      }));
      const content = { "@type": "messageText", text: { "@type": "formattedText", text, entities } } as const;
      program.receive("Ana Ferreira", { content });
    },
    now / 1000 + 600,
  );
  const words = page.getByRole("article").getByText(/^Fireworks/);
  const read = () => expect.poll(() => words.innerText());
  // The marked time is 600 seconds after 23:50, so midnight. A little of the ten minutes is
  // already gone, and the rest is rounded down to 9.
  await read().toMatch("Fireworks in 9 minutes, 1/1/29, 00:00, ok?");
  await expect.poll(() => row.innerText()).toMatch("Fireworks 1/1/29, 00:00, 1/1/29, 00:00, ok?");
  await page.clock.fastForward(5 * 60_000);
  await travel("Asia/Kathmandu");
  await page.clock.fastForward(11_000);
  // Five minutes and 11 seconds later, less than five minutes are left. Midnight in Berlin is
  // 23:00 in UTC, and Kathmandu is 5:45 ahead of that.
  await read().toMatch("Fireworks in 4 minutes, 1/1/29, 04:45, ok?");
  await expect.poll(() => row.innerText()).toMatch("Fireworks 1/1/29, 04:45, 1/1/29, 04:45, ok?");
  await words.selectText();
  // The event brings its own DataTransfer, so what is written on copying can be read without the
  // system's clipboard. The copy must have the date in both places, as the row has, and no "in 4
  // minutes".
  const copied = await page.evaluate(() => {
    const clipboardData = new DataTransfer();
    document.body.dispatchEvent(new ClipboardEvent("copy", { clipboardData, bubbles: true }));
    return clipboardData.getData("text/plain");
  });
  expect(copied).toMatch("Fireworks 1/1/29, 04:45, 1/1/29, 04:45, ok?");
});

it("tells rightly after a sleep how long Telegram still wants to be left alone", async () => {
  const page = await openTestPage("test/chats/program.html", { locale: "en" });
  const now = Date.parse("2028-02-28T20:00Z");
  await page.clock.install({ time: now });
  await page.evaluate(async () => {
    // 28,800 seconds are the 8 hours awaited below.
    const error = "429 Too Many Requests: retry after 28800";
    const answers = { searchChatMessages: { refused: 1, error } };
    await program.start({ simulator: { now: () => Math.floor(Date.now() / 1000), answers } });
  });
  await page.getByRole("option", { name: "Group Assistant" }).waitFor();
  await page.evaluate(() => program.open("pinnedMessages", { chatId: -1001420000900, title: "Scrapbook" }));
  const told = (wait: RegExp) => page.getByRole("alert").getByText(wait);
  await told(/8 hours/).waitFor();
  // Jumps without firing timers, then runs 11 seconds in which they do fire. The current time is
  // read from the page, so sleeps add up: 5 hours leave 3, and another 3 bring the total past 8.
  const sleep = async (hours: number) => {
    await page.clock.setSystemTime((await page.evaluate(() => Date.now())) + hours * hour * 1000);
    await page.clock.runFor(11_000);
  };
  await sleep(5);
  await page
    .getByRole("alert")
    .getByText(/3 hours/)
    .waitFor();
  await sleep(3);
  await page
    .getByRole("alert")
    .getByText(/hour|minute|second/)
    .waitFor({ state: "detached" });
});
