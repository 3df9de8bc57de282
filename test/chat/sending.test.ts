import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { forwardMessagesWithOptions } from "../../src/chat/model/actions/forwardMessages.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import type { SendFailure } from "../../src/chat/model/records/SendFailure.ts";
import type { TextEntityInput } from "../../src/chat/model/records/TextEntityInput.ts";
import { MessageSelection } from "../../src/chat/selection/MessageSelection.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});

afterEach(() => {
  vi.useRealTimers();
  account.close();
});

const bold = (offset: number, length: number): TextEntityInput => ({
  "@type": "textEntity",
  offset,
  length,
  type: { "@type": "textEntityTypeBold" },
});

const texts = (model: ChatViewModel, count: number) => model.messages.slice(-count).map(({ text }) => text);

const failuresOf = (model: ChatViewModel) => {
  const failures: SendFailure[] = [];
  model.sendFailures.listen((failure) => failures.push(failure));
  return failures;
};

/** TDLib has named the message, and Telegram gets it when the test says so. */
async function sendSlowly(text: string): Promise<{ readonly model: ChatViewModel; readonly id: number }> {
  account.close();
  account = await SimulatedAccount.start({ latency: 1_000_000 });
  const model = await account.open("Oscar Nyström");
  const named = account.until((update) => update["@type"] === "updateNewMessage");
  void model.sendFormatted(text, []);
  await named;
  return { model, id: model.messages.at(-1)!.id };
}

async function arrive({ chatId: chat_id }: ChatViewModel, id: number): Promise<void> {
  const message = await account.client.query({ "@type": "getMessage", chat_id, message_id: id });
  account.tell({
    "@type": "updateMessageSendSucceeded",
    old_message_id: id,
    message: { ...message, id: id + 2 ** 20, sending_state: undefined },
  });
}

test("a sent text is in the list at once and keeps its row while it gets its ids", async () => {
  const model = await account.open("Oscar Nyström");
  const { length } = model.messages;
  model.sendFormatted("On my way", [bold(0, 2)]);
  const bubble = model.messages.at(-1)!;
  expect(bubble).toMatchObject({ text: "On my way", isSending: true, isOutgoing: true });
  await settled(model, () => !model.messages.at(-1)!.isSending);
  const sent = model.messages.at(-1)!;
  expect(sent).toMatchObject({ text: "On my way", isFailed: false });
  expect(sent.id).not.toBe(bubble.id);
  expect(model.rowKey(sent.id)).toBe(model.rowKey(bubble.id));
  expect(model.messages).toHaveLength(length + 1);
});

test("what is done with a message while it is being sent counts for the message that arrives", async () => {
  const { model, id } = await sendSlowly("On my way");
  const selection = new MessageSelection(model);
  selection.begin(id);
  await arrive(model, id);
  await quiet();
  const sent = model.messages.at(-1)!;
  expect(sent).toMatchObject({ text: "On my way", isSending: false });
  expect(model.message(id)).toBe(sent);
  expect(selection.ids).toEqual([sent.id]);
  void model.deleteMessages([id]);
  await expect.poll(() => account.sent("deleteMessages").at(-1)).toMatchObject({ message_ids: [sent.id] });
  expect(selection.isActive).toBe(false);
});

test("a message that arrives while the chat jumps elsewhere isn't there once more with a clock", async () => {
  const { model, id } = await sendSlowly("On my way");
  const { client } = account;
  const queryTo = client.queryTo.bind(client) as (...query: unknown[]) => Promise<never>;
  // This device doesn't have the message that the jump leads to, and the server's page never comes.
  client.queryTo = (request, clientId) =>
    "only_local" in request && !request.only_local ? new Promise(() => {}) : queryTo(request, clientId);
  const jump = model.loadAroundMessage(id - 8);
  await quiet();
  await arrive(model, id);
  await jump;
  await quiet();
  expect(model.messages.filter(({ text }) => text === "On my way")).toMatchObject([{ isSending: false }]);
});

