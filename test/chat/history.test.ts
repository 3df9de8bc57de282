import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import type { StormOptions } from "../../simulator/SimulatorOptions.ts";
import type { World } from "../../simulator/state/World.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { ShownMessages } from "../../src/chat/screen/state/ShownMessages.ts";
import type { TranscriptView } from "../../src/chat/screen/state/TranscriptView.ts";
import { MessageSelection } from "../../src/chat/selection/MessageSelection.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";
import type { TdAnswer, TdObject } from "../../src/tdlib/TdObject.ts";
import { processorTime } from "../support/processorTime.ts";
import { writeUnheard } from "../support/writeUnheard.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});

afterEach(() => account.close());

const ids = (model: ChatViewModel) => model.allMessages.map(({ id }) => id);

/** Every message of the chat from `first` to `last`, as TDLib has them. */
async function between(chatId: number, first: number, last: number): Promise<number[]> {
  const found: number[] = [];
  for (let from = last + 1; ; ) {
    const request = {
      "@type": "getChatHistory",
      chat_id: chatId,
      from_message_id: from,
      limit: 100,
    } as const;
    const page = (TdJson.objects(await account.client.query(request), "messages") ?? []).map(
      ({ id }) => id as number,
    );
    found.push(...page.filter((id) => id >= first));
    from = page.at(-1) ?? 0;
    if (from <= first) return found.reverse();
  }
}

test("a chat opens where the user stopped reading and grows without gaps to both ends", async () => {
  const model = await account.open("Slow Hikers");
  const lastRead = model.lastReadInboxMessageId;
  const unread = model.messages.filter((message) => message.id > lastRead);
  expect(unread.length).toBeGreaterThan(0);
  expect(unread.length).toBeLessThan(model.messages.length);
  expect(model.hasNewerMessages).toBe(true);

  for (let page = 0; model.hasNewerMessages && page < 10; page++) await model.loadNewer();
  for (let page = 0; page < 3; page++) await model.loadOlder();
  expect(model.hasNewerMessages).toBe(false);
  const loaded = ids(model);
  expect(loaded).toEqual(await between(model.chatId, loaded[0]!, loaded.at(-1)!));
  expect(model.messages.filter((message) => message.id > lastRead)).toHaveLength(model.unreadCount);
});

test("a chat that was read goes back to its first message", async () => {
  account.close();
  account = await SimulatedAccount.start({ history: 150 });
  const model = await account.open("Slow Hikers", { openAtLatest: true });
  while (model.hasMoreOlder) await model.loadOlder();
  expect(ids(model)).toEqual(Array.from({ length: 150 }, (_, index) => (index + 1) * 2 ** 20));
});

test.each([60, 250])(
  "after a break in which %i messages came the window goes on without a gap",
  async (updates) => {
    account.close();
    const storm = { updates, kinds: ["updateNewMessage"], chatIds: [0] } satisfies StormOptions;
    account = await SimulatedAccount.start({ storm });
    storm.chatIds = [account.chatId("Canal Street 14")];
    const model = await account.open("Canal Street 14", { openAtLatest: true });
    const before = ids(model);
    await account.client.query({ "@type": "testGetDifference" });
    await settled(model, () => ids(model).length > before.length);
    while (model.hasNewerMessages) await model.loadNewer();
    const all = await between(model.chatId, before[0]!, model.messages.at(-1)!.id);
    expect([ids(model), all.length]).toEqual([all, before.length + updates]);
  },
);

