import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { InputMessageContent$Input } from "../../protocol/generated/td.ts";
import { ChatInputBarState } from "../../src/chat/composer/bar/ChatInputBarState.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { TdError } from "../../src/tdlib/TdError.ts";
import { TdLostError } from "../../src/tdlib/TdLostError.ts";
import { quiet, SimulatedAccount } from "./SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start({ history: 100 });
});

afterEach(() => account.close());

const chat = "Oscar Nyström";
const ownText = (model: ChatViewModel) =>
  model.messages.findLast(({ isOutgoing, contentType }) => isOutgoing && contentType === "messageText")!;

async function open(): Promise<ChatViewModel> {
  const model = await account.open(chat);
  await quiet();
  return model;
}

function leave(model: ChatViewModel): void {
  model.onDisappear();
  model.dispose();
}

/** The library and the page end; another run finds what the program remembered. */
async function startAgain(): Promise<void> {
  account.close();
  account = await SimulatedAccount.start({ history: 100 }, account);
}

/** Somebody else deletes a message. */
const remove = (model: ChatViewModel, id: number) =>
  account.tell({
    "@type": "updateDeleteMessages",
    chat_id: model.chatId,
    message_ids: [id],
    is_permanent: true,
    from_cache: false,
  });

test.each([
  ["a change of chat", async () => {}],
  ["the end of the program", startAgain],
])("the user goes on with an edit after %s; the draft waits beside it", async (_, interrupt) => {
  const first = await open();
  const { id } = ownText(first);
  first.setDraft("Unfinished", []);
  first.setEdit(ownText(first));
  first.setDraft("Better wor", []);
  leave(first);
  await quiet();
  await interrupt();
  const again = await open();
  expect(again.editing?.id).toBe(id);
  expect(again.draftText).toBe("Better wor");
  again.setEdit(undefined);
  if (interrupt !== startAgain) expect(again.draftText).toBe("Unfinished");
  leave(again);
  expect((await open()).editing).toBeUndefined();
  expect(account.kept).toEqual([]);
});

test("another thing done with a message doesn't throw away what was typed for the first", async () => {
  const model = await open();
  const own = ownText(model);
  model.setEdit(own);
  model.setDraft("Better words", []);
  model.setReply(model.messages[0]);
  expect(model.draftText).toBe("");
  const other = model.messages.find((one) => one.isOutgoing && one.contentType === "messageText")!;
  model.setEdit(other);
  model.setDraft("Other words", []);
  model.setEdit(own);
  expect(model.draftText).toBe("Better words");
  remove(model, own.id);
  expect(model.editing).toBeUndefined();
  expect(model.draftText).toBe("Better words");
});

test.each([
  ["while a sheet has its new text", false],
  ["when its new text is on the way", true],
])("a message that is deleted %s leaves that text behind the next message", async (_, isSent) => {
  const model = await open();
  const own = ownText(model);
  model.setDraft("See you on", []);
  model.setEdit(own);
  const release = isSent ? () => {} : model.writing.hold();
  model.setDraft("Better", []);
  if (isSent) {
    account.refuse("editMessageText", "Message not found");
    const sending = model.editMessageText(own.id, "Better words", []);
    remove(model, own.id);
    await expect(sending).rejects.toThrow("Message not found");
  } else {
    remove(model, own.id);
    model.setDraft("Better words", []);
  }
  release();
  expect(model.editing).toBeUndefined();
  expect(model.draftText).toBe("See you on\nBetter words");
});

test("a message that was begun among all topics and sent from its post isn't in any field again", async () => {
  const forum = await account.open("Community Garden");
  await forum.sendText({ text: "Plan", entities: [] });
  await quiet();
  const message = ownText(forum);
  forum.setEdit(message);
  forum.setDraft("Better", []);
  leave(forum);
  const { topicId } = message;
  const topic = await account.open("Community Garden", { topicId, isFeed: true });
  const sheet = topic.unfinishedEdit(message);
  expect(sheet.content?.text).toBe("Better");
  sheet.keep({ text: "Better plan", entities: [] });
  await topic.editMessageText(message.id, "Better plan", []);
  leave(topic);
  await quiet();
  for (const options of [{}, { topicId }]) {
    const again = await account.open("Community Garden", options);
    await quiet();
    expect(again.draftText).toBe("");
    leave(again);
  }
});

