import { afterEach, expect, test } from "vitest";
import type { World } from "../../simulator/state/World.ts";
import { Deferred } from "../../src/base/Deferred.ts";
import { forwardAll } from "../../src/chat/model/actions/forwardMessages.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { ReplyDraft } from "../../src/chat/replies/ReplyDraft.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

// What somebody is writing when the chat changes or ends.

let account: SimulatedAccount;

afterEach(() => account.close());

async function leave(model: ChatViewModel): Promise<void> {
  model.onDisappear();
  model.dispose();
  await quiet();
}

/** Writes something and goes elsewhere; Telegram has it by then. */
async function begin(title: string, text: string, options?: { topicId: number }): Promise<number> {
  const model = await account.open(title, options);
  model.setDraft(text, []);
  await leave(model);
  return model.chatId;
}

/** What somebody finds in the field who opens the chat now. */
async function find(title: string, options?: { topicId?: number; chatId?: number }): Promise<string> {
  const model = await account.open(title, options);
  await quiet();
  const { draftText } = model;
  await leave(model);
  return draftText;
}

const wordsOnDisk = () =>
  account.account.td.preferences.keys().filter((key) => key.startsWith("unfinishedForm"));

const draftOnPhone = (chat_id: number, text: string) =>
  account.client.query({
    "@type": "setChatDraftMessage",
    chat_id,
    draft_message: {
      "@type": "draftMessage",
      content: {
        "@type": "draftMessageContentText",
        text: { "@type": "formattedText", text },
      },
    },
  });

const makeForum = async (chat_id: number, is_forum: boolean) => {
  const { type } = await account.client.query({ "@type": "getChat", chat_id });
  if (type["@type"] !== "chatTypeSupergroup") throw new Error("No supergroup");
  const { supergroup_id } = type;
  await account.client.query({ "@type": "toggleSupergroupIsForum", supergroup_id, is_forum });
};

test.each([
  {
    what: "a group that the user leaves, and joins again",
    title: "Slow Hikers",
    end: (chat_id: number) => account.client.query({ "@type": "leaveChat", chat_id }),
    undo: (chat_id: number) => account.client.query({ "@type": "joinChat", chat_id }),
  },
  {
    what: "a group that becomes a forum for a while",
    title: "Canal Street 14",
    end: (chatId: number) => makeForum(chatId, true),
    undo: (chatId: number) => makeForum(chatId, false),
  },
])("a text isn't lost in $what; later another device may change it", async ({ title, end, undo }) => {
  account = await SimulatedAccount.start();
  const chatId = await begin(title, "Half a sentence");
  await end(chatId);
  await quiet();
  expect(await find(title)).toBe("Half a sentence");
  await undo(chatId);
  await quiet();
  expect(await find(title)).toBe("Half a sentence");
  await draftOnPhone(chatId, "From the phone");
  expect(await find(title)).toBe("From the phone");
  await account.client.query({ "@type": "setChatDraftMessage", chat_id: chatId });
  expect(await find(title)).toBe("");
  expect(wordsOnDisk()).toEqual([]);
});

test("what was thrown away in a group that the user left doesn't come back with it", async () => {
  account = await SimulatedAccount.start();
  const chatId = await begin("Slow Hikers", "Half a sentence");
  await account.client.query({ "@type": "leaveChat", chat_id: chatId });
  const model = await account.open("Slow Hikers");
  model.discardDraft();
  await leave(model);
  await account.client.query({ "@type": "joinChat", chat_id: chatId });
  await quiet();
  expect(await find("Slow Hikers")).toBe("");
  const chat = await account.client.query({ "@type": "getChat", chat_id: chatId });
  expect(chat.draft_message).toBeUndefined();
});

test("a text among all topics of a forum is there in the next run; one from another device wins over it", async () => {
  account = await SimulatedAccount.start();
  const forum = "Community Garden";
  await begin(forum, "Half a sentence");
  expect(await find(forum)).toBe("Half a sentence");
  account.close();
  account = await SimulatedAccount.start({}, account);
  expect(await find(forum)).toBe("Half a sentence");
  const chatId = account.chatId(forum);
  await draftOnPhone(chatId, "From the phone");
  await makeForum(chatId, false);
  await quiet();
  expect(await find(forum)).toBe("From the phone");
});