describe("when so much was missed that the library tells only of the last", () => {
  const title = "Canal Street 14";
  const worlds = new Map<number, World>();
  const setNetwork = (type: "networkTypeNone" | "networkTypeWiFi") =>
    account.client.query({ "@type": "setNetworkType", type: { "@type": type } });
  const missed = Array.from({ length: 250 }, (_, index) => `Missed ${index + 1}`);
  const texts = (model: ChatViewModel) => model.messages.map(({ text }) => text);

  const write = () => writeUnheard([...worlds.values()][0]!, account.chatId(title), missed);

  beforeEach(async () => {
    account.close();
    worlds.clear();
    account = await SimulatedAccount.start({ worlds, latency: 20 });
  });

  test.each([
    ["on its way", ["One", "Two", "Three"], {}, true],
    ["refused", ["One", "Two"], { refused: 1, isRefusedAtOnce: false }, false],
    ["refused at once", ["One"], { refused: 1, isRefusedAtOnce: true }, false],
  ])("all of it is there around what the user had written, which is %s", async (_, own, answer, isSent) => {
    const model = await account.open(title, { openAtLatest: true });
    const before = texts(model).slice(-20);
    await setNetwork("networkTypeNone");
    account.answers.sendMessage = answer;
    for (const text of own) void model.sendFormatted(text, []);
    await quiet();
    write();
    // Neither the user's own words nor the first of the others are out of sight for a moment.
    const gaps: string[] = [];
    model.addListener(() => {
      if (!texts(model).some((text) => text === own[0] || text === missed[0]))
        gaps.push(texts(model).at(-1)!);
    });
    await setNetwork("networkTypeWiFi");
    await expect.poll(() => texts(model)).toContain(missed[0]);
    while (model.hasNewerMessages) await model.loadNewer();
    await quiet();
    const after = isSent ? [...missed, ...own] : [...own, ...missed];
    expect(texts(model).slice(-before.length - after.length)).toEqual([...before, ...after]);
    expect(gaps).toEqual([]);
  });

  test("it is there in a chat that was empty before", async () => {
    const history = { chat_id: account.chatId(title), remove_from_chat_list: false, revoke: false };
    await account.client.query({ "@type": "deleteChatHistory", ...history });
    const model = await account.open(title);
    expect([texts(model), model.hasMoreOlder]).toEqual([[], false]);
    await setNetwork("networkTypeNone");
    void model.sendFormatted("Anybody?", []);
    await quiet();
    write();
    await setNetwork("networkTypeWiFi");
    await settled(model, () => model.messages.length > 1);
    while (model.hasMoreOlder) await model.loadOlder();
    expect(texts(model)).toEqual([...missed, "Anybody?"]);
  });
});

test("a window that holds all unread messages counts as attached", async () => {
  const model = await account.open("Community Garden");
  expect(model.unreadCount).toBeGreaterThan(0);
  expect(model.hasNewerMessages).toBe(false);
});

test("what arrives while the user reads old messages leaves no gap in the window", async () => {
  const model = await account.open("Ben Okafor");
  const newest = model.messages.at(-1)!.id;
  const [old] = await between(model.chatId, newest - 900 * 2 ** 20, newest);
  expect(await model.loadAroundMessage(old!)).toBe(true);
  expect(model.consumePendingScrollToId()).toBe(old);
  const before = ids(model);

  const request = { "@type": "addLocalMessage", chat_id: model.chatId } as const;
  await account.client.query({
    ...request,
    sender_id: { "@type": "messageSenderUser", user_id: model.peerUserId! },
    input_message_content: { "@type": "inputMessageText", text: { "@type": "formattedText", text: "New" } },
  });
  expect(ids(model)).toEqual(before);

  await model.loadLatestHistory();
  expect(model.messages.at(-1)?.text).toBe("New");
  expect(model.hasNewerMessages).toBe(false);
});

test("what was never sent doesn't end the way back where many messages are missing", async () => {
  const send = async (text: string) => {
    const model = await account.open("Canal Street 14", { openAtLatest: true });
    void model.sendFormatted(text, []);
    await settled(model, () => model.messages.at(-1)!.text === text && !model.messages.at(-1)!.isSending);
    return model;
  };
  const { length } = (await send("Is anybody there?")).messages;
  // The ids of another run don't follow those before it.
  const startAgain = async () => {
    account.close();
    account = await SimulatedAccount.start({}, account);
  };
  await startAgain();
  account.answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
  await send("Nobody ever reads this");
  account.allow("sendMessage");
  await send("Hello");
  await startAgain();
  const model = await account.open("Canal Street 14", { openAtLatest: true });
  for (let pages = 0; pages < 3; pages++) await model.loadOlder();
  expect(model.messages.length).toBeGreaterThan(length);
});

