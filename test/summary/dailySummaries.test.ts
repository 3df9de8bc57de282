import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { summaryReply } from "../../simulator/services/summaryReply.ts";
import { storeOnFiles } from "../../simulator/testing/storeOnFiles.ts";
import { delay } from "../../src/base/timing.ts";
import { postOutbox } from "../../src/chat/model/outbox/postOutbox.ts";
import type { HttpRequest } from "../../src/platform/Platform.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import type { SummaryCardContent } from "../../src/summary/card/SummaryCardContent.ts";
import { type DailySummaryFailure, DailySummaryScheduler } from "../../src/summary/DailySummaryScheduler.ts";
import { DailySummaryStore } from "../../src/summary/DailySummaryStore.ts";
import { SummaryController } from "../../src/summary/SummaryController.ts";
import { SummarySession } from "../../src/summary/SummarySession.ts";
import { ConnectionStatus } from "../../src/tdlib/connection/ConnectionStatus.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

const minute = 60_000;
const timeZone = process.env.TZ;

const createPlatform = () =>
  createTestPlatform({
    settings: { summaryUrl: "http://summary.test/v1" },
    http: ({ body = "" }: HttpRequest) => {
      asked.push(Date.now());
      onAsked();
      const content = answer.words ?? summaryReply(JSON.parse(body).messages[1].content);
      const bytes = new TextEncoder().encode(JSON.stringify({ choices: [{ message: { content } }] }));
      return { status: answer.status ?? 200, bytes };
    },
  });

let platform: ReturnType<typeof createPlatform>;
let account: SimulatedAccount;
let chatId: number;
let scheduler: DailySummaryScheduler;
let summaries: SummaryController;
/** What was on the disk after each write. */
let written: string[];
let onDraw = (_: SummaryCardContent) => {};
let onAsked = () => {};
let drawingMs: number;
/** How the service answers, when it isn't with a summary. */
let answer: { readonly status?: number; readonly words?: string };
/** When the service was asked. */
let asked: number[];
/** What the user was told. */
let failures: DailySummaryFailure[];

/** The machine's clock may be ahead of Telegram's by some seconds. */
async function start(time: string, ahead = 0): Promise<void> {
  vi.useFakeTimers({ now: new Date(time) });
  const now = () => Math.floor(Date.now() / 1000) - ahead;
  const starting = SimulatedAccount.start({ files: storeOnFiles(platform.files), now });
  await vi.advanceTimersByTimeAsync(1000);
  account = await starting;
  chatId = account.chatId("Canal Street 14");
  summaries = new SummaryController({ ...platform, preferences: new SnapshotPreferences() });
}

beforeEach(() => {
  platform = createPlatform();
  written = [];
  answer = {};
  asked = [];
  failures = [];
  onAsked = () => {};
  onDraw = () => {};
  drawingMs = 0;
});
afterEach(() => {
  scheduler.stop();
  account.close();
  vi.useRealTimers();
  process.env.TZ = timeZone;
});

/** The program from its start, with what an earlier run left. */
function startProgram(stored?: string): DailySummaryStore {
  const { td } = account.account;
  if (stored) void td.preferences.set("dailySummaries", stored);
  const store = DailySummaryStore.of(td);
  store.addListener(() => written.push(td.preferences.getString("dailySummaries")!));
  scheduler = new DailySummaryScheduler({
    client: account.client,
    connection: new ConnectionStatus(account.client),
    account: () => account.account,
    outbox: postOutbox,
    platform,
    summaries,
    draw: async (content) => {
      onDraw(content);
      await delay(drawingMs);
      return { bytes: new Uint8Array([1]), width: 1080, height: 700 };
    },
    listenToLifecycle: () => ({ dispose() {} }),
    tellFailure: (failure) => failures.push(failure),
  });
  scheduler.start();
  return store;
}

const posts = () =>
  account.sent("sendMessage").filter((request) => JSON.stringify(request).includes("Photo"));

async function write(text: string): Promise<void> {
  const content = {
    "@type": "inputMessageText",
    text: { "@type": "formattedText", text, entities: [] },
  } as const;
  await account.client.query({ "@type": "sendMessage", chat_id: chatId, input_message_content: content });
}