test("a message sent from old history appears at the newest end", async () => {
  const model = await account.open("Ben Okafor");
  const [target] = model.messages;
  for (let page = 0; page < 5; page++) await model.loadOlder();
  await model.loadAroundMessage(model.messages[0]!.id);
  expect(model.hasNewerMessages).toBe(true);
  model.sendFormatted("Back again", []);
  await settled(
    model,
    () => model.messages.at(-1)!.text === "Back again" && !model.messages.at(-1)!.isSending,
  );
  expect(model.hasNewerMessages).toBe(false);
  expect(model.messages.at(-1)!.id).toBeGreaterThan(target!.id);
});

test("messages keep their order on screen while a slow server takes one after the other", async () => {
  account.close();
  account = await SimulatedAccount.start({ latency: 30 });
  const model = await account.open("Oscar Nyström");
  const words = ["One", "Two", "Three"];
  const { length } = model.messages;
  const orders = new Set<string>();
  model.addListener(() =>
    orders.add(
      model.messages
        .slice(length)
        .map(({ text }) => text)
        .join(" "),
    ),
  );
  for (const word of words) {
    model.sendFormatted(word, []);
    await new Promise((resolve) => setTimeout(resolve, 10));
  }
  await settled(model, () => !model.messages.some((message) => message.isSending));
  expect([...orders]).toEqual(["One", "One Two", "One Two Three"]);
});

test("everything arrives in the order in which it was said", async () => {
  let finish = () => {};
  account.prepare = (item) => new Promise((resolve) => (finish = () => resolve(item)));
  const model = await account.open("Oscar Nyström");
  const old = model.messages.findLast(
    (message) => message.isOutgoing && message.contentType === "messageText",
  )!;
  await account.files.write("/a.jpg", new Uint8Array([1]));
  const items = [{ path: "/a.jpg", kind: "photo" as const }];
  const sending = model.sendMediaBundle({ items, caption: "Look", sendAsFile: false, quality: "compressed" });
  model.setDraft("First", []);
  model.sendFormatted("First", []);
  const edit = model.editMessageText(old.id, "Changed", []);
  model.sendFormatted("Second", []);
  expect(texts(model, 2)).toEqual(["First", "Second"]);
  // It waits for no picture.
  await edit;
  expect(account.sent("sendMessage")).toEqual([]);
  finish();
  await sending;
  await settled(model, () => !model.messages.some((message) => message.isSending));
  const words = account
    .sent("sendMessage")
    .map((request) => /"text":"(\w+)"/.exec(JSON.stringify(request))![1]);
  expect(words).toEqual(["Look", "First", "Second"]);
});

test("a text that Telegram refuses stays as a failed message beside what is written by then, and outlives the screen", async () => {
  const model = await account.open("Oscar Nyström");
  const failures = failuresOf(model);
  const answered = model.messages.at(-1)!;
  account.refuse("sendMessage", "Too slow");
  model.setReply(answered);
  void model.sendFormatted("Old words", [bold(0, 3)]);
  expect([model.draftText, model.replyTo]).toEqual(["", undefined]);
  await settled(model, () => failures.length > 0);
  const refused = { text: "Old words", failureReason: "Too slow", replyToMessageId: answered.id };
  expect(model.messages.at(-1)).toMatchObject(refused);
  expect(failures).toMatchObject([{ keptAs: "message" }]);
  expect([model.draftText, model.replyTo]).toEqual(["", undefined]);
  model.setDraft("New words", []);
  await model.retryMessage(model.messages.at(-1)!.id);
  expect(model.messages.at(-1)).toMatchObject({ text: "Old words", isSending: true });
  await settled(model, () => model.messages.at(-1)!.isFailed);

  model.onDisappear();
  model.dispose();
  const again = await account.open("Oscar Nyström");
  expect(again.draftText).toBe("New words");
  expect(again.messages.at(-1)).toMatchObject({ text: "Old words", isFailed: true });
});

