/*
 * Follows messages from `sendMessage` to their end as the client reports it: arrived under a new
 * id, refused, deleted, held back for a network or a date, or taken up again after a restart. A
 * sending is answered with a pending message and its outcome comes later as an update, so the
 * tests wait with `until` before they look at the history. Most share `client` and `chat_id`,
 * which are set up anew before each test. Those that need a clock or stored files of their own
 * open further clients and close them themselves.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import type * as td from "../protocol/generated/td.ts";
import { MemoryFileStore } from "./core/FileStore.ts";
import { SimulatorClient } from "./testing/SimulatorClient.ts";

let client: SimulatorClient;
let chat_id: number;

beforeEach(async () => {
  // The latency is short against the pauses of 40 in the tests below, after which a message would
  // have arrived if it could.
  client = await SimulatorClient.signedIn({ latency: 5 });
  const { user_ids } = await client.ask("searchContacts", { query: "Ben", limit: 1 });
  chat_id = (await client.ask("createPrivateChat", { user_id: user_ids[0] })).id;
});
afterEach(() => {
  client.close();
  expect(client.faults).toEqual([]);
});

/**
 * The default is read at each call, so it follows the `chat_id` that was set for the running test.
 */
const send = (text: string, to = chat_id) =>
  client.ask("sendMessage", {
    chat_id: to,
    input_message_content: { "@type": "inputMessageText", text: { "@type": "formattedText", text } },
  });

const textOf = ({ content }: td.message) => (content["@type"] === "messageText" ? content.text.text : "");

test("messages arrive in the order in which they were sent, under new ids", async () => {
  const sent = [await send("one"), await send("two"), await send("three")];
  expect(sent.map(({ sending_state }) => sending_state?.["@type"])).toEqual(
    Array(3).fill("messageSendingStatePending"),
  );
  // "three" was sent last, so if the order is kept, the other two have been told by now.
  await client.until("updateMessageSendSucceeded", ({ message }) => textOf(message) === "three");
  const arrived = client.all("updateMessageSendSucceeded");
  expect(arrived.map(({ old_message_id }) => old_message_id)).toEqual(sent.map(({ id }) => id));
  const messages = await client.history({ chat_id, limit: 3 });
  expect(messages.map(textOf)).toEqual(["three", "two", "one"]);
  // The history starts with the newest message, so the arrivals have to be turned round before
  // they compare.
  expect(messages.map(({ id }) => id)).toEqual(arrived.map(({ message }) => message.id).reverse());
});

test("what arrived is deleted also by the id that it had on its way", async () => {
  const { id } = await send("Taken back");
  const { message } = await client.until("updateMessageSendSucceeded");
  // The message has lost this id on arrival. The update has to name the new one, by which it is
  // known now.
  await client.ask("deleteMessages", { chat_id, message_ids: [id], revoke: true });
  expect(client.all("updateDeleteMessages")).toMatchObject([{ message_ids: [message.id] }]);
});

test("a text that Telegram refuses stays as a failed message that can't be retried", async () => {
  // Telegram allows 4096 characters in a text. The call itself still succeeds, and the refusal
  // comes as an update.
  const pending = await send("x".repeat(5000));
  const failed = await client.until("updateMessageSendFailed");
  expect(failed).toMatchObject({ old_message_id: pending.id, error: { message: "MESSAGE_TOO_LONG" } });
  expect(failed.message.sending_state).toMatchObject({
    "@type": "messageSendingStateFailed",
    can_retry: false,
  });
  const messages = await client.history({ chat_id, limit: 1 });
  expect(messages[0]?.id).toBe(failed.message.id);
});

test("without a network messages wait, and leave when it is back", async () => {
  await client.ask("setNetworkType", { type: { "@type": "networkTypeNone" } });
  await send("patience");
  // Eight times the latency: had the text left without a network, its arrival would be told by
  // now.
  await new Promise((resolve) => setTimeout(resolve, 40));
  expect(client.all("updateMessageSendSucceeded")).toEqual([]);
  await client.ask("setNetworkType", { type: { "@type": "networkTypeWiFi" } });
  const { message } = await client.until("updateMessageSendSucceeded");
  expect(textOf(message)).toBe("patience");
});

test("a client that closes while it sends says nothing more", async () => {
  await send("too late");
  await client.ask("close", {});
  await new Promise((resolve) => setTimeout(resolve, 40));
  // The closed state has to be the last update, so neither success nor failure of the text came
  // after it.
  expect(client.updates.at(-1)).toMatchObject({
    authorization_state: { "@type": "authorizationStateClosed" },
  });
});