test("a jump to a message that is gone leads to the one after it", async () => {
  const model = await account.open("Ben Okafor");
  const newest = model.messages.at(-1)!.id;
  const [old, next] = await between(model.chatId, newest - 900 * 2 ** 20, newest);
  const request = { "@type": "deleteMessages", chat_id: model.chatId } as const;
  await account.client.query({ ...request, message_ids: [old!], revoke: true });
  expect(await model.loadAroundMessage(old!)).toBe(false);
  expect(model.consumePendingScrollToId()).toBe(next);
});

test("the place where somebody left a chat isn't that of a message that was never sent", async () => {
  const model = await account.open("Canal Street 14", { openAtLatest: true });
  account.answers.sendMessage = { refused: 1, isRefusedAtOnce: true };
  await model.sendFormatted("Nobody ever reads this", []);
  const failed = model.messages.at(-1)!;
  expect(failed.isFailed).toBe(true);
  const shown = new ShownMessages(model, undefined, () => {});
  shown.update(undefined);
  const row = shown.entries.keyOf(failed.id)!;
  const view = { distanceToEnd: 500, anchor: { row, top: 40 }, boxOf: () => ({ top: 0, bottom: 50 }) };
  shown.view = view as unknown as TranscriptView;
  expect(model.message(shown.anchor!.messageId)).toMatchObject({ isFailed: false });
});

test("a page that brings nothing new changes neither the list nor its records", async () => {
  const model = await account.open("Ana Ferreira", { openAtLatest: true });
  const list = model.messages;
  const records = [...list];
  await quiet();
  await model.loadAroundMessage(records.at(-1)!.id);
  await model.loadLatestHistory();
  for (const record of records.slice(-20)) expect(model.message(record.id)).toBe(record);
});

test("one new message is another list, one changed message another record in the same list", async () => {
  const model = await account.open("Oscar Nyström");
  await quiet();
  const list = model.messages;
  const before = [...list];
  const target = before.findLast((message) => message.reactions.length === 0 && !message.isService)!;
  await model.addReaction(target.id, "👍");
  await settled(model, () => model.message(target.id)!.reactions.length === 1);
  expect(model.messages).toBe(list);
  expect(model.messages.filter((message, index) => message !== before[index])).toHaveLength(1);

  model.sendFormatted("Hello", []);
  expect(model.messages).not.toBe(list);
  expect(model.messages).toHaveLength(list.length + 1);
});

test("a thousand updates a second make no more notifications than frames", async () => {
  account.close();
  const kinds = ["updateChatAction", "updateFile", "updateMessageInteractionInfo"] as const;
  account = await SimulatedAccount.start({ storm: { updates: 1000, perSecond: 2000, kinds } });
  const model = await account.open("Lindqvists");
  await quiet();
  const before = [...model.messages];
  let notifications = 0;
  model.addListener(() => {
    notifications += 1;
  });
  const started = performance.now();
  await account.client.query({ "@type": "testGetDifference" });
  // All may have arrived before the first frame.
  await expect.poll(() => notifications).toBeGreaterThan(0);
  const frames = (performance.now() - started) / 16;
  expect(notifications).toBeLessThanOrEqual(frames + 2);
  // Reactions go to the newest message only.
  expect(model.messages.filter((message, index) => message !== before[index]).length).toBeLessThanOrEqual(1);
});

test("opening, jumping and receiving ask the same of a long chat as of a short one", async () => {
  account.close();
  account = await SimulatedAccount.start({ history: 200_000 });
  const count = async (title: string) => {
    const before = account.library.sent.length;
    const model = await account.open(title, { openAtLatest: true });
    await model.loadAroundMessage(model.messages[5]!.id);
    await model.loadLatestHistory();
    const history = account.library.sent
      .slice(before)
      .filter((request) => request["@type"] === "getChatHistory");
    return { requests: history.length, loaded: model.allMessages.length };
  };
  expect(await count("Canal Street 14")).toEqual(await count("Slow Hikers"));
});