test("who went on without the answer of the last run isn't led back to it", async () => {
  const first = await open();
  first.setReply(first.messages[0]);
  leave(first);
  await startAgain();
  const { client } = account;
  const ask = client.queryTo;
  let answer = () => {};
  const isSlow = new Promise<void>((resolve) => {
    answer = resolve;
  });
  client.queryTo = (async (request, id) => {
    if (request["@type"] === "getMessage") await isSlow;
    return ask.call(client, request, id);
  }) as typeof ask;
  const second = await open();
  await second.sendFormatted("Something else", []);
  answer();
  await quiet();
  expect(second.replyTo).toBeUndefined();
  leave(second);
  expect((await open()).replyTo).toBeUndefined();
});

test("an edit that the library took along is shown as under way, and sent by the next one", async () => {
  const model = await open();
  const { id } = ownText(model);
  const ask = account.client.queryTo;
  account.client.queryTo = () => Promise.reject(new TdLostError("gone"));
  await model.editMessageText(id, "Better words", []);
  expect(model.message(id)).toMatchObject({ text: "Better words", isEditUnderWay: true });
  leave(model);
  account.client.queryTo = ask;
  await startAgain();
  const again = await open();
  expect(account.sent("editMessageText")).toHaveLength(1);
  expect(again.message(id)?.text).toBe("Better words");
  expect(again.message(id)?.isEditUnderWay).toBeFalsy();
  expect(account.kept).toEqual([]);
});

test("an unfinished edit stays one while Telegram can't tell of its message", async () => {
  const first = await open();
  const own = ownText(first);
  first.setEdit(own);
  first.setDraft("Better wor", []);
  leave(first);
  await quiet();
  await startAgain();
  const { client } = account;
  const ask = client.queryTo;
  client.queryTo = ((request, id) =>
    request["@type"] === "getMessage"
      ? Promise.reject(new TdError(500, "Internal Server Error"))
      : ask.call(client, request, id)) as typeof ask;
  const second = await open();
  expect(second.draftText).toBe("");
  leave(second);
  client.queryTo = ask;
  const third = await open();
  expect(third.editing?.id).toBe(own.id);
  expect(third.draftText).toBe("Better wor");
});

test("a refused edit waits for the user in its chat, unless a newer one arrived", async () => {
  const first = await open();
  const own = ownText(first);
  account.refuse("editMessageText");
  const refused = first.editMessageText(own.id, "Better words", []);
  leave(first);
  await expect(refused).rejects.toThrow("REFUSED");
  const again = await open();
  expect(again.editing).toMatchObject({ id: own.id, text: own.text });
  expect(again.draftText).toBe("Better words");

  let refuse = () => {};
  const refusal = new Promise<never>((_, reject) => (refuse = () => reject(new Error("REFUSED"))));
  const answers = [() => refusal, account.client.queryTo];
  const ask = account.client.queryTo;
  account.client.queryTo = ((request, client) =>
    request["@type"] === "editMessageText" && answers.length > 1
      ? answers.shift()!(request, client)
      : ask.call(account.client, request, client)) as typeof ask;
  account.allow("editMessageText");
  const older = again.editMessageText(own.id, "Good words", []);
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  const newer = again.editMessageText(own.id, "The best words", []);
  refuse();
  await Promise.all([older, newer]);
  expect(again.editing).toBeUndefined();
  expect(again.message(own.id)?.text).toBe("The best words");
});