test("a text in a secret chat outlives its end, and goes with the chat", async () => {
  account = await SimulatedAccount.start();
  const secret_chat_id = 31;
  const { id: chatId } = await account.client.query({ "@type": "createSecretChat", secret_chat_id });
  const model = await account.open("Canal Street 14", { chatId });
  model.setDraft("Half a secret", []);
  await leave(model);
  await account.client.query({ "@type": "closeSecretChat", secret_chat_id });
  const again = await account.open("Canal Street 14", { chatId });
  await quiet();
  expect([again.canSendMessages, again.draftText]).toEqual([false, "Half a secret"]);
  await account.account.chats.partings.deleteSecretChat(chatId);
  await leave(again);
  expect(wordsOnDisk()).toEqual([]);
});

/** Their owner makes a large group of a small one. Gives its id. */
async function upgrade(chat_id: number): Promise<number> {
  const { id } = await account.client.query({ "@type": "upgradeBasicGroupChatToSupergroupChat", chat_id });
  await quiet();
  return id;
}

const ownText = (model: ChatViewModel) =>
  model.messages.findLast(({ isOutgoing, contentType }) => isOutgoing && contentType === "messageText")!;

test("a group that becomes another one while nobody has it open takes along what is written there", async () => {
  account = await SimulatedAccount.start();
  const old = await account.open("Lindqvists");
  old.setDraft("And the tent?", []);
  old.setEdit(ownText(old));
  old.setDraft("Better words", []);
  await leave(old);
  const chatId = await upgrade(old.chatId);
  expect(await find("Lindqvists", { chatId })).toBe("And the tent?\nBetter words");
  expect(await find("Lindqvists")).toBe("");
});

test.each([
  { order: "before", answer: { refused: 1, error: "403 PEER_ID_INVALID" } },
  { order: "after", answer: { takes: 300 } },
])("what fails in a group $order it becomes another one can be sent there, once", async ({ answer }) => {
  account = await SimulatedAccount.start();
  const old = await account.open("Lindqvists");
  account.answers.sendMessage = { isRefusedAtOnce: false, ...answer };
  void old.sendText({ text: "Too late", entities: [] });
  await leave(old);
  const next = await account.open("Lindqvists", { chatId: await upgrade(old.chatId) });
  const said = (model: ChatViewModel) =>
    model.messages.flatMap(({ text, isFailed }) => (text === "Too late" ? [isFailed] : []));
  await expect.poll(() => said(next)).toEqual([true]);
  account.allow("sendMessage");
  await next.retryMessage(next.messages.find(({ isFailed }) => isFailed)!.id);
  await expect.poll(() => said(next)).toEqual([false]);
  expect(said(await account.open("Lindqvists"))).toEqual([]);
});

test("what was passed on to such a group and failed doesn't become the user's own words in the next one", async () => {
  account = await SimulatedAccount.start();
  const old = await account.open("Lindqvists");
  const from = await account.open("Oscar Nyström");
  const { id, text } = from.messages.findLast(({ contentType }) => contentType === "messageText")!;
  account.answers.sendMessage = { isRefusedAtOnce: false, refused: 1 };
  await forwardAll(account.account, from.chatId, [id], old.chatId);
  await quiet();
  const next = await account.open("Lindqvists", { chatId: await upgrade(old.chatId) });
  await quiet();
  expect(next.messages.map((message) => message.text)).not.toContain(text);
});

test("the new text of a message that stays behind in such a group can be sent in the next one", async () => {
  account = await SimulatedAccount.start();
  const old = await account.open("Lindqvists");
  account.answers.editMessageText = { takes: 300, refused: 1, error: "MESSAGE_EDIT_TIME_EXPIRED" };
  const edit = old.editMessageText(ownText(old).id, "Better words", []);
  const chatId = await upgrade(old.chatId);
  await expect(edit).rejects.toThrow();
  const next = await account.open("Lindqvists", { chatId });
  await settled(next, () => next.messages.at(-1)!.isFailed);
  expect(next.messages.at(-1)!.text).toBe("Better words");
});

test.each([
  { what: "topic", where: { topicId: 3 } },
  { what: "whole forum", where: {} },
])(
  "the new text of a message that was deleted waits in its own topic, not in the $what opened next",
  async ({ where }) => {
    account = await SimulatedAccount.start();
    const forum = "Community Garden";
    const topic = { topicId: 2 };
    const model = await account.open(forum, topic);
    await model.sendText({ text: "My beans", entities: [] });
    await quiet();
    const own = model.messages.at(-1)!;
    model.setEdit(own);
    model.setDraft("My better beans", []);
    await leave(model);
    const { chatId: chat_id } = model;
    await account.client.query({ "@type": "deleteMessages", chat_id, message_ids: [own.id], revoke: true });
    expect(await find(forum, where)).toBe("");
    expect(await find(forum, topic)).toBe("My better beans");
  },
);