test("an answer refused after its chat was closed waits there, and still answers when it goes again", async () => {
  const model = await account.open("Oscar Nyström");
  const answered = model.messages.at(-1)!;
  await account.files.write("/a.ogg", new Uint8Array([1]));
  account.refuse("sendMessage");
  model.setReply(answered);
  model.sendVoice("/a.ogg", 3);
  void model.sendFormatted("Did you hear?", []);
  model.onDisappear();
  model.dispose();
  await quiet();
  const again = await account.open("Oscar Nyström");
  const [voice, text] = again.messages.slice(-2);
  expect(voice).toMatchObject({ contentType: "messageVoiceNote", isFailed: true });
  expect(text).toMatchObject({ text: "Did you hear?", isFailed: true });
  account.allow("sendMessage");
  const before = account.sent("sendMessage").length;
  await again.retryMessage(voice!.id);
  await again.retryMessage(text!.id);
  await settled(again, () => again.messages.every(({ isFailed, isSending }) => !isFailed && !isSending));
  expect(again.messages.slice(-2).map(({ contentType }) => contentType)).toEqual([
    "messageVoiceNote",
    "messageText",
  ]);
  expect(account.sent("sendMessage").slice(before)).toMatchObject([
    { reply_to: { message_id: answered.id } },
    {},
  ]);
});

test("a failed message stays where it was written, however long the chat goes on", async () => {
  const model = await account.open("Canal Street 14", { openAtLatest: true });
  const before = model.messages.at(-1)!.id;
  account.refuse("sendMessage");
  void model.sendFormatted("Where are you?", []);
  model.setDraft("Next", []);
  await settled(model, () => model.messages.at(-1)!.isFailed);
  model.onDisappear();
  model.dispose();
  account.allow("sendMessage");
  const other = await account.open("Canal Street 14", { openAtLatest: true });
  for (let count = 0; count < 60; count++) void other.sendFormatted(`After ${count}`, []);
  await settled(other, () => other.messages.at(-1)!.text === "After 59" && !other.messages.at(-1)!.isSending);
  other.onDisappear();
  other.dispose();

  const again = await account.open("Canal Street 14", { openAtLatest: true });
  expect(again.messages.filter(({ isFailed }) => isFailed)).toEqual([]);
  while (!again.messages.some(({ id }) => id === before)) await again.loadOlder();
  const index = again.messages.findIndex(({ id }) => id === before);
  expect(again.messages.slice(index, index + 3)).toMatchObject([
    { id: before },
    { text: "Where are you?", isFailed: true },
    { text: "After 0" },
  ]);
  await again.retryMessage(again.messages[index + 1]!.id);
  await settled(again, () => again.messages.every(({ isFailed, isSending }) => !isFailed && !isSending));
  expect(texts(again, 2)).toEqual(["After 59", "Where are you?"]);
});

test("a message that failed stays behind one that was written before it and arrives later", async () => {
  const { model, id } = await sendSlowly("One");
  account.refuse("sendMessage");
  void model.sendFormatted("Two", []);
  model.setDraft("Three", []);
  await settled(model, () => model.messages.some(({ isFailed }) => isFailed));
  await arrive(model, id);
  await settled(model, () => !model.messages.some(({ isSending }) => isSending));
  expect(texts(model, 2)).toEqual(["One", "Two"]);
});

test("a picture refused after its chat was closed waits there with its caption, to be sent again or deleted", async () => {
  const model = await account.open("Oscar Nyström");
  await account.files.write("/a.jpg", new Uint8Array([1]));
  account.refuse("sendMessage");
  const items = [{ path: "/a.jpg", kind: "photo" as const }];
  void model.sendMediaBundle({ items, caption: "Look", sendAsFile: false, quality: "original" });
  model.onDisappear();
  model.dispose();
  await quiet();
  const again = await account.open("Oscar Nyström");
  const refused = again.messages.at(-1)!;
  expect(refused).toMatchObject({ text: "Look", isFailed: true, failureReason: "REFUSED" });
  expect(account.account.files.cachedPath(refused.image!.id)).toBe("/a.jpg");
  account.allow("sendMessage");
  await again.retryMessage(again.messages.at(-1)!.id);
  await quiet();
  expect(again.messages.at(-1)).toMatchObject({ contentType: "messagePhoto", text: "Look", isFailed: false });
  again.onDisappear();
  const { messages } = await account.open("Oscar Nyström");
  expect(messages.filter(({ text }) => text === "Look")).toHaveLength(1);
});

