import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../../simulator/core/make.ts";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import type { Chat } from "../../simulator/state/Chat.ts";
import type { World } from "../../simulator/state/World.ts";
import { plainText } from "../../simulator/text/plainText.ts";
import { forwardAll } from "../../src/chat/model/actions/forwardMessages.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { notSent } from "../../src/chat/model/outbox/notSent.ts";
import { outboxMemory } from "../../src/chat/model/outbox/outboxMemory.ts";
import { failureText } from "../../src/l10n/failureText.ts";
import { refusalText } from "../../src/l10n/refusalText.ts";
import { messageIdStep } from "../../src/tdlib/messageIdStep.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

/** What Telegram and the library have outlives the program. */
const worlds = new Map<number, World>();
let account: SimulatedAccount;
const title = "Oscar Nyström";

beforeEach(async () => {
  account = await SimulatedAccount.start({ worlds, history: 300 });
});

afterEach(() => {
  account.close();
  worlds.clear();
});

const open = () => account.open(title, { openAtLatest: true });

/** The program ends, and begins anew. */
async function startAgain(options: SimulatorOptions = {}): Promise<ChatViewModel> {
  account.close();
  account = await SimulatedAccount.start({ worlds, ...options }, account);
  return open();
}

const isOnline = (is: boolean) =>
  account.client.query({
    "@type": "setNetworkType",
    type: { "@type": is ? "networkTypeOther" : "networkTypeNone" },
  });

/** What Telegram and the library have, and what was written there since the test began. */
const chat = (): Chat => [...worlds.values()][0]!.chats.get(account.chatId(title));
const written = () =>
  chat().messages.written.map(({ content }) => content["@type"] === "messageText" && content.text.text);

/** On another device, so many seconds from now. */
function editElsewhere(id: number, text: string, seconds: number): void {
  const message = chat().messages.get(id)!;
  const edit_date = Math.floor(Date.now() / 1000) + seconds;
  chat().messages.put({ ...message, content: { "@type": "messageText", text: plainText(text) }, edit_date });
}

async function send(model: ChatViewModel, ...texts: string[]): Promise<void> {
  for (const text of texts) void model.sendFormatted(text, []);
  await settled(model, () => model.messages.every(({ isSending }) => !isSending));
}

test("what was said three times arrives three times, though the library forgot the last one", async () => {
  account.answers.sendMessage = { takes: 60_000 };
  const model = await open();
  for (const text of ["ok", "ok", "ok"]) {
    void model.sendFormatted(text, []);
    await quiet();
  }
  chat().messages.remove(chat().messages.newest!.id);
  // The first two arrive while the program looks for all of them.
  await startAgain({ distance: 20 });
  await vi.waitFor(() => expect(written()).toEqual(["ok", "ok", "ok"]));
  await quiet();
  expect(account.kept).toEqual([]);
});

test("what was refused isn't lost when the library ends before it has written that down", async () => {
  account.answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
  await send(await open(), "Is anybody there?");
  chat().messages.remove(chat().messages.newest!.id);
  await startAgain();
  await vi.waitFor(() => expect(written()).toEqual(["Is anybody there?"]));
});

test("what was forwarded isn't taken for what was said in the same words", async () => {
  const model = await open();
  await send(model, "ok");
  const { id } = model.messages.at(-1)!;
  account.answers.sendMessage = { takes: 60_000 };
  void forwardAll(account.account, model.chatId, [id], model.chatId);
  await quiet();
  void model.sendFormatted("ok", []);
  await quiet();
  // The library has forgotten the forwarded one.
  const isForwarded = ({ forward_info }: td.message) => forward_info !== undefined;
  chat().messages.remove(chat().messages.written.find(isForwarded)!.id);
  await startAgain();
  await vi.waitFor(() => expect(chat().messages.written.map(isForwarded)).toEqual([false, false, true]));
});

test("a text that was refused and said again isn't taken for the refused one", async () => {
  account.answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
  const model = await open();
  await send(model, "ok");
  account.answers.sendMessage = { takes: 60_000 };
  void model.sendFormatted("ok", []);
  await quiet();
  chat().messages.remove(chat().messages.newest!.id);
  const next = await startAgain();
  await settled(next, () => next.messages.at(-1)!.text === "ok" && !next.messages.at(-1)!.isFailed);
  expect(next.messages.slice(-2)).toMatchObject([
    { text: "ok", isFailed: true },
    { text: "ok", isFailed: false },
  ]);
});

test("what waited through a restart, and was refused as the program ended again, isn't sent once more", async () => {
  const first = await open();
  await isOnline(false);
  for (const text of ["Taken", "back", "Meet me", "At five"]) {
    void first.sendFormatted(text, []);
    await quiet();
  }
  for (const { id } of first.messages.slice(-4, -2)) await first.cancelSendingMessage(id);
  await quiet();
  await startAgain({ isOffline: true });
  await quiet();
  const error = { "@type": "error", code: 400, message: "REFUSED" } as const;
  const sending_state = make<td.messageSendingStateFailed>({ "@type": "messageSendingStateFailed", error });
  for (const message of [...chat().messages.written]) {
    chat().messages.remove(message.id);
    chat().messages.put({ ...message, id: message.id + 1, sending_state });
  }
  await startAgain();
  await quiet();
  expect(written()).toEqual(["Meet me", "At five"]);
});

