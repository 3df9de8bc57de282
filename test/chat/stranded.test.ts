/*
 * Checks that messages, forwards and drafts outlive a library that dies or a page that ends too
 * early. A first run is usually cut short by `loseLibrary` or `close`, and a second one is started
 * with the first handed to it, so that it goes on from what was left. Results are read from the
 * reopened chat, from the requests listed by `sent`, and from `kept`, which has to be empty once
 * nothing waits any more. `quiet` and `settled` stand between the steps, and where they are left
 * out, the missing pause is part of the test.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { AnswerRules } from "../../simulator/AnswerRules.ts";
import { forwardMessagesWithOptions } from "../../src/chat/model/actions/forwardMessages.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { notSent } from "../../src/chat/model/outbox/notSent.ts";
import { outboxMemory } from "../../src/chat/model/outbox/outboxMemory.ts";
import { localPaths } from "../../src/chat/model/sending/localContent.ts";
import { Writing } from "../../src/chat/model/writing/Writing.ts";
import { missedTime } from "../../src/l10n/refusalText.ts";
import { platform } from "../../src/platform/Platform.ts";
import { TdLostError } from "../../src/tdlib/TdLostError.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

afterEach(() => vi.unstubAllGlobals());

/** The library is gone, and with it whatever it hadn't written down. */
function loseLibrary({ client }: SimulatedAccount): void {
  // Only this property is replaced, so a test that wants the library back has to store the old
  // function first and assign it again afterwards.
  client.queryTo = () => Promise.reject(new TdLostError("gone"));
}

/** As after each start of the library. */
const sayReady = (account: SimulatedAccount) =>
  account.tell({
    "@type": "updateAuthorizationState",
    authorization_state: { "@type": "authorizationStateReady" },
  });

/** Another device changes the draft. */
const writeElsewhere = (account: SimulatedAccount, text: string) =>
  account.client.query({
    "@type": "setChatDraftMessage",
    chat_id: account.chatId("Oscar Nyström"),
    draft_message: {
      "@type": "draftMessage",
      date: 2_000_000_000,
      content: { "@type": "draftMessageContentText", text: { "@type": "formattedText", text } },
    },
  });

test("what was sent into a library that died goes out in the next run, once, formatting and all", async () => {
  const first = await SimulatedAccount.start();
  const model = await first.open("Canal Street 14", { openAtLatest: true });
  // Dies after the chat is open, so the model has its messages to work with, while nothing that is
  // sent from here on can reach the library.
  loseLibrary(first);
  // The emoji takes two UTF-16 units, hence the length of 2. The id, 2 ** 60 + 1, doesn't fit a
  // double, which would round it to 2 ** 60; a trip through a plain number between the two runs
  // would show in the comparison below.
  const entities = [
    {
      "@type": "textEntity",
      offset: 0,
      length: 2,
      type: { "@type": "textEntityTypeCustomEmoji", custom_emoji_id: 2n ** 60n + 1n },
    },
  ] as const;
  // Not awaited, as nothing can be delivered in this run. The order of these three calls is the
  // order in which the next run must show them.
  void model.sendFormatted("🙂 On my way", entities);
  void model.sendPoll("When?", ["Now", "Then"]);
  const said = model.messages.findLast(
    ({ contentType, isOutgoing }) => contentType === "messageText" && !isOutgoing,
  );
  const options = { removeCaption: false, sendCopy: false };
  void forwardMessagesWithOptions(
    model.account,
    model.chatId,
    [said!.id],
    options,
    model.chatId,
    async () => true,
  );
  model.onDisappear();
  await quiet();
  first.close();

  const second = await SimulatedAccount.start({}, first);
  await quiet();
  const next = await second.open("Canal Street 14", { openAtLatest: true });
  // Waits for the whole chat, so that the order below is that of messages that have arrived and
  // not of ones still being sent.
  await settled(next, () => next.messages.every(({ isSending }) => !isSending));
  expect(next.messages.slice(-3)).toMatchObject([
    { text: "🙂 On my way" },
    { poll: { question: { text: "When?" } } },
    { text: said!.text },
  ]);
  // An array inside `toMatchObject` must have the same length, so this also says that the text has
  // exactly one entity, with the id unrounded.
  expect(second.sent("sendMessage")[0]).toMatchObject({
    input_message_content: { text: { entities: [{ type: { custom_emoji_id: String(2n ** 60n + 1n) } }] } },
  });
  await quiet();
  // Nothing may be left over, or a third run would find it and might send it again.
  expect(second.kept).toEqual([]);
  second.close();
});