test.each([true, false])(
  "a failed text that is sent again by two taps goes out once, and not into the field; refused at once: %s",
  async (isRefusedAtOnce) => {
    account.answers.sendMessage = { refused: 1, error: "429 Too Many Requests", isRefusedAtOnce };
    const model = await account.open("Oscar Nyström");
    void model.sendFormatted("Hello", []);
    model.setDraft("Next", []);
    await settled(model, () => model.messages.at(-1)!.isFailed);
    const { id } = model.messages.at(-1)!;
    account.answers.sendMessage = {};
    await Promise.all([model.retryMessage(id), model.retryMessage(id)]);
    await quiet();
    expect(model.messages.slice(-2).filter(({ text }) => text === "Hello")).toMatchObject([
      { isFailed: false },
    ]);
    expect(model.draftText).toBe("Next");
  },
);

test("what Telegram refuses to send later is there once, though the library dies in that moment", async () => {
  account.close();
  account = await SimulatedAccount.start({ distance: 20 });
  account.answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
  const isRefused = account.until((update) => update["@type"] === "updateMessageSendFailed");
  const tomorrow = new Date(Date.now() + 86_400_000);
  void (await account.open("Oscar Nyström")).sendFormatted("Happy birthday", [], tomorrow);
  await isRefused;
  account.close();
  account = await SimulatedAccount.start({}, account);
  const model = await account.open("Oscar Nyström");
  await quiet();
  const { chatId: chat_id } = model;
  const later = await account.client.query({ "@type": "getChatScheduledMessages", chat_id });
  expect(model.messages.filter(({ isFailed }) => isFailed).length + later.messages.length).toBe(1);
});

test("TDLib's echo of an earlier draft doesn't bring back a sent text", async () => {
  const model = await account.open("Oscar Nyström");
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  model.setDraft("Sent soon", []);
  vi.advanceTimersByTime(750);
  model.sendFormatted("Sent soon", []);
  vi.useRealTimers();
  await settled(model, () => !model.messages.at(-1)!.isSending);
  expect(model.draftText).toBe("");
  expect(account.sent("setChatDraftMessage").map((request) => Boolean(request.draft_message))).toEqual([
    true,
    false,
  ]);
});

test("an edit keeps formatting and the draft that was there before", async () => {
  const model = await account.open("Oscar Nyström");
  model.sendFormatted("Bring the map", [bold(6, 3)]);
  await settled(model, () => !model.messages.at(-1)!.isSending);
  const drafts = account.sent("setChatDraftMessage").length;
  model.setDraft("Unfinished", []);
  const target = model.messages.at(-1)!;
  model.setEdit(target);
  expect(model.writing.text).toEqual({ text: "Bring the map", entities: [bold(6, 3)] });
  model.setDraft(" Bring the map!", [bold(7, 3)]);
  const edit = model.editMessageText(target.id, " Bring the map!", [bold(7, 3)]);
  expect(model.messages.at(-1)).toMatchObject({ text: "Bring the map!", isEdited: true });
  expect(model.draftText).toBe("Unfinished");
  await edit;
  expect(account.sent("editMessageText")[0]).toMatchObject({
    input_message_content: { text: { text: "Bring the map!", entities: [bold(6, 3)] } },
  });
  model.onDisappear();
  const saved = account.sent("setChatDraftMessage").slice(drafts);
  expect(saved).toMatchObject([{ draft_message: { content: { text: { text: "Unfinished" } } } }]);
});