test("nothing of an account's chats stays behind when it is logged out", async () => {
  const model = await open();
  model.setEdit(ownText(model));
  model.setDraft("Better wor", []);
  leave(model);
  expect(account.kept).toHaveLength(1);
  void account.client.query({ "@type": "logOut" });
  await quiet();
  expect(account.kept).toEqual([]);
});

test("a field that opens with a text in it tells, so that there is a button to send it", async () => {
  const model = await open();
  model.setDraft("Unfinished", []);
  const bar = new ChatInputBarState(model);
  const told = vi.fn(() => bar.hasText);
  bar.addListener(told);
  const disconnect = bar.connect();
  expect(told).toHaveLastReturnedWith(true);
  disconnect();
});

test("a caption can be edited away", async () => {
  vi.stubGlobal("requestAnimationFrame", () => 0);
  const model = await open();
  await account.files.write("/one.jpg", new Uint8Array([1]));
  const items = [{ path: "/one.jpg", kind: "photo" as const }];
  await model.sendMediaBundle({ items, caption: "Look", sendAsFile: false, quality: "original" });
  const photo = () => model.messages.at(-1)!;
  await vi.waitFor(() => expect(photo()).toMatchObject({ text: "Look", isSending: false }));
  const bar = new ChatInputBarState(model);
  const disconnect = bar.connect();
  model.setEdit(photo());
  await vi.waitFor(() => expect(bar.controller.text).toBe("Look"));
  bar.controller.value = { text: "", start: 0, end: 0 };
  await bar.send();
  await vi.waitFor(() => expect(account.sent("editMessageCaption")).toHaveLength(1));
  expect([photo().sourceText, model.editing]).toEqual(["", undefined]);
  disconnect();
});

test("another text leaves a message's link as it was shown, and its caption where it stood", async () => {
  const model = await open();
  await account.files.write("/one.jpg", new Uint8Array([1]));
  const text = (words: string) => ({ "@type": "formattedText", text: words }) as const;
  const link_preview_options = {
    "@type": "linkPreviewOptions",
    url: "https://example.org/",
    force_small_media: true,
    show_above_text: true,
  } as const;
  const photo = { "@type": "inputPhoto", photo: { "@type": "inputFileLocal", path: "/one.jpg" } } as const;
  const send = async (input_message_content: InputMessageContent$Input) => {
    await account.client.query({
      "@type": "sendMessage",
      chat_id: model.chatId,
      input_message_content,
    });
    await quiet();
    return model.messages.at(-1)!.id;
  };
  const linked = await send({
    "@type": "inputMessageText",
    text: text("See example.org"),
    link_preview_options,
  });
  await model.editMessageText(linked, "Do see example.org", []);
  await model.editMessageText(linked, "Never mind", []);
  const [same, without] = account.sent("editMessageText");
  expect(same).toMatchObject({ input_message_content: { link_preview_options } });
  expect(without).toMatchObject({ input_message_content: { link_preview_options: { url: "" } } });
  const pictured = await send({
    "@type": "inputMessagePhoto",
    photo,
    caption: text("Look"),
    show_caption_above_media: true,
  });
  await model.editMessageText(pictured, "Look here", []);
  expect(account.sent("editMessageCaption")).toMatchObject([{ show_caption_above_media: true }]);
});

test("another text goes without the translation of the old one, whichever comes first", async () => {
  const model = await open();
  const { id, text } = ownText(model);
  await model.translateMessage(id, "de");
  expect(model.message(id)!.translationText).toBeTruthy();
  await model.editMessageText(id, "Something else", []);
  await quiet();
  expect(model.message(id)).toMatchObject({ text: "Something else", translationText: undefined });
  let answer = (_: string) => {};
  const late = model.translateMessageExternally(id, "de", () => new Promise((resolve) => (answer = resolve)));
  await model.editMessageText(id, text, []);
  answer("Etwas anderes");
  await late;
  await quiet();
  expect(model.message(id)).toMatchObject({ text, translationText: undefined, isTranslating: false });
});