test("what Telegram has isn't sent again, though the disk has only what came after it", async () => {
  const first = await SimulatedAccount.start();
  const model = await first.open("Oscar Nyström", { openAtLatest: true });
  const { td } = first.account;
  void model.sendFormatted("Once", []);
  // Read in the same turn as the send, before an answer can change it. The `!` relies on
  // `sendFormatted` having entered the text in the outbox before it returns its promise.
  const underWay = outboxMemory.get(td, model.chatId)!;
  await settled(model, () => !model.messages.at(-1)!.isSending);
  // Makes the first message no longer the newest one, so a look at the end of the chat isn't
  // enough to recognise that it has arrived.
  await model.sendFormatted("From another device", []);
  await settled(model, () => !model.messages.at(-1)!.isSending);
  // The page ended before it heard that the first one had arrived.
  outboxMemory.set(td, model.chatId, underWay);
  first.close();

  const second = await SimulatedAccount.start({}, first);
  await quiet();
  // The restored entry speaks of a message that the chat already has, so the second run must drop
  // it without a request, and leave nothing kept either.
  expect(second.sent("sendMessage")).toEqual([]);
  expect(second.kept).toEqual([]);
  second.close();
});

test("music chosen from another chat is still that music in the next run, where files have other numbers", async () => {
  const first = await SimulatedAccount.start();
  const source = await first.open("Scrapbook", { openAtLatest: true });
  const piece = source.messages.findLast(({ music }) => music !== undefined)!;
  const model = await first.open("Oscar Nyström");
  // Started while the library still answers and cut off in the same turn: only what the call asks
  // before its first pause gets through, and all later queries are refused.
  const gone = model.sendAudioFromMessage(source.chatId, piece);
  loseLibrary(first);
  // Awaited, so the call has to end by itself, and without rejecting, even though the library is
  // gone.
  await gone;
  first.close();

  const second = await SimulatedAccount.start({}, first);
  await quiet();
  expect(second.sent("sendMessage")).toEqual([]);
  const next = await second.open("Oscar Nyström");
  // Compared by title, because the number of a file in the first run says nothing about the same
  // file in the second.
  expect(next.messages.at(-1)!.music?.title).toBe(piece.music!.title);
  second.close();
});

test("a forward outlives a page that ends before Telegram has told what it costs", async () => {
  const first = await SimulatedAccount.start();
  const model = await first.open("Canal Street 14", { openAtLatest: true });
  const said = model.messages.findLast(({ contentType }) => contentType === "messageText")!;
  const options = { removeCaption: false, sendCopy: false };
  const [from, to] = [model.chatId, first.chatId("Oscar Nyström")];
  // The last argument is a question that never gets its answer here, unlike in the first test,
  // where it says yes at once. The forward therefore stands still before its request, which the
  // empty list below confirms.
  void forwardMessagesWithOptions(model.account, from, [said.id], options, to, () => new Promise(() => {}));
  await quiet();
  expect(first.sent("forwardMessages")).toEqual([]);
  first.close();

  const second = await SimulatedAccount.start({}, first);
  const next = await second.open("Oscar Nyström");
  // The second run has no callback from the test to wait for, and must bring the forward to its
  // target on its own.
  await settled(next, () => next.messages.at(-1)!.text === said.text);
  await quiet();
  expect(second.kept).toEqual([]);
  second.close();
});