/** Begins to answer the chat's last message, in a sheet that is open until the returned function is called. */
async function beginComment(title: string, place?: { topicId: number }) {
  const model = await account.open(title, place);
  if (model.canSendMessages) await model.sendText({ text: "My beans", entities: [] });
  await quiet();
  const { id } = model.messages.at(-1)!;
  const [form, pictures] = [model.unfinished("comment", id), model.unfinished("pictures", id)];
  const closed = new Deferred<void>();
  void form.use(() => closed.promise);
  form.keep({ text: "Well said", entities: [] });
  pictures.keep(["/beans.jpg"]);
  await leave(model);
  return { chat_id: model.chatId, message_ids: [id], close: closed.resolve };
}

test.each([
  { where: "its group", title: "Canal Street 14" },
  { where: "its channel, to be copied", title: "City Trams" },
  { where: "its topic", title: "Community Garden", place: { topicId: 2 } },
  { where: "the forum of a deleted topic", title: "Community Garden", place: { topicId: 3 }, isGone: true },
])(
  "a comment whose message is deleted goes on in $where, once its sheet is closed",
  async ({ title, place, isGone = false }) => {
    account = await SimulatedAccount.start();
    const { close, ...where } = await beginComment(title, place);
    if (isGone) {
      const [{ chat_id }, forum_topic_id] = [where, place!.topicId];
      await account.client.query({ "@type": "deleteForumTopic", chat_id, forum_topic_id });
    }
    account.tell({ "@type": "updateDeleteMessages", ...where, is_permanent: true, from_cache: false });
    const next = isGone ? undefined : place;
    expect(await find(title, next)).toBe("");
    close();
    await quiet();
    expect(await find(title, next)).toBe("Well said");
    const kinds = wordsOnDisk().map((key) => key.split(".")[1]);
    expect(kinds).toContain(next ? "pictures" : "media");
    expect(kinds).not.toContain("comment");
  },
);

test("a comment whose message was deleted before the program ended is there in the next run", async () => {
  const worlds = new Map<number, World>();
  account = await SimulatedAccount.start({ worlds });
  const { close: _, ...where } = await beginComment("Canal Street 14");
  await account.client.query({ "@type": "deleteMessages", ...where, revoke: true });
  account.close();
  account = await SimulatedAccount.start({ worlds }, account);
  expect(await find("Canal Street 14")).toBe("Well said");
  expect(await find("Canal Street 14")).toBe("Well said");
});

test("an answer that can't go out because its message was deleted is in the chat once, before the next one", async () => {
  account = await SimulatedAccount.start();
  const { close, ...where } = await beginComment("Canal Street 14");
  close();
  const draft = ReplyDraft.of(account.account.td, where.chat_id, where.message_ids[0]!);
  const written = draft.take();
  draft.text = "Beans";
  const refusal = new Deferred<void>();
  const sending = draft.inTurn(async () => {
    await refusal.promise;
    draft.giveBack(written);
  });
  account.tell({ "@type": "updateDeleteMessages", ...where, is_permanent: true, from_cache: false });
  expect(await find("Canal Street 14")).toBe("");
  refusal.resolve();
  await sending;
  await quiet();
  expect(await find("Canal Street 14")).toBe("Well said\nBeans");
  expect(draft.text).toBe("");
});

const deleteTopics = async (chat_id: number) => {
  for (const forum_topic_id of [2, 3])
    await account.client.query({ "@type": "deleteForumTopic", chat_id, forum_topic_id });
};
const turnTopicsOff = (chatId: number) => makeForum(chatId, false);

test.each([
  ["is deleted", deleteTopics],
  ["is gone since the group is no forum any more", turnTopicsOff],
])("a text whose topic %s goes on in the group, whether the topic is open or not", async (_, end) => {
  account = await SimulatedAccount.start();
  const forum = "Community Garden";
  const chat_id = await begin(forum, "Half a sentence", { topicId: 2 });
  const open = await account.open(forum, { topicId: 3 });
  open.setDraft("Another half", []);
  await end(chat_id);
  await settled(open, () => open.successorId === chat_id);
  open.moveWriting(chat_id);
  // Its page may still be open.
  await open.sendPoll("When?", ["Now", "Then"]);
  expect(account.sent("sendMessage").at(-1)).not.toHaveProperty("topic_id");
  await leave(open);
  expect((await find(forum)).split("\n").sort()).toEqual(["Another half", "Half a sentence"]);
});