test("reading to the end tells Telegram once and the program's counters at once", async () => {
  const model = await account.open("Ana Ferreira");
  const heard: unknown[] = [];
  account.client.subscribe().listen((update) => {
    if (update["@type"] === "zelkUnreadDelta" && update.chat_list["@type"] === "chatListMain")
      heard.push([update.chat_delta, update.message_delta]);
  });
  const newest = model.messages.at(-1)!.id;
  const viewed = () => account.sent("viewMessages").filter((request) => request.chat_id === model.chatId);
  const unread = model.unreadCount;
  await model.markLoadedMessagesRead();
  await model.markLoadedMessagesRead();
  expect(viewed()).toMatchObject([{ message_ids: [newest], force_read: true }]);
  expect(heard).toEqual([[-1, -unread]]);
  expect(model.unreadCount).toBe(0);

  const empty = await account.open("Ana Ferreira");
  account.tell({
    "@type": "zelkChatHistoryCleared",
    chat_id: empty.chatId,
    last_message_id: empty.messages.at(-1)!.id,
  });
  await empty.markLoadedMessagesRead();
  expect(heard).toHaveLength(1);
});

test("hidden messages leave the list, count as read and come back", async () => {
  const model = await account.open("Lindqvists");
  const all = [...model.messages];
  const hidden = all.filter(
    ({ text, isOutgoing, isService }) => /e/i.test(text) && !isOutgoing && !isService,
  );
  expect(hidden.length).toBeGreaterThan(3);
  account.keywords.add("e");
  expect(model.messages).toEqual(all.filter((message) => !hidden.includes(message)));
  const reported = account.sent("viewMessages").flatMap((request) => request.message_ids);
  const boundary = model.messages.at(-1)!.id;
  expect(reported).toEqual(hidden.map(({ id }) => id).filter((id) => id < boundary));
  account.keywords.remove("e");
  expect(model.messages).toEqual(all);
});

test("names of senders, answered messages and users who joined are filled in", async () => {
  const model = await account.open("Slow Hikers", { openAtLatest: true });
  for (let page = 0; page < 5; page++) await model.loadOlder();
  await quiet();
  const others = model.messages.filter((message) => !message.isOutgoing && !message.isService);
  expect(others.filter((message) => !message.senderName)).toEqual([]);
  const replies = model.messages.filter((message) => message.replyToMessageId !== undefined);
  expect(replies.length).toBeGreaterThan(0);
  for (const reply of replies) {
    expect(reply.replyToText).toBeTruthy();
    expect(reply.replyToSenderName).toBeTruthy();
  }
});

test("an answer says whose message of another chat it answers, or that it was deleted", async () => {
  const model = await account.open("Ana Ferreira", { openAtLatest: true });
  const { id: last } = model.messages.at(-1)!;
  const chat_id = model.chatId;
  const receive = async (step: number, reply_to: object) => {
    const id = last + step * 2 ** 20;
    const content = { "@type": "messageText", text: { "@type": "formattedText", text: "Yes" } };
    const message = { "@type": "message", id, chat_id, content, reply_to };
    account.tell({ "@type": "updateNewMessage", message });
    await quiet();
    return model.message(id)!;
  };
  const reply = { "@type": "messageReplyToMessage" };
  const origin = { "@type": "messageOriginUser", sender_user_id: model.peerUserId };
  const quote = { text: { text: "Anybody there?" } };
  expect(await receive(1, { ...reply, origin, quote, origin_send_date: 7 })).toMatchObject({
    replyToText: "Anybody there?",
    replyToSenderName: "Ana Ferreira",
    replyToDate: 7,
  });
  account.refuse("getRepliedMessage", "404 Not Found");
  expect((await receive(2, { ...reply, chat_id, message_id: 5 })).replyToIsDeleted).toBe(true);
});

test("a chat opens without the server, with what was read before", async () => {
  for (const title of ["Canal Street 14", "Slow Hikers", "Ben Okafor"]) {
    const before = await account.open(title);
    const read = ids(before);
    before.dispose();
    account.answers["*"] = { takes: 60_000 };
    const started = processorTime();
    expect(ids(await account.open(title)), title).toEqual(expect.arrayContaining(read));
    expect(processorTime() - started, title).toBeLessThan(2_000);
    delete account.answers["*"];
  }
});