test("who was to write while the program was closed decides when it goes out now", async () => {
  const first = await SimulatedAccount.start();
  const model = await first.open("Canal Street 14", { openAtLatest: true });
  loseLibrary(first);
  // One minute ahead. The second run's clock is 3600 seconds ahead, so both texts are about 3540
  // seconds late by then and count as missed.
  const soon = new Date(Date.now() + 60_000);
  for (const text of ["Happy birthday", "Many happy returns"]) void model.sendFormatted(text, [], soon);
  first.close();

  // The machine's clock doesn't know it yet.
  const second = await SimulatedAccount.start({ now: () => Math.floor(Date.now() / 1000) + 3600 }, first);
  const next = await second.open("Canal Street 14", { openAtLatest: true });
  // Missed texts must not go out by themselves: they stand in the chat as failed, in their old
  // order, with the reason, and no request has been made for them.
  await settled(next, () => next.messages.at(-1)!.isFailed);
  const late = next.messages.slice(-2);
  expect(late).toMatchObject([
    { text: "Happy birthday", failureReason: missedTime },
    { text: "Many happy returns", failureReason: missedTime },
  ]);
  expect(second.sent("sendMessage")).toEqual([]);
  // The two ways out of a missed time: the first text gets a new date, the second is simply
  // retried and goes out now, without its old date.
  await next.scheduleAgain(late[0]!.id, new Date(2_000_000_000_000));
  await next.retryMessage(late[1]!.id);
  await settled(next, () => !next.messages.some(({ isSending, isFailed }) => isSending || isFailed));
  // The newest message is the one sent now. The other is on schedule again and so doesn't stand at
  // the end of the chat.
  expect(next.messages.at(-1)).toMatchObject({ text: "Many happy returns" });
  // The date is given in milliseconds above and sent in seconds: 2_000_000_000_000 becomes
  // 2_000_000_000. The second request must have no scheduling state at all, which a plain
  // `toMatchObject` wouldn't notice.
  expect(second.sent("sendMessage")).toMatchObject([
    { options: { scheduling_state: { send_date: 2_000_000_000 } } },
    { options: expect.not.objectContaining({ scheduling_state: expect.anything() }) },
  ]);
  await quiet();
  expect(second.kept).toEqual([]);
  second.close();
});

test.each(["in the same run", "in the next one"])(
  "what Telegram refuses to send later is told, stands in the chat, and can be scheduled again: %s",
  async (when) => {
    const isNextRun = when === "in the next one";
    const told: unknown[] = [];
    const first = await SimulatedAccount.start();
    // Both runs report into the same array, so that the length checked below covers them together:
    // the refusal has to be told once, not once in each run.
    notSent(first.account.td).listen((refusal) => told.push(refusal));
    // For the next run the answer is put off by a minute, so that the first run closes without
    // knowing it. In the same run the first attempt is refused, and only that one.
    first.answers.sendMessage = isNextRun ? { takes: 60_000 } : { refused: 1, error: "REFUSED" };
    const model = await first.open("Canal Street 14", { openAtLatest: true });
    // True doesn't mean that it was sent: it comes in both cases, though the request is refused in
    // one and unanswered in the other.
    expect(await model.sendFormatted("Happy birthday", [], new Date(2_000_000_000_000))).toBe(true);
    await quiet();
    // Long enough to find out first what became of it.
    const answers: AnswerRules = isNextRun ? { sendMessage: { takes: 50, refused: 1 } } : first.answers;
    if (isNextRun) first.close();
    const last = isNextRun ? await SimulatedAccount.start({ answers }, first) : first;
    // Refusals are listened to by account, so a second run needs a listener of its own. In the
    // same run a second one would count the refusal twice.
    if (isNextRun) notSent(last.account.td).listen((refusal) => told.push(refusal));
    const next = await last.open("Canal Street 14", { openAtLatest: true });
    await settled(next, () => next.messages.at(-1)!.isFailed);
    expect(next.messages.at(-1)).toMatchObject({ text: "Happy birthday" });
    expect(told).toHaveLength(1);
    const onSchedule = async () => {
      const chat_id = last.chatId("Canal Street 14");
      const { messages } = await last.client.query({ "@type": "getChatScheduledMessages", chat_id });
      return messages;
    };
    // The refused text is only in the chat, as failed, and not on Telegram's schedule.
    expect(await onSchedule()).toEqual([]);

    // Changes the rules in place, since the account was given this very object; a new object in
    // the variable wouldn't reach it.
    Object.assign(answers, { sendMessage: {} });
    expect(next.isForLater(next.messages.at(-1)!.id)).toBe(true);
    // The date still lies ahead, so a plain retry keeps it, and the schedule below shows the
    // original one. A text whose time was missed goes out at once instead.
    await next.retryMessage(next.messages.at(-1)!.id);
    await quiet();
    expect(next.messages.some(({ isFailed }) => isFailed)).toBe(false);
    expect(await onSchedule()).toMatchObject([{ scheduling_state: { send_date: 2_000_000_000 } }]);
    expect(last.kept).toEqual([]);
    last.close();
  },
);