test("what waits in a private group goes without a word more when its writer is put out", async () => {
  // The hook after the test closes only the client that the variable holds, so the former one is
  // closed here. The new one needs 20 for a sending, which leaves time to leave the group before
  // the text arrives.
  client.close();
  client = await SimulatorClient.signedIn({ answers: { sendMessage: { takes: 20 } } });
  const { chat_ids } = await client.ask("searchChats", { query: "Transit app", limit: 1 });
  const group = chat_ids[0]!;
  const { id } = await send("Too late", group);
  await client.ask("leaveChat", { chat_id: group });
  const gone = await client.until("updateDeleteMessages");
  // Not permanent, because nobody deleted the messages: they are only out of reach for someone who
  // has left.
  expect(gone).toMatchObject({ chat_id: group, is_permanent: false, from_cache: false });
  // Other messages of the group may go in the same update, so the id only has to be among them.
  expect(gone.message_ids).toContain(id);
  expect(client.all("updateChatLastMessage").at(-1)).not.toHaveProperty("last_message");
  // Twice the time of the sending, so a failure that is told late would be seen too.
  await new Promise((resolve) => setTimeout(resolve, 40));
  expect(client.all("updateMessageSendFailed")).toEqual([]);
  // Back in the group, its history shows whether the text got through after all.
  await client.ask("joinChat", { chat_id: group });
  const messages = await client.history({ chat_id: group, limit: 5 });
  expect(messages.map(textOf)).not.toContain("Too late");
});

test("a bot answers", async () => {
  const { id } = await client.ask("searchPublicChat", { username: "citytram_bot" });
  await send("/help", id);
  // Own texts are told by the same update, so outgoing ones are passed over to reach the answer.
  const { message } = await client.until("updateNewMessage", ({ message }) => !message.is_outgoing);
  expect(textOf(message)).toContain("name of a stop");
});

/**
 * A test can pass a client of its own, but `chat_id` stays the one that the shared client found,
 * so the chat must have the same id for both.
 */
const schedule = (text: string, send_date: number, to = client) =>
  to.ask("sendMessage", {
    chat_id,
    options: {
      "@type": "messageSendOptions",
      scheduling_state: { "@type": "messageSchedulingStateSendAtDate", send_date },
    },
    input_message_content: { "@type": "inputMessageText", text: { "@type": "formattedText", text } },
  });

test("a scheduled text is in the chat when its time has come", async () => {
  // Rounding down makes the wait anything up to one second: at 10.9 the text is due at 11, a tenth
  // later.
  await schedule("Later", Math.floor(Date.now() / 1000) + 1);
  const [before] = await client.history({ chat_id, limit: 1 });
  expect(textOf(before!)).not.toBe("Later");
  // A scheduled text can be told by this update while it still waits. The one that counts has no
  // scheduling state any more.
  await client.until(
    "updateNewMessage",
    ({ message }) => !message.scheduling_state && textOf(message) === "Later",
  );
  const [after] = await client.history({ chat_id, limit: 1 });
  expect(textOf(after!)).toBe("Later");
});

test("texts for the same time come in the order in which they were scheduled", async () => {
  // This client takes its time from here, so the test decides how long each text has to wait.
  let now = 1_800_000_000;
  const timed = await SimulatorClient.signedIn({ now: () => now });
  const texts = ["First", "Second", "Third"];
  // The waits are 4, 3 and 2 seconds, so timers that ran each for itself would bring "Third"
  // first.
  for (const text of texts) {
    await schedule(text, 1_800_000_004, timed);
    // The clock may move only when the text is on the schedule, or its wait would be reckoned from
    // a later time.
    await timed.until(
      "updateMessageSendSucceeded",
      ({ message }) => Boolean(message.scheduling_state) && textOf(message) === text,
    );
    // So the last one has the shortest to wait.
    now += 1;
  }
  const isThere = ({ message }: td.updateNewMessage) =>
    !message.scheduling_state && texts.includes(textOf(message));
  // In the right order "Third" is the last to come, so the list is complete once it is there.
  await timed.until("updateNewMessage", (update) => isThere(update) && textOf(update.message) === "Third");
  expect(
    timed
      .all("updateNewMessage")
      .filter(isThere)
      .map(({ message }) => textOf(message)),
  ).toEqual(texts);
  timed.close();
});