test("a message that Telegram won't delete is back although the window was replaced meanwhile", async () => {
  const model = await account.open("Oscar Nyström");
  const { id } = model.messages.at(-1)!;
  account.refuse("deleteMessages");
  const removal = model.deleteMessage(id);
  account.tell({ "@type": "zelkChatHistoryCleared", chat_id: model.chatId, last_message_id: id });
  await expect(removal).rejects.toThrow("REFUSED");
  await model.loadLatestHistory();
  expect(model.messages.at(-1)!.id).toBe(id);
});

test("refused actions are undone and told", async () => {
  const model = await account.open("Slow Hikers", { openAtLatest: true });
  while (!model.messages.some((message) => message.isOutgoing)) await model.loadOlder();
  await quiet();
  const target = model.messages.findLast((message) => !message.isOutgoing && !message.isService)!;
  const own = model.messages.findLast(
    (message) => message.isOutgoing && message.contentType === "messageText",
  )!;
  const before = [...model.messages];
  const cases = [
    ["deleteMessages", () => model.deleteMessages([target.id])],
    ["editMessageText", () => model.editMessageText(own.id, "Changed", [])],
    ["setChatNotificationSettings", () => model.toggleMute()],
    ["reportChat", () => model.reportMessage(target)],
  ] as const;
  const { isMuted } = model;
  for (const [request, act] of cases) {
    account.refuse(request);
    await expect(act(), request).rejects.toThrow("REFUSED");
    expect(model.messages, request).toEqual(before);
    expect(model.isMuted, request).toBe(isMuted);
  }
});

test("whom Telegram won't block is heard again, and so is who was unblocked", async () => {
  const model = await account.open("Slow Hikers", { openAtLatest: true });
  await quiet();
  const target = model.messages.findLast(({ isOutgoing, isService }) => !isOutgoing && !isService)!;
  const isHeard = () => model.messages.some(({ senderId }) => senderId === target.senderId);
  account.refuse("setMessageSenderBlockList");
  await model.blockSender(target);
  await expect.poll(isHeard).toBe(true);

  account.allow("setMessageSenderBlockList");
  await model.blockSender(target);
  expect(isHeard()).toBe(false);
  const sender_id = { "@type": "messageSenderUser", user_id: target.senderId } as const;
  await account.account.td.query({ "@type": "setMessageSenderBlockList", sender_id });
  await expect.poll(isHeard).toBe(true);
});

test("who only blocks a sender reports them once, for no more than the first of Telegram's reasons", async () => {
  const model = await account.open("Slow Hikers", { openAtLatest: true });
  const target = model.messages.findLast(({ isOutgoing, isService }) => !isOutgoing && !isService)!;
  const reports = () => account.sent("reportChat").map(({ option_id }) => atob(String(option_id)));
  const before = reports().length;
  await model.blockAndReportSender(target);
  await quiet();
  // The simulator would ask what kind of spam it is.
  expect(reports().slice(before)).toEqual(["", "spam"]);
});

test("albums are cut at ten; caption and reply go with the first, the date with all", async () => {
  const model = await account.open("Oscar Nyström");
  const items = Array.from({ length: 11 }, (_, index) => ({ path: `/${index}.jpg`, kind: "photo" as const }));
  for (const { path } of items) await account.files.write(path, new Uint8Array([1]));
  const { length } = model.messages;
  model.setReply(model.messages.at(-1));
  const bundle = { items, caption: "See @oscar_n", sendAsFile: false, quality: "original" } as const;
  await model.sendMediaBundle(bundle, { date: new Date(2_000_000_000_000) });
  const [album] = account.sent("sendMessageAlbum") as never[] as { input_message_contents: object[] }[];
  const [single] = account.sent("sendMessage");
  expect(album).toMatchObject({ reply_to: {}, options: { scheduling_state: { send_date: 2_000_000_000 } } });
  expect(album!.input_message_contents.map((content) => "caption" in content)).toEqual([
    true,
    ...Array(9).fill(false),
  ]);
  expect(single).toMatchObject({ options: { scheduling_state: { send_date: 2_000_000_000 } } });
  expect(single).not.toHaveProperty("reply_to");
  await quiet();
  expect(model.messages).toHaveLength(length);
});