test("a page that ends before the chat has told its draft still keeps what was typed, behind that draft", async () => {
  // Collects only what is registered for the end of the page, so that the test can end it by hand.
  // Other listeners are dropped, and `afterEach` puts the real functions back.
  const listeners: (() => void)[] = [];
  const addEventListener = (name: string, listener: () => void) =>
    name === "pagehide" && listeners.push(listener);
  vi.stubGlobal("addEventListener", addEventListener);
  vi.stubGlobal("removeEventListener", () => {});
  const account = await SimulatedAccount.start();
  await writeElsewhere(account, "Known");
  // Taken without waiting for the chat, unlike with `open`, so the text is typed before the draft
  // "Known" has been told.
  const early = account.model("Oscar Nyström");
  early.onAppear();
  early.setDraft("Early", []);
  for (const leave of listeners) leave();
  // Nothing more comes from a page that is gone.
  early.dispose();
  // The account says that it is ready within the same run, upon which the kept text has to find
  // its way back to the chat.
  sayReady(account);
  await quiet();
  // Neither text may push out the other: the one Telegram had comes first, then a line break and
  // what was typed.
  expect((await account.open("Oscar Nyström")).draftText).toBe("Known\nEarly");
  expect(account.kept).toEqual([]);
  account.close();
});

test("a text that was sent before its chat had told its draft isn't in the draft later", async () => {
  const leave: (() => void)[] = [];
  // Takes the listeners of all events, whatever their names, and the loop below calls each of
  // them.
  vi.stubGlobal("addEventListener", (_: string, listener: () => void) => leave.push(listener));
  vi.stubGlobal("removeEventListener", () => {});
  const first = await SimulatedAccount.start();
  const model = first.model("Oscar Nyström");
  model.onAppear();
  model.setDraft("Early", []);
  for (const listener of leave) listener();
  // Sent after the page's end was announced, when "Early" may already have been kept as a draft.
  // The send has to take that back, or the text would be both a message and a draft.
  void model.sendFormatted("Early", []);
  first.close();
  const second = await SimulatedAccount.start({}, first);
  await quiet();
  expect((await second.open("Oscar Nyström")).draftText).toBe("");
  second.close();
});

test("a text whose chat was left before it had told its draft isn't lost with the page", async () => {
  const first = await SimulatedAccount.start();
  const model = first.model("Oscar Nyström");
  model.onAppear();
  model.setDraft("Early", []);
  // Nothing is awaited between typing and closing, and no end of the page is announced, so the
  // text must be kept within these very calls.
  model.onDisappear();
  model.dispose();
  first.close();
  const second = await SimulatedAccount.start({}, first);
  await quiet();
  expect((await second.open("Oscar Nyström")).draftText).toBe("Early");
  expect(second.kept).toEqual([]);
  second.close();
});

// Two ways for the photos not to get ready: the preparation never ends, or the library goes and
// the preparation throws. What was sent after them must hold its place in both.
test.each([
  ["are being prepared", () => new Promise<never>(() => {})],
  [
    "fail with the host",
    async (account: SimulatedAccount) => {
      loseLibrary(account);
      throw new Error("Could not read it");
    },
  ],
])(
  "what waits behind photos that %s goes out after them in the next run, chat open or not",
  async (_, prepare) => {
    const first = await SimulatedAccount.start();
    first.prepare = () => prepare(first);
    for (const path of ["/a.jpg", "/b.jpg"]) await first.files.write(path, new Uint8Array([1]));
    const model = await first.open("Oscar Nyström");
    const items = ["/a.jpg", "/b.jpg"].map((path) => ({ path, kind: "photo" as const }));
    void model.sendMediaBundle({ items, caption: "Look", sendAsFile: false, quality: "compressed" });
    model.sendRecording(new TextEncoder().encode("spoken"), 3, "");
    void model.sendFormatted("Sent", []);
    // Two photos, the recording and the text all show as being sent, though not even the photos
    // are prepared.
    expect(model.messages.slice(-4)).toMatchObject(Array(4).fill({ isSending: true }));
    model.setDraft("Begun", []);
    model.onDisappear();
    await quiet();
    first.close();

    const second = await SimulatedAccount.start({}, first);
    await quiet();
    // Opened only after a pause, so the waiting messages have had time to go out with the chat
    // closed.
    const next = await second.open("Oscar Nyström");
    await settled(next, () => next.messages.every(({ isSending }) => !isSending));
    // The order is that of the calls in the first run, and the caption belongs to the first photo.
    expect(next.messages.slice(-4)).toMatchObject([
      { text: "Look", contentType: "messagePhoto" },
      { contentType: "messagePhoto" },
      { contentType: "messageVoiceNote" },
      { text: "Sent" },
    ]);
    // Both photos go in one request; sending them one by one would fill the chat too, but not as
    // an album.
    expect(second.sent("sendMessageAlbum")).toHaveLength(1);
    await quiet();
    expect(second.kept).toEqual([]);
    second.close();
  },
);