test("drafts and texts are there again after a restart", async () => {
  // Both clients get the same store, which is how the second one can know what the first one did.
  const files = new MemoryFileStore();
  const before = await SimulatorClient.signedIn({ files });
  const target = (await before.ask("searchContacts", { query: "Ben", limit: 1 })).user_ids[0]!;
  const text = (words: string) => ({ "@type": "formattedText", text: words }) as const;
  await before.ask("sendMessage", {
    chat_id: target,
    input_message_content: { "@type": "inputMessageText", text: text("Sent") },
  });
  // The first text has to arrive before the network goes, so that the store holds one text that
  // was sent and one that waits.
  await before.until("updateMessageSendSucceeded");
  await before.ask("setNetworkType", { type: { "@type": "networkTypeNone" } });
  await before.ask("sendMessage", {
    chat_id: target,
    input_message_content: { "@type": "inputMessageText", text: text("On its way") },
  });
  const content = { "@type": "draftMessageContentText", text: text("Begun") } as const;
  await before.ask("setChatDraftMessage", {
    chat_id: target,
    draft_message: { "@type": "draftMessage", content },
  });
  await before.ask("close", {});
  // Waits for the end of the first client, so that the next one doesn't read the store while this
  // one still uses it.
  await before.until("updateAuthorizationState", (update) =>
    /Closed/.test(update.authorization_state["@type"]),
  );
  before.close();

  const after = await SimulatorClient.signedIn({ files });
  const chat = await after.ask("createPrivateChat", { user_id: target });
  expect(chat.draft_message).toMatchObject({ content: { text: { text: "Begun" } } });
  // Nobody sends the text again: the new client has a network, and what waited leaves by itself.
  await after.until("updateMessageSendSucceeded");
  const messages = await after.history({ chat_id: chat.id, limit: 2 });
  expect(messages.map(textOf)).toEqual(["On its way", "Sent"]);
  after.close();
});

test("a draft that the user deleted isn't there again after a restart", async () => {
  const files = new MemoryFileStore();
  const open = async () => {
    const opened = await SimulatorClient.signedIn({ files });
    const { user_ids } = await opened.ask("searchContacts", { query: "Ben", limit: 1 });
    const { id, draft_message } = await opened.ask("createPrivateChat", { user_id: user_ids[0] });
    return { opened, id, draft_message };
  };
  const before = await open();
  // The chat has a draft from the start. Without this check, its absence after the restart would
  // prove nothing.
  expect(before.draft_message).toBeDefined();
  // Leaving out `draft_message` removes the draft.
  await before.opened.ask("setChatDraftMessage", { chat_id: before.id });
  await before.opened.ask("close", {});
  await before.opened.until("updateAuthorizationState", (update) =>
    /Closed/.test(update.authorization_state["@type"]),
  );
  before.opened.close();
  const after = await open();
  expect(after.draft_message).toBeUndefined();
  after.opened.close();
});

test("scheduled texts stay beside each other and beside what is sent meanwhile, also after a restart", async () => {
  const files = new MemoryFileStore();
  const before = await SimulatorClient.signedIn({ files });
  const { id: me } = await before.ask("getMe", {});
  // In the chat with oneself nobody answers, so "Now" stays the newest message.
  const { id: own } = await before.ask("createPrivateChat", { user_id: me });
  const later = {
    "@type": "messageSendOptions",
    scheduling_state: {
      "@type": "messageSchedulingStateSendAtDate",
      send_date: Math.floor(Date.now() / 1000) + 3600,
    },
  } as const;
  for (const [text, options] of [
    ["One", later],
    ["Two", later],
    ["Now", undefined],
  ] as const) {
    await before.ask("sendMessage", {
      chat_id: own,
      options,
      input_message_content: { "@type": "inputMessageText", text: { "@type": "formattedText", text } },
    });
    // If two texts got the same id on arrival, one would take the other's place and be missing
    // from the lists below.
    await before.until("updateMessageSendSucceeded", ({ message }) => textOf(message) === text);
  }
  // Sorted, because only the presence of the texts counts here and not their order.
  const scheduled = async (client: SimulatorClient) =>
    (await client.ask("getChatScheduledMessages", { chat_id: own })).messages
      .map((one) => textOf(one!))
      .sort();
  expect(await scheduled(before)).toEqual(["One", "Two"]);
  await before.ask("close", {});
  await before.until("updateAuthorizationState", (update) =>
    /Closed/.test(update.authorization_state["@type"]),
  );
  before.close();

  const after = await SimulatorClient.signedIn({ files });
  expect(await scheduled(after)).toEqual(["One", "Two"]);
  // With a limit of 1 this also shows that no scheduled text has slipped into the history behind
  // "Now".
  expect((await after.history({ chat_id: own, limit: 1 })).map(textOf)).toEqual(["Now"]);
  after.close();
});