test("a refused album keeps all its pictures: one can be left out, the others go together again", async () => {
  const model = await account.open("Oscar Nyström");
  const items = [1, 2, 3].map((index) => ({ path: `/${index}.jpg`, kind: "photo" as const }));
  for (const { path } of items) await account.files.write(path, new Uint8Array([1]));
  const { length } = model.messages;
  const album = () => model.messages.slice(length);
  account.refuse("sendMessageAlbum");
  await model.sendMediaBundle({ items, caption: "Look", sendAsFile: false, quality: "original" });
  await settled(model, () => album().length === 3);
  expect(album().every(({ isFailed }) => isFailed)).toBe(true);
  expect(new Set(album().map(({ mediaAlbumId }) => mediaAlbumId))).toHaveLength(1);
  await model.deleteMessage(album()[1]!.id);
  account.allow("sendMessageAlbum");
  await model.retryMessage(album()[1]!.id);
  await settled(model, () => album().every(({ isSending, isFailed }) => !isSending && !isFailed));
  await quiet();
  expect(album().map(({ text }) => text)).toEqual(["Look", "[Image]"]);
  const again = await account.open("Oscar Nyström");
  expect(again.messages.slice(-2).map(({ id }) => id)).toEqual(album().map(({ id }) => id));
});

test("what was to go out later can go now, once a group charges for messages", async () => {
  const model = await account.open("Cocina de los jueves", { openAtLatest: true });
  await settled(model, () => model.paidMessageStarCount === 5);
  // It was free when this was written.
  Object.assign(model, { paidMessageStarCount: 0 });
  await model.sendFormatted("Feliz año", [], new Date(2_000_000_000_000));
  await settled(model, () => model.messages.at(-1)!.isFailed);
  const { id } = model.messages.at(-1)!;
  expect([model.isForLater(id), model.mustGoNow(id)]).toEqual([true, false]);
  Object.assign(model, { paidMessageStarCount: 5 });
  expect([model.isForLater(id), model.mustGoNow(id)]).toEqual([false, true]);
  model.agreeToPrice(5);
  await model.retryMessage(id);
  await settled(
    model,
    () => model.messages.at(-1)!.text === "Feliz año" && !model.messages.at(-1)!.isSending,
  );
  expect(model.messages.at(-1)).toMatchObject({ isFailed: false });
});

test("everything goes at the right price into a chat that charges for messages", async () => {
  const model = await account.open("Cocina de los jueves");
  await settled(model, () => model.paidMessageStarCount === 5);
  model.agreeToPrice(5);
  const known = model.messages.at(-1)!.id;
  const sent = () => model.messages.filter(({ id, isOutgoing }) => id > known && isOutgoing);
  const arrive = (count: number) =>
    settled(model, () => sent().length === count && sent().every(({ isSending }) => !isSending));

  const items = [1, 2, 3].map((index) => ({ path: `/${index}.jpg`, kind: "photo" as const }));
  for (const { path } of items) await account.files.write(path, new Uint8Array([1]));
  await model.sendMediaBundle({ items, caption: "", sendAsFile: false, quality: "original" });
  await arrive(3);

  const other = await account.open("Oscar Nyström");
  const ids = other.messages.slice(-2).map(({ id }) => id);
  const asked: number[] = [];
  const options = { removeCaption: false, sendCopy: false };
  const forward = (agrees: boolean) =>
    forwardMessagesWithOptions(other.account, other.chatId, ids, options, model.chatId, async (stars) => {
      asked.push(stars);
      return agrees;
    });
  expect([await forward(false), await forward(true)].map(Boolean)).toEqual([false, true]);
  expect(asked).toEqual([10, 10]);
  await arrive(5);
  expect(sent().filter(({ isFailed }) => isFailed)).toEqual([]);

  // The price wasn't known yet, or was another one.
  Object.assign(model, { paidMessageStarCount: 0 });
  void model.sendFormatted("Hola", []);
  await settled(model, () => sent().at(-1)!.isFailed);
  Object.assign(model, { paidMessageStarCount: 5 });
  await model.retryMessage(sent().at(-1)!.id);
  await arrive(6);
  expect(sent().at(-1)).toMatchObject({ text: "Hola", isFailed: false });

  // It rose while the user was being asked.
  Object.assign(model, { paidMessageStarCount: 500 });
  await model.sendFormatted("Adiós", []);
  expect(account.sent("sendMessage").at(-1)).toMatchObject({ options: { paid_message_star_count: 5 } });
});