test("a single message found on this device is shown without the newest one beside it", async () => {
  const query = account.client.queryTo.bind(account.client);
  const known = await account.open("Ben Okafor", { openAtLatest: true });
  const newest = known.messages.at(-1)!.id;
  const [old] = await between(known.chatId, newest - 900 * 2 ** 20, newest);
  let answer = () => {};
  const server = new Promise<void>((resolve) => {
    answer = resolve;
  });
  account.client.queryTo = async (request, clientId) => {
    const reply = await query(request, clientId);
    if (request["@type"] !== "getChatHistory") return reply;
    if ((request as TdObject).only_local) {
      const { messages } = reply as TdAnswer<"getChatHistory">;
      return { ...reply, messages: messages.filter((message) => message?.id === old) };
    }
    await server;
    return reply;
  };
  const model = await account.open("Ben Okafor", { initialMessageId: old });
  expect(ids(model)).toEqual([old]);
  expect(model.hasNewerMessages).toBe(true);
  answer();
  await settled(model, () => model.messages.length > 1);
  const loaded = ids(model);
  expect(loaded).toEqual(await between(model.chatId, loaded[0]!, loaded.at(-1)!));
});

test("what belongs to the messages comes later when Telegram can't answer at first", async () => {
  const requests = ["searchChatMessages", "getChatAdministrators", "getRepliedMessage"] as const;
  for (const request of requests) account.refuse(request, "500 Internal Server Error");
  const model = await account.open("Scrapbook");
  await quiet();
  const here = () => ({
    isPinned: model.pinnedMessage !== undefined,
    hasOwner: model.messages.some(({ senderRole }) => senderRole === "owner"),
    unquoted: model.messages.filter((one) => one.replyToMessageId && !one.replyToSenderName).length,
  });
  expect(here()).toMatchObject({ isPinned: false, hasOwner: false });
  for (const request of requests) account.allow(request);
  await vi.waitFor(() => expect(here()).toEqual({ isPinned: true, hasOwner: true, unquoted: 0 }), 10_000);
});

test.each(["Canal Street 14", "Karin Lindqvist"])(
  "%s is asked for its messages beside itself, and once",
  async (title) => {
    const model = account.model(title);
    model.onAppear();
    await Promise.resolve();
    const questions = () =>
      account
        .sent("getChatHistory")
        .map((sent) => `${TdJson.integer(sent, "from_message_id")} ${sent.only_local}`);
    expect(questions()).toEqual([expect.stringMatching(/^[1-9]\d+ true$/)]);
    await vi.waitFor(() => expect(model.isInitialLoadDone).toBe(true));
    expect(new Set(questions()).size).toBe(questions().length);
  },
);

test("a chat that somebody only passed by isn't loaded", async () => {
  account.close();
  account = await SimulatedAccount.start({ distance: 10 });
  for (const title of ["Oscar Nyström", "Ben Okafor"]) {
    const model = account.model(title);
    model.onAppear();
    model.onDisappear();
    model.dispose();
  }
  await account.open("Canal Street 14");
  await quiet();
  const asked = ["getChatHistory", "searchChatMessages", "getChatAvailableMessageSenders"].flatMap((type) =>
    account.sent(type).map(({ chat_id }) => chat_id),
  );
  expect(new Set(asked)).toEqual(new Set([account.chatId("Canal Street 14")]));
});

test("what was selected stays so when the reader goes to the newest messages, until it is deleted", async () => {
  const model = await account.open("Canal Street 14");
  for (let page = 0; page < 3; page++) await model.loadOlder();
  const { id } = model.messages[0]!;
  await model.loadAroundMessage(id);
  const selection = new MessageSelection(model);
  selection.begin(id);
  await model.loadLatestHistory();
  expect([model.message(id), selection.ids]).toEqual([undefined, [id]]);
  account.tell({
    "@type": "updateDeleteMessages",
    chat_id: model.chatId,
    message_ids: [id],
    is_permanent: true,
    from_cache: false,
  });
  await quiet();
  expect(selection.isActive).toBe(false);
});