test.each([
  { when: "are deleted while the program runs", isAway: false, end: deleteTopics },
  { when: "are deleted between two runs", isAway: true, end: deleteTopics },
  { when: "are turned off between two runs", isAway: true, end: turnTopicsOff },
])(
  "a poll and voice notes of topics that $when wait in the group, behind what is there",
  async ({ isAway, end }) => {
    const worlds = new Map<number, World>();
    account = await SimulatedAccount.start({ worlds });
    const forum = "Community Garden";
    const places = [{}, { topicId: 2 }, { topicId: 3 }];
    for (const [index, place] of places.entries()) {
      const model = await account.open(forum, place);
      model.unfinished("poll").keep({ heading: `Poll ${index}`, entries: [] });
      model.unfinished("voices").keep([{ path: `/${index}.ogg`, duration: 1, waveform: "" }]);
      await leave(model);
    }
    await end(account.chatId(forum));
    if (isAway) {
      account.close();
      account = await SimulatedAccount.start({ worlds }, account);
    }
    const model = await account.open(forum);
    const voices = () => model.unfinished("voices").content?.map(({ path }) => path);
    await expect.poll(voices).toHaveLength(3);
    const polls: unknown[] = [];
    for (const _ of places) {
      const poll = model.unfinished("poll");
      polls.push(poll.content?.heading);
      await poll.use(async () => poll.keep(undefined));
    }
    expect([polls[0], ...polls.slice(1).sort()]).toEqual(["Poll 0", "Poll 1", "Poll 2"]);
    expect(wordsOnDisk()).toEqual([expect.stringContaining("voices")]);
  },
);

test.each([
  { what: "a bot's start", send: (model: ChatViewModel) => model.sendBotStart() },
  { what: "a tapped command", send: (model: ChatViewModel) => model.sendCommand("/help") },
  { what: "a bot's button", send: (model: ChatViewModel) => model.sendKeyboardButtonText("Old Mill") },
  { what: "another message", send: (model: ChatViewModel) => model.repeatMessage(ownText(model)) },
  {
    what: "a post",
    title: "Community Garden",
    send: ({ chatId }: ChatViewModel) => {
      const feed = account.model("Community Garden", { chatId, isFeed: true });
      void feed.sendText({ text: "For everybody", entities: [] });
      const items = [{ path: "/one.png", kind: "photo" }] as const;
      void feed.sendMediaBundle({ items, caption: "", sendAsFile: false, quality: "original" }, {});
    },
  },
])(
  "who sends $what while they write an answer goes on with it, also in the next run",
  async ({ title = "Tram Bot", send }) => {
    const worlds = new Map<number, World>();
    account = await SimulatedAccount.start({ worlds });
    let model = await account.open(title);
    await model.sendFormatted("When?", []);
    await settled(model, () => model.messages.every(({ isSending }) => !isSending));
    const answered = ownText(model);
    model.setReply(answered);
    model.setDraft("Half a question", []);
    const before = account.sent("sendMessage").length;
    send(model);
    await quiet();
    const sent = account.sent("sendMessage").slice(before);
    expect(sent.length).toBeGreaterThan(0);
    expect(sent.filter(({ reply_to }) => reply_to)).toEqual([]);
    expect([model.draftText, model.replyTo?.id]).toEqual(["Half a question", answered.id]);
    await leave(model);
    account.close();
    account = await SimulatedAccount.start({ worlds }, account);
    model = await account.open(title);
    await settled(model, () => model.replyTo !== undefined);
    expect([model.draftText, model.replyTo?.id]).toEqual(["Half a question", answered.id]);
  },
);

test("what two devices add to the same words is there once", async () => {
  account = await SimulatedAccount.start();
  const chatId = await begin("Oscar Nyström", "Bread");
  account.refuse("setChatDraftMessage");
  await begin("Oscar Nyström", "Bread\nMilk");
  account.allow("setChatDraftMessage");
  await draftOnPhone(chatId, "Bread\nEggs");
  expect(await find("Oscar Nyström")).toBe("Bread\nEggs\nMilk");
});