test("who answered a poll can take it back", async () => {
  const model = await account.open("Canal Street 14");
  await model.sendPoll("When?", ["Now", "Then"]);
  const poll = () => model.messages.at(-1)!;
  await settled(model, () => poll().poll !== undefined && !poll().isSending);
  await model.vote(poll().id, [0]);
  await model.vote(poll().id, []);
});

test("what the user writes as their channel bears its name", async () => {
  const model = await account.open("Slow Hikers");
  await settled(model.identities, () => model.identities.canChoose);
  const plants = model.identities.all.find(({ title }) => title === "Mara's Plants")!;
  await model.identities.select(plants);
  void model.sendFormatted("Water us", []);
  const said = () => model.messages.at(-1)!;
  await settled(model, () => said().text === "Water us");
  expect(said().senderName).toBe(plants.title);
});

test.each([true, false])(
  "nothing goes out under the own name right after a channel was chosen; Telegram agrees: %s",
  async (agrees) => {
    const model = await account.open("Slow Hikers", { openAtLatest: true });
    await settled(model.identities, () => model.identities.canChoose);
    const plants = model.identities.all.find(({ title }) => title === "Mara's Plants")!;
    account.answers.setChatMessageSender = { takes: 20, refused: agrees ? 0 : 1 };
    const choice = model.identities.select(plants).catch(() => {});
    const isTaken = await model.sendFormatted("Water us", []);
    await choice;
    expect(isTaken).toBe(agrees);
    if (agrees) {
      await settled(model, () => !model.messages.at(-1)!.isSending);
      expect(model.messages.at(-1)).toMatchObject({ text: "Water us", senderId: plants.id });
    } else {
      expect(account.sent("sendMessage")).toEqual([]);
      expect(model.messages.at(-1)).toMatchObject({ text: "Water us", isFailed: true });
    }
  },
);

test("a message taken back before TDLib has answered is not sent", async () => {
  account.close();
  account = await SimulatedAccount.start({ latency: 30 });
  const model = await account.open("Oscar Nyström");
  const before = model.messages;
  const isTakenBack = account.until((update) => update["@type"] === "updateDeleteMessages");
  model.sendFormatted("Oops", []);
  await vi.waitUntil(() => account.sent("sendMessage").length > 0, { interval: 1 });
  await model.cancelSendingMessage(model.messages.at(-1)!.id);
  await isTakenBack;
  expect(model.messages.map(({ id }) => id)).toEqual(before.map(({ id }) => id));
  const again = await account.open("Oscar Nyström");
  expect(again.messages.at(-1)!.text).not.toBe("Oops");
});

test("a message taken back too late that Telegram won't delete is seen again, with the reason", async () => {
  const { model, id } = await sendSlowly("Oops");
  const failures = failuresOf(model);
  const ask = account.client.queryTo;
  // Telegram has the message, though its news isn't here yet.
  account.client.queryTo = ((request, client) =>
    request["@type"] === "deleteMessages"
      ? Promise.resolve({ "@type": "ok" })
      : ask.call(account.client, request, client)) as typeof ask;
  await model.cancelSendingMessage(id);
  expect(texts(model, 1)).not.toEqual(["Oops"]);
  account.client.queryTo = ask;
  account.answers.deleteMessages = { refused: 1, error: "REFUSED", takes: 0 };
  await arrive(model, id);
  await expect.poll(() => failures).toMatchObject([{ error: { message: "REFUSED" }, keptAs: "sent" }]);
  expect(model.messages.at(-1)).toMatchObject({ text: "Oops", isSending: false });
});