test("what arrived as the program ended and was put right on the phone isn't sent again", async () => {
  const model = await open();
  void model.sendFormatted("At fife", []);
  const underWay = outboxMemory.get(account.account.td, model.chatId)!;
  await settled(model, () => !model.messages.at(-1)!.isSending);
  await quiet();
  outboxMemory.set(account.account.td, model.chatId, underWay);
  editElsewhere(chat().messages.newest!.id, "At five", 5);
  await startAgain();
  await quiet();
  expect(written()).toEqual(["At five"]);
  expect(account.kept).toEqual([]);
});

test("what waits for a line is known again when the newest message that it came after is gone", async () => {
  const model = await open();
  await send(model, "ok");
  await isOnline(false);
  void model.sendFormatted("ok", []);
  await quiet();
  const { td } = account.account;
  const stored = outboxMemory.get(td, model.chatId)!;
  for (const entry of stored.entries) {
    entry.after! += 5 * messageIdStep;
    entry.date += 120;
  }
  for (const message of [...chat().messages.written].slice(-1))
    chat().messages.put({ ...message, date: message.date + 120 });
  outboxMemory.set(td, model.chatId, stored);
  await startAgain();
  await vi.waitFor(() => expect(account.kept).toEqual([]));
  await quiet();
  expect(written()).toEqual(["ok", "ok"]);
});

test("what was sent without a line stands once in its chat, however soon that is open again", async () => {
  const first = await open();
  await isOnline(false);
  void first.sendFormatted("Without a line", []);
  await quiet();
  const model = await startAgain({ isOffline: true, distance: 20 });
  const shown = () => model.messages.filter(({ text }) => text === "Without a line");
  // Only now does the program know that these are the same.
  await vi.waitFor(() =>
    expect(outboxMemory.get(account.account.td, model.chatId)!.entries[0]!.parts[0]!.id).toBeTruthy(),
  );
  expect(shown()).toMatchObject([{ isSending: true }]);
  await isOnline(true);
  await settled(model, () => shown().every(({ isSending }) => !isSending));
  expect(shown()).toHaveLength(1);
});

test.each([
  ["an older one", -60, "At six"],
  ["a newer one", 60, "At seven"],
])(
  "an edit that waited for a line doesn't go over a newer one from the phone: %s",
  async (_, seconds, last) => {
    const model = await open();
    await send(model, "At five", "At noon");
    const [five, noon] = model.messages.slice(-2).map(({ id }) => id);
    await isOnline(false);
    void model.editMessageText(five!, "At six", []).catch(() => {});
    void model.editMessageText(noon!, "At one", []);
    await quiet();
    const next = await startAgain({ isOffline: true });
    const refusals: string[] = [];
    notSent(account.account.td).listen(({ error }) => refusals.push(refusalText(error)));
    void next.sendFormatted("See you", []);
    await quiet();
    expect(next.message(five!)).toMatchObject({ text: "At six", isEditUnderWay: true });
    editElsewhere(five!, "At seven", seconds);
    await isOnline(true);
    await vi.waitFor(() => expect(written()).toEqual([last, "At one", "See you"]));
    await quiet();
    expect(next.message(five!)).toMatchObject({ text: last });
    const reason = "The message was edited on another device in the meantime";
    expect(refusals).toEqual(last === "At six" ? [] : [reason]);
    // The newer one is there to be finished, or not.
    expect(next.writing.edits.textFor(five!)?.text).toBe(last === "At six" ? undefined : "At six");
    expect(account.sent("getChatHistory").length).toBeLessThan(10);
  },
);

test("an edit that was left half-written doesn't go over what others have made of the message since", async () => {
  const model = await open();
  await send(model, "At five");
  const { id } = model.messages.at(-1)!;
  model.setEdit(model.message(id)!);
  model.setDraft("At five sharp", []);
  model.onDisappear();
  await quiet();
  editElsewhere(id, "At seven", 0);
  const next = await startAgain();
  await vi.waitFor(() => expect(next.writing.edited?.id).toBe(id));
  await expect(next.editMessageText(id, next.draftText, [])).rejects.toThrow();
  expect(written()).toEqual(["At seven"]);
});

test("who hears that somebody else has edited the message meanwhile reads just that", async () => {
  const model = await open();
  await send(model, "At five");
  const { id } = model.messages.at(-1)!;
  await isOnline(false);
  const edited = model.editMessageText(id, "At six", []);
  await quiet();
  editElsewhere(id, "At seven", 60);
  await isOnline(true);
  const refusal = await edited.catch((error: unknown) => error);
  expect(failureText(refusal)).toBe(
    "Action failed: The message was edited on another device in the meantime",
  );
});