it("posts once a day for a week in which the clocks change, over a restart and a long sleep", async () => {
  process.env.TZ = "Europe/Berlin";
  await start("2025-10-22T12:00:00+02:00");
  const store = startProgram();
  // On the 26th, this time comes twice.
  await store.setSendTime(chatId, 2, 30);
  await store.setEnabled(chatId, true);
  const days: string[] = [];
  for (let day = 22; day <= 28; day++) {
    await write(`News of the ${day}th`);
    const before = posts().length;
    const midnight = new Date(2025, 9, day + 1).getTime();
    if (day === 24) {
      scheduler.stop();
      startProgram(written.at(-1));
    }
    // Time goes on, and timers don't.
    if (day === 27) vi.setSystemTime(midnight - 10 * minute);
    await vi.advanceTimersByTimeAsync(midnight - Date.now());
    days.push(`${day}: ${posts().length - before}`);
  }
  expect(days).toEqual(["22: 1", "23: 1", "24: 1", "25: 1", "26: 1", "27: 1", "28: 1"]);
  expect(new Date(2025, 9, 26).getTimezoneOffset()).toBe(-120);
});

it("catches up once after nights on which the program was closed, with all since the last one", async () => {
  await start("2025-10-22T21:00:00Z");
  await write("News of Wednesday");
  const store = startProgram();
  await store.setEnabled(chatId, true);
  const pass = async (until: string, isOpen: boolean) => {
    if (!isOpen) scheduler.stop();
    await vi.advanceTimersByTimeAsync(Date.parse(until) - Date.now());
    if (!isOpen) startProgram();
    await vi.advanceTimersByTimeAsync(2 * minute);
    const captions = posts().map((post) =>
      JSON.stringify(post)
        .match(/· ([^"]+)"/)?.[1]
        ?.replace(/\s/g, " "),
    );
    return captions;
  };
  await pass("2025-10-23T12:00:00Z", true);
  await write("News of Thursday");
  expect(await pass("2025-10-25T09:00:00Z", false)).toEqual(["Past 24 hours", "Oct 22 – 25"]);
  await write("News of Saturday");
  expect(await pass("2025-10-25T20:50:00Z", false)).toHaveLength(2);
  expect((await pass("2025-10-26T09:00:00Z", true)).slice(2)).toEqual(["Past 24 hours"]);
  // Whoever turns it on later has asked for nothing before.
  await store.setEnabled(chatId, false);
  await pass("2025-10-29T09:00:00Z", false);
  await write("News of Wednesday");
  await store.setEnabled(chatId, true);
  expect(await pass("2025-10-29T20:00:00Z", true)).toHaveLength(3);
});

it("comes each evening to whoever is there only before its time, on a machine whose clock is a second slow", async () => {
  await start("2025-10-20T18:00:00Z", -1);
  await startProgram().setEnabled(chatId, true);
  const counts: number[] = [];
  for (let day = 21; day <= 25; day++) {
    scheduler.stop();
    await vi.advanceTimersByTimeAsync(Date.parse(`2025-10-${day}T18:00:00Z`) - Date.now());
    await write(`News of the ${day}th`);
    startProgram();
    await vi.advanceTimersByTimeAsync(90 * minute);
    counts.push(posts().length);
  }
  expect(counts).toEqual([1, 2, 3, 4, 5]);
});

it("tells of what was written in the night to whoever wakes the machine up when it is due", async () => {
  await start("2025-10-22T20:00:00Z");
  const store = startProgram();
  await store.setEnabled(chatId, true);
  vi.setSystemTime(new Date("2025-10-25T08:30:00Z"));
  // It takes the library a moment to find its connection dead.
  account.answers.getDefaultMessageAutoDeleteTime = { takes: [3000, 3000] };
  await store.setSendTime(chatId, 8, 0);
  await vi.advanceTimersByTimeAsync(1000);
  await write("News of the night");
  await vi.advanceTimersByTimeAsync(minute);
  expect(posts()).toHaveLength(1);
});

it("posts once though the library gives up on what Telegram has", async () => {
  await start("2025-10-22T21:05:00Z");
  await write("News");
  const error = "429 Too Many Requests: retry after 32";
  account.answers.sendMessage = { refused: 1, done: 1, error, isRefusedAtOnce: false };
  const store = startProgram();
  await store.setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(120 * minute);
  expect([posts().length, store.configFor(chatId).lastSent]).toEqual([1, "2025-10-22"]);
});

it.each([0, 2 * 86_400])(
  "after a crash posts again only what wasn't posted, with a clock that is %i seconds ahead",
  async (ahead) => {
    await start("2025-10-22T21:05:00Z", ahead);
    await write("News");
    await startProgram().setEnabled(chatId, true);
    await vi.advanceTimersByTimeAsync(2 * minute);
    const crashed = written.find((text) => text.includes("posting"))!;
    expect([posts().length, crashed.includes("lastSentAt")]).toEqual([1, false]);
    scheduler.stop();
    const store = startProgram(crashed);
    await vi.advanceTimersByTimeAsync(40 * minute);
    expect([posts().length, store.configFor(chatId).lastSent]).toEqual([1, "2025-10-22"]);

    // The same crash, with a post that didn't get that far.
    scheduler.stop();
    const { td } = account.account;
    const newest = td.query({ "@type": "getChat", chat_id: chatId }).then(({ last_message }) =>
      td.query({
        "@type": "deleteMessages",
        chat_id: chatId,
        message_ids: [last_message!.id],
        revoke: true,
      }),
    );
    await vi.advanceTimersByTimeAsync(1000);
    await newest;
    account.close();
    vi.useRealTimers();
    await start("2025-10-22T21:05:00Z", ahead);
    await write("News");
    startProgram(crashed);
    await vi.advanceTimersByTimeAsync(2 * minute);
    expect(posts()).toHaveLength(1);
  },
);

it("posts nothing again when last night's backup is restored", async () => {
  await start("2025-10-22T21:05:00Z");
  await write("News");
  await startProgram().setEnabled(chatId, true);
  const [backup] = written;
  await vi.advanceTimersByTimeAsync(2 * minute);
  scheduler.stop();
  const store = startProgram(backup);
  await vi.advanceTimersByTimeAsync(2 * minute);
  expect([posts().length, asked.length, store.configFor(chatId).lastSent]).toEqual([1, 1, "2025-10-22"]);
});

/** The user's other machine does it. */
async function postElsewhere(text: string): Promise<void> {
  const path = `${platform.files.temporaryDirectory}/elsewhere.png`;
  await platform.files.write(path, new Uint8Array([1]));
  const photo = { "@type": "inputFileLocal", path } as const;
  await account.client.query({
    "@type": "sendMessage",
    chat_id: chatId,
    input_message_content: {
      "@type": "inputMessagePhoto",
      photo: { "@type": "inputPhoto", photo, width: 1080, height: 700 },
      caption: { "@type": "formattedText", text, entities: [] },
    },
  });
  await vi.advanceTimersByTimeAsync(minute);
}

async function newestMessage(): Promise<number> {
  const { last_message } = await account.client.query({ "@type": "getChat", chat_id: chatId });
  return last_message!.id;
}

async function editNewest(text: string): Promise<void> {
  const caption = { "@type": "formattedText", text, entities: [] } as const;
  const place = { chat_id: chatId, message_id: await newestMessage() };
  await account.client.query({ "@type": "editMessageCaption", ...place, caption });
}

it.each([
  ["another language's", "20:50", "Tageszusammenfassung · Letzte 24 Stunden", 0],
  ["one behind a thousand messages", "21:01", "Daily summary · Past 24 hours", 0, undefined, 1000],
  ["the late one of the day before", "09:00", "Chat summary · Oct 20 – 22", 1],
  ["a photo with words of its own", "21:01", "Jazz night · Today at 22:00", 1, "Jazz night · Today at 23:00"],
])(
  "of what another machine posted, %s counts",
  async (_, time, caption, expected, edited = "", later = 0) => {
    await start(`2025-10-22T${time}:00Z`);
    await postElsewhere(caption);
    if (edited) await editNewest(edited);
    for (let number = 0; number < later; number++) await write(`News ${number}`);
    await write("News");
    await vi.advanceTimersByTimeAsync(Date.parse("2025-10-22T21:05:00Z") - Date.now());
    const before = posts().length;
    await startProgram().setEnabled(chatId, true);
    await vi.advanceTimersByTimeAsync(10 * minute);
    expect([posts().length - before, asked.length]).toEqual([expected, expected]);
  },
);

it("leaves a photo of the user's own that wasn't sent", async () => {
  await start("2025-10-22T21:01:00Z");
  await write("News");
  account.answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
  await postElsewhere("Ana · The museum");
  const photo = await newestMessage();
  await startProgram().setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(10 * minute);
  expect(posts()).toHaveLength(2);
  const place = { chat_id: chatId, message_id: photo };
  await expect(account.client.query({ "@type": "getMessage", ...place })).resolves.toBeTruthy();
});

it("posts once a day, whatever the user switches before, while and after it is sent", async () => {
  await start("2025-10-22T21:05:00Z");
  await write("News");
  const store = startProgram();
  const switchAll = async () => {
    await store.setSendTime(chatId, 20, 0);
    await store.setEnabled(chatId, false);
    await store.setEnabled(chatId, true);
  };
  onDraw = () => {
    onDraw = () => {};
    void switchAll();
  };
  await switchAll();
  const { td } = account.account;
  const sending = td.updates.listen((update) => {
    if (update["@type"] === "updateNewMessage") void switchAll();
  });
  await vi.advanceTimersByTimeAsync(3 * minute);
  sending.dispose();
  await switchAll();
  await vi.advanceTimersByTimeAsync(120 * minute);
  expect(posts()).toHaveLength(1);
});

it("goes on where a small group became a large one", async () => {
  await start("2025-10-22T12:00:00Z");
  const store = startProgram();
  chatId = account.chatId("Lindqvists");
  await store.setEnabled(chatId, true);
  const growing = account.client.query({
    "@type": "upgradeBasicGroupChatToSupergroupChat",
    chat_id: chatId,
  });
  await vi.advanceTimersByTimeAsync(1000);
  chatId = (await growing).id;
  await write("News of the day");
  await vi.advanceTimersByTimeAsync(720 * minute);
  expect([posts().map((post) => post.chat_id), failures]).toEqual([[chatId], []]);
});

it("isn't posted again in the large group that a small one became after its summary", async () => {
  await start("2025-10-22T21:05:00Z");
  chatId = account.chatId("Lindqvists");
  await write("News");
  await startProgram().setEnabled(chatId, true);
  const [backup] = written;
  await vi.advanceTimersByTimeAsync(2 * minute);
  scheduler.stop();
  const upgrade = { "@type": "upgradeBasicGroupChatToSupergroupChat", chat_id: chatId } as const;
  const growing = account.client.query(upgrade);
  await vi.advanceTimersByTimeAsync(1000);
  const { id } = await growing;
  const store = startProgram(backup);
  await vi.advanceTimersByTimeAsync(10 * minute);
  expect([posts().length, store.enabledChatIds]).toEqual([1, [id]]);
  chatId = id;
  await write("More news");
  await vi.advanceTimersByTimeAsync(24 * 60 * minute);
  expect(posts().map((post) => post.chat_id === id)).toEqual([false, true]);
});

it("stays with its account, and tries a refused post again half an hour later", async () => {
  await start("2025-10-22T21:05:00Z");
  await write("News");
  account.refuse("sendMessage");
  const { client } = account;
  onDraw = () => client.setActive(client.addSlot());
  const store = startProgram();
  await store.setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(2 * minute);
  expect(DailySummaryStore.of(client.activeAccount).configFor(chatId).enabled).toBe(false);
  client.setActive(0);
  expect(store.configFor(chatId)).toMatchObject({ enabled: true, posting: undefined });
  account.allow("sendMessage");
  onDraw = () => {};
  await vi.advanceTimersByTimeAsync(26 * minute);
  expect(posts()).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(5 * minute);
  expect([posts().length, store.configFor(chatId).lastSent]).toEqual([2, "2025-10-22"]);
});

it("doesn't go on by itself when somebody is administrator again", async () => {
  await start("2025-10-22T12:00:00Z");
  const store = startProgram();
  await write("News");
  await store.setEnabled(chatId, true);
  const group = account.account.people.group(chatId)!;
  const become = (status: object) =>
    account.tell({ "@type": "updateSupergroup", supergroup: { ...group, status } });
  become({ "@type": "chatMemberStatusMember", member_until_date: 0 });
  await vi.advanceTimersByTimeAsync(24 * 60 * minute);
  become(group.status);
  await write("More news");
  await vi.advanceTimersByTimeAsync(24 * 60 * minute);
  expect([posts().length, failures.length]).toEqual([0, 1]);
  expect(failures[0]!.reason).toContain("switched off");
});

it("posts what was due before midnight also when the work lasts longer, for every chat", async () => {
  await start("2025-10-22T23:50:00Z");
  await write("News");
  const store = startProgram();
  const chats = [chatId, account.chatId("Community Garden")];
  for (const [index, id] of chats.entries()) {
    await store.setSendTime(id, 23, 58 + index);
    await store.setEnabled(id, true);
  }
  drawingMs = 2 * minute;
  await vi.advanceTimersByTimeAsync(20 * minute);
  expect(posts().map(({ chat_id }) => chat_id)).toEqual(chats);
  expect(chats.map((id) => store.configFor(id).lastSent)).toEqual(["2025-10-22", "2025-10-22"]);
  await write("More news");
  await vi.advanceTimersByTimeAsync(24 * 60 * minute);
  expect(posts()).toHaveLength(3);
});

/** The program is started anew each noon. */
async function passDays(count: number): Promise<void> {
  for (let day = 0; day < count; day++) {
    await write(`News of day ${day}`);
    await vi.advanceTimersByTimeAsync(15 * 60 * minute);
    scheduler.stop();
    startProgram(written.at(-1));
    await vi.advanceTimersByTimeAsync(9 * 60 * minute);
  }
}

it.each([
  [{ status: 401 }, 1, "doesn't accept the API key (HTTP 401)"],
  [{ status: 402 }, 3, "there is no credit left with the service (HTTP 402)"],
  [{ status: 404 }, 3, "HTTP 404"],
  [{ status: 503 }, 12, "HTTP 503"],
  [{ words: "I can't assist with that" }, 12, "answered something else (I can't assist with that)"],
])("three days of %o cost few requests, and one message", async (refusal, requests, reason) => {
  await start("2025-10-22T12:00:00Z");
  answer = refusal;
  await startProgram().setEnabled(chatId, true);
  await passDays(3);
  expect([posts().length, asked.length, failures.length]).toEqual([0, requests, 1]);
  expect(failures[0]).toMatchObject({ chatTitle: "Canal Street 14", isOfService: true });
  expect(failures[0]!.reason).toContain(reason);

  answer = {};
  summaries.apiKey = "another";
  await passDays(1);
  // Yesterday's, and today's.
  expect(posts()).toHaveLength(2);
  answer = refusal;
  await passDays(2);
  expect(failures).toHaveLength(2);
});

it("waits longer after each failure, also beyond midnight", async () => {
  await start("2025-10-22T21:00:00Z");
  await write("News");
  answer = { status: 500 };
  await startProgram().setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(23 * 60 * minute);
  const waits = asked.map((time) => Math.round((time - asked[0]!) / minute));
  expect(waits).toEqual([0, 30, 90, 210]);
});

it("tries another key at once, and says that it is wrong as well", async () => {
  await start("2025-10-22T21:00:00Z");
  await write("News");
  answer = { status: 401 };
  await startProgram().setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(2 * minute);
  summaries.apiKey = "another";
  await vi.advanceTimersByTimeAsync(60 * minute);
  expect([asked.length, failures.length]).toEqual([2, 2]);
});

it("asks no more often when the service was set while the clock was ahead", async () => {
  await start("2025-10-23T05:00:00Z");
  summaries.apiKey = "another";
  vi.setSystemTime(new Date("2025-10-22T21:00:00Z"));
  await write("News");
  answer = { status: 503 };
  await startProgram().setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(60 * minute);
  expect([asked.length, failures.length]).toEqual([2, 1]);
});

it("tries a key that was set while the service still refused the one before", async () => {
  await start("2025-10-22T21:00:00Z");
  await write("News");
  answer = { status: 401 };
  onAsked = () => {
    onAsked = () => {};
    summaries.apiKey = "another";
  };
  await startProgram().setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(minute / 2);
  answer = {};
  await vi.advanceTimersByTimeAsync(2 * minute);
  expect([asked.length, posts().length, failures.length]).toEqual([2, 1, 0]);
});

it("pays once for what Telegram takes only later, over a restart", async () => {
  await start("2025-10-22T21:05:00Z");
  await write("News");
  account.refuse("sendMessage");
  await startProgram().setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(10 * minute);
  account.allow("sendMessage");
  await write("More news");
  scheduler.stop();
  const store = startProgram(written.at(-1));
  await vi.advanceTimersByTimeAsync(60 * minute);
  expect([posts().length, asked.length, store.configFor(chatId).summary]).toEqual([2, 1, undefined]);
});

const rumour = `The ferry stops for good${", says somebody who has it from somebody else".repeat(5)}`;

/** Gives what takes it back. */
async function spreadRumour(): Promise<() => Promise<unknown>> {
  await write(rumour);
  await vi.advanceTimersByTimeAsync(minute);
  const message_ids = [await newestMessage()];
  return () =>
    account.client.query({ "@type": "deleteMessages", chat_id: chatId, message_ids, revoke: true });
}

/** What somebody reads who opens the summary. */
async function openSummary(): Promise<string | undefined> {
  const chat = { chatId, title: "Canal Street 14" };
  const session = new SummarySession({ chat, account: account.account, summaries, http: platform.http });
  await Promise.all([session.run(), vi.advanceTimersByTimeAsync(minute)]);
  return session.result?.raw;
}

it("posts nothing that was deleted since somebody looked at the summary", async () => {
  await start("2025-10-22T21:05:00Z");
  const withdraw = await spreadRumour();
  await write("Fog until noon");
  expect(await openSummary()).toContain("The ferry stops");
  await withdraw();
  const drawn: string[] = [];
  onDraw = (content) => void drawn.push(JSON.stringify(content));
  await startProgram().setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(10 * minute);
  expect(drawn).toEqual([expect.not.stringContaining("The ferry stops")]);
});

it("pays again for what wasn't posted yet only when something of it was withdrawn", async () => {
  await start("2025-10-22T21:05:00Z");
  const withdraw = await spreadRumour();
  await write("Fog until noon");
  const drawn: string[] = [];
  onDraw = (content) => void drawn.push(JSON.stringify(content));
  account.refuse("sendMessage");
  await startProgram().setEnabled(chatId, true);
  await vi.advanceTimersByTimeAsync(40 * minute);
  expect([drawn.length, asked.length]).toEqual([2, 1]);
  await withdraw();
  account.allow("sendMessage");
  await vi.advanceTimersByTimeAsync(120 * minute);
  expect([drawn.length, asked.length, drawn[2]]).toEqual([
    3,
    2,
    expect.not.stringContaining("The ferry stops"),
  ]);
});

it("a summary that is opened again costs nothing as time goes by, and tells nothing that was withdrawn", async () => {
  await start("2025-10-22T09:00:00Z");
  await write("The night was quiet");
  await vi.advanceTimersByTimeAsync(22 * 60 * minute);
  const withdraw = await spreadRumour();
  await write("Fog until noon");
  const first = await openSummary();
  await vi.advanceTimersByTimeAsync(4 * 60 * minute);
  expect([await openSummary(), asked.length]).toEqual([first, 1]);
  await withdraw();
  expect(await openSummary()).not.toContain("The ferry stops");
  expect(asked).toHaveLength(2);
});