test("photos of which only some were ready when the library died still have their files in the next run", async () => {
  const first = await SimulatedAccount.start();
  const take = (name: string) => platform().files.takeIn(new Blob([name]), name);
  // The first photo gets a new, smaller file, while the second takes the library down with it. The
  // album is then kept half done: one path is of a prepared file, the other of an original.
  // Telling them apart by the ending relies on `takeIn` leaving the name at the end of the path.
  first.prepare = async ({ path, kind }) => {
    if (path.endsWith("b.jpg")) {
      loseLibrary(first);
      throw new Error("Could not read it");
    }
    return { kind, path: await take("smaller.jpg") };
  };
  const paths = [await take("a.jpg"), await take("b.jpg")];
  const items = paths.map((path) => ({ path, kind: "photo" as const }));
  const model = await first.open("Oscar Nyström");
  void model.sendMediaBundle({ items, caption: "", sendAsFile: false, quality: "compressed" });
  await quiet();
  first.close();

  const second = await SimulatedAccount.start({}, first);
  await quiet();
  const sent = localPaths(second.sent("sendMessageAlbum"));
  // Checked before the loop, which would pass without having looked at anything if there were no
  // paths.
  expect(sent).toHaveLength(2);
  for (const path of sent) expect(await second.files.read(path)).not.toBeNull();
  second.close();
});

// The columns are the draft before the loss, the one Telegram has when the library is back, and
// the one expected. An unchanged draft is replaced, one that already has the new text stays
// single, and a foreign one is kept in front, joined by a line break.
test.each([
  ["replaces what it was made of", "Half a sen", "Half a sen", "Half a sentence"],
  ["isn't doubled when Telegram has it", "Half a sen", "Half a sentence", "Half a sentence"],
  ["joins what another device wrote meanwhile", "Half a sen", "Milk", "Milk\nHalf a sentence"],
])("a draft whose library died %s, whatever the clocks say", async (_, before, meanwhile, after) => {
  const account = await SimulatedAccount.start();
  await writeElsewhere(account, before);
  const model = await account.open("Oscar Nyström");
  // Stored before the loss, so that the same account can get its library back below without a
  // second run.
  const ask = account.client.queryTo;
  loseLibrary(account);
  model.setDraft("Half a sentence", []);
  model.onDisappear();
  model.dispose();
  await quiet();
  account.client.queryTo = ask;
  // `writeElsewhere` dates its draft 2_000_000_000, far ahead of what is typed here. Going by the
  // later date would make Telegram's draft win in each row, so the texts themselves have to
  // decide.
  await writeElsewhere(account, meanwhile);
  sayReady(account);
  await quiet();
  expect((await account.open("Oscar Nyström")).draftText).toBe(after);
  expect(account.kept).toEqual([]);
  account.close();
});

test("who types on while the draft of a library that died comes back loses none of it", async () => {
  const account = await SimulatedAccount.start({ distance: 20 });
  const model = await account.open("Oscar Nyström");
  const ask = account.client.queryTo;
  loseLibrary(account);
  model.setDraft("Half a sentence", []);
  model.onDisappear();
  model.dispose();
  await quiet();
  account.client.queryTo = ask;
  sayReady(account);
  const next = account.model("Oscar Nyström");
  next.onAppear();
  // Until this resolves, the returned draft may not be in the field yet, and the next line adds to
  // what is there.
  await next.writing.whenKnown;
  next.setDraft(`${next.draftText}, and more`, []);
  // Gives late news about the shorter draft time to arrive; it must not overwrite the longer text.
  await quiet();
  next.onDisappear();
  await quiet();
  expect((await account.open("Oscar Nyström")).draftText).toBe("Half a sentence, and more");
  account.close();
});