test("what is written before the chat has told its draft joins it, in every screen that shows it", async () => {
  account.close();
  account = await SimulatedAccount.start({ distance: 20 });
  const text = { "@type": "formattedText", text: "One" } as const;
  await account.client.query({
    "@type": "setChatDraftMessage",
    chat_id: account.chatId("Oscar Nyström"),
    draft_message: {
      "@type": "draftMessage",
      date: 1,
      content: { "@type": "draftMessageContentText", text },
    },
  });
  const models = ["Tw", "Two"].map((text) => {
    const model = account.model("Oscar Nyström");
    model.onAppear();
    model.setDraft(text, []);
    return model;
  });
  models[0]!.onDisappear();
  models[0]!.dispose();
  await models[1]!.writing.whenKnown;
  expect(models[1]!.draftText).toBe("One\nTwo");
  models[1]!.onDisappear();
  models[1]!.dispose();
  expect((await account.open("Oscar Nyström")).draftText).toBe("One\nTwo");
});

test("a message sent while its chat opens at an older place shows where it belongs", async () => {
  account.close();
  account = await SimulatedAccount.start({ distance: 40 });
  for (const delay of [0, 120, 200]) {
    const model = account.model("Canal Street 14");
    model.onAppear();
    await new Promise((resolve) => setTimeout(resolve, delay));
    void model.sendFormatted(`After ${delay}`, []);
    await settled(
      model,
      () => model.isInitialLoadDone && model.messages.length > 10 && texts(model, 1)[0] === `After ${delay}`,
    );
    await settled(model, () => model.canLoadOlder);
    model.onDisappear();
    model.dispose();
  }
});

test("a name that came with an answer goes with it; both are there again when the chat is", async () => {
  const model = await account.open("Canal Street 14");
  const [, first, second] = model.messages.filter(({ isOutgoing, isService }) => !isOutgoing && !isService);
  model.setDraft("Well, ", []);
  model.setReply(first);
  expect(model.draftText).toBe(`Well, @${first!.senderName} `);
  model.onDisappear();
  model.dispose();
  const again = await account.open("Canal Street 14");
  await settled(again, () => again.replyTo?.id === first!.id);
  again.setReply(second);
  expect(again.draftText).toBe(`Well, @${second!.senderName} `);
  again.setReply(undefined);
  expect(again.draftText).toBe("Well, ");
  again.onDisappear();
  expect((await account.open("Canal Street 14")).replyTo).toBeUndefined();
});

test("what was refused or half-written in a group that becomes another one waits there", async () => {
  const old = await account.open("Oscar Nyström");
  account.refuse("sendMessage");
  const before = old.messages.length;
  old.sendLocation(1, 2);
  await settled(old, () => old.messages.at(-1)!.isFailed);
  const poll = { heading: "When?", entries: ["Friday"] };
  old.unfinished("poll").keep(poll);
  old.setDraft("And the tent?", []);
  old.setEdit(
    old.messages.findLast(({ isOutgoing, contentType }) => isOutgoing && contentType === "messageText"),
  );
  old.setDraft("Better words", []);
  const next = await account.open("Karin Lindqvist");
  old.moveWriting(next.chatId);
  old.sendLocation(3, 4);
  const places = () => next.messages.filter(({ isFailed }) => isFailed).map(({ location }) => location);
  await expect.poll(places).toMatchObject([{ latitude: 1 }, { latitude: 3 }]);
  expect(old.messages).toHaveLength(before);
  await expect.poll(() => next.unfinished("poll").content).toEqual(poll);
  expect(old.unfinished("poll").content).toBeUndefined();
  expect(next.draftText).toBe("And the tent?\nBetter words");
});