test("a draft that Telegram refuses to keep is there again with its chat, and in the next run", async () => {
  const first = await SimulatedAccount.start();
  // Holds for the whole first run, so neither version of the draft is ever accepted there.
  first.refuse("setChatDraftMessage");
  const leave = async (model: ChatViewModel) => {
    model.onDisappear();
    model.dispose();
    await quiet();
  };
  const model = await first.open("Oscar Nyström");
  model.setDraft("Half a sen", []);
  await leave(model);
  // A new model in the same run: the old one is disposed of and Telegram has nothing, so the text
  // can only come from what this side kept.
  const again = await first.open("Oscar Nyström");
  expect(again.draftText).toBe("Half a sen");
  again.setDraft("Half a sentence", []);
  // The longer version must take the place of the kept one; the next run would otherwise bring
  // back "Half a sen" or both.
  await leave(again);
  first.close();
  const second = await SimulatedAccount.start({}, first);
  await quiet();
  expect((await second.open("Oscar Nyström")).draftText).toBe("Half a sentence");
  expect(second.kept).toEqual([]);
  second.close();
});

test("a draft that is sent before Telegram has told it again doesn't come back", async () => {
  const first = await SimulatedAccount.start();
  const model = await first.open("Oscar Nyström");
  const { client } = first;
  const ask = client.queryTo;
  // The request is passed on and takes effect, but its answer never comes: the library has the
  // draft while the page can't know that. `call` keeps `this` as the client for the stored
  // function.
  client.queryTo = ((request, id) => {
    const answer = ask.call(client, request, id);
    return request["@type"] === "setChatDraftMessage" ? new Promise(() => {}) : answer;
  }) as typeof ask;
  model.setDraft("Once", []);
  model.onDisappear();
  await quiet();
  first.close();
  const second = await SimulatedAccount.start({ distance: 20 }, first);
  const next = second.model("Oscar Nyström");
  next.onAppear();
  // The kept text shows as soon as the chat appears, before its draft is known, and it is sent in
  // that same gap.
  expect(next.draftText).toBe("Once");
  void next.sendFormatted("Once", []);
  await next.writing.whenKnown;
  // The draft that Telegram tells of now is the text just sent, so it must not fill the field
  // again.
  expect(next.draftText).toBe("");
  await quiet();
  await quiet();
  // Asked of the library itself, as an empty field alone wouldn't show that the draft is gone
  // there as well.
  const { draft_message } = await second.client.query({ "@type": "getChat", chat_id: next.chatId });
  expect(draft_message).toBeUndefined();
  second.close();
});

test("a text that came back to its draft as the page ended isn't there twice", async () => {
  const first = await SimulatedAccount.start();
  const { client } = first;
  const ask = client.queryTo;
  // As in the test before, the draft is stored but never confirmed, so the page ends with the text
  // both at Telegram and among what it kept.
  client.queryTo = ((request, id) => {
    const answer = ask.call(client, request, id);
    return request["@type"] === "setChatDraftMessage" ? new Promise(() => {}) : answer;
  }) as typeof ask;
  const text = { text: "Half a sentence", entities: [] };
  // Gives the text back to the draft without a chat being open. The next run has to see that the
  // two are equal and not join them as it would different texts.
  Writing.of(first.account, first.chatId("Oscar Nyström")).add(text);
  await quiet();
  first.close();
  const second = await SimulatedAccount.start({}, first);
  await quiet();
  expect((await second.open("Oscar Nyström")).draftText).toBe("Half a sentence");
  expect(second.kept).toEqual([]);
  second.close();
});

test("a text on its way back to a topic that Telegram can't tell of comes back in the next run", async () => {
  const first = await SimulatedAccount.start();
  const chatId = first.chatId("Community Garden");
  // The topic's present draft can't be learned in this run, so the text can't be joined with it
  // and has to wait for the next one.
  first.refuse("getForumTopic");
  Writing.of(first.account, chatId, 3).add({ text: "Half a sentence", entities: [] });
  await quiet();
  first.close();
  const second = await SimulatedAccount.start({}, first);
  await quiet();
  expect((await second.open("Community Garden", { topicId: 3 })).draftText).toBe("Half a sentence");
  second.close();
});

test("what is under way isn't sent again when the account says once more that it is ready", async () => {
  const account = await SimulatedAccount.start({ distance: 20 });
  const model = await account.open("Oscar Nyström");
  void model.sendFormatted("Once", []);
  // Said while the message is still on its way. What is kept is taken up when the account is
  // ready, and this message must not be taken for one left over from an earlier run.
  sayReady(account);
  await settled(model, () => !model.messages.at(-1)!.isSending);
  await quiet();
  expect(account.sent("sendMessage")).toHaveLength(1);
  account.close();
});
