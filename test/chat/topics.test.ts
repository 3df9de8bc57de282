/*
 * Checks how the topics of a forum are read, written to, counted and listed. A test opens either
 * the whole forum or one topic by `topicId`, and lets things happen with `tell`, which delivers an
 * update, or with a query to the client. Chat models and the topic list of one account must then
 * agree, since reading in one changes the counts in the other. `arrive` plays another person
 * writing, with a counter shared by all tests in the file.
 */
import { afterEach, expect, test, vi } from "vitest";
import type { message } from "../../protocol/generated/td.ts";
import { MessageThread } from "../../src/chat/replies/MessageThread.ts";
import { ChatMessage } from "../../src/records/ChatMessage.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

const forum = "Community Garden";
/**
 * The ids of the forum's topics; the gap leaves out 5, which no test needs by name.
 */
const [general, seeds, tools, swap, , rain] = [1, 2, 3, 4, 5, 6];

afterEach(() => vi.unstubAllGlobals());

let arrived = 0;

/** Somebody writes in a topic. */
async function arrive(account: SimulatedAccount, topicId: number, text: string): Promise<number> {
  const chat_id = account.chatId(forum);
  const { last_message: last } = await account.client.query({ "@type": "getChat", chat_id });
  arrived += 1;
  // The factor grows with each call, so two arrivals differ even if `last_message` is the same for
  // both. Ids of messages on Telegram's servers are multiples of 2 ** 20 in TDLib; the third
  // arrival, for example, is 3 * 2 ** 20 above the last message.
  const id = last!.id + arrived * 2 ** 20;
  // A copy of the chat's last message with another id, sender, topic and text; its remaining
  // fields are still those of the original.
  const own: message = {
    ...last!,
    id,
    is_outgoing: false,
    sender_id: { "@type": "messageSenderUser", user_id: 99 },
    topic_id: { "@type": "messageTopicForum", forum_topic_id: topicId },
    content: {
      "@type": "messageText",
      text: { "@type": "formattedText", text, entities: [] },
    } as unknown as message["content"],
  };
  account.tell({ "@type": "updateNewMessage", message: own });
  return id;
}

test("one topic is read and written like a chat, without what stands in the others", async () => {
  const account = await SimulatedAccount.start();
  const model = await account.open(forum, { topicId: seeds });
  // The distinct topics among all loaded messages: a single stray one would make the list longer
  // than `[seeds]`.
  const topicsHere = () => [...new Set(model.allMessages.map(({ topicId }) => topicId))];
  expect([model.headerTitle, topicsHere()]).toEqual(["Seeds & seedlings", [seeds]]);
  const before = model.allMessages.length;
  expect(await model.loadOlder()).toBe(true);
  expect(model.allMessages.length).toBeGreaterThan(before);

  await arrive(account, swap, "Pumpkins!");
  await arrive(account, seeds, "Beans!");
  await model.sendFormatted("I take the beans", []);
  await quiet();
  // Sorted, so the test doesn't depend on which of the two messages comes first.
  const last = model.messages
    .slice(-2)
    .map(({ text }) => text)
    .sort();
  expect([last, topicsHere()]).toEqual([["Beans!", "I take the beans"], [seeds]]);
  // Asked of the library, to see that the message went into the topic there and doesn't merely
  // show in it here.
  const { messages } = await account.client.query({
    "@type": "getForumTopicHistory",
    chat_id: model.chatId,
    forum_topic_id: seeds,
    from_message_id: 0,
    limit: 1,
  });
  expect(messages[0]?.is_outgoing).toBe(true);
  account.close();
});

test("reading one topic leaves the others unread, and the lists follow at once", async () => {
  const account = await SimulatedAccount.start();
  const { chats, topics } = account.account;
  const list = topics.of(account.chatId(forum));
  await list.load();
  const unread = () => Object.fromEntries(list.topics.map(({ id, unreadCount }) => [id, unreadCount]));
  const inForum = () => chats.find(list.chatId)!.unreadCount;
  const before = unread();
  const all = inForum();
  expect(before[seeds]).toBeGreaterThan(0);
  const model = await account.open(forum, { topicId: seeds, openAtLatest: true });
  await model.markLoadedMessagesRead();
  await quiet();
  expect(unread()).toEqual({ ...before, [seeds]: 0 });
  // The forum's own count falls by exactly what the topic had: with 10 unread in all and 3 in the
  // topic, 7 are left.
  expect(inForum()).toBe(all - before[seeds]!);
  // All loaded messages are read with one request, not one for each.
  expect(account.sent("viewMessages")).toHaveLength(1);
  const told = await account.client.query({
    "@type": "getForumTopic",
    chat_id: model.chatId,
    forum_topic_id: seeds,
  });
  expect(told.unread_count).toBe(0);
  // With the chat still on screen, the next message could be read as it arrives, and the count
  // below would stay 0.
  model.onDisappear();
  await arrive(account, seeds, "One more");
  await quiet();
  expect(unread()).toEqual({ ...before, [seeds]: 1 });
  account.close();
});

test("Telegram hears that a forum is read once all its topics are", async () => {
  const account = await SimulatedAccount.start();
  const list = account.account.topics.of(account.chatId(forum));
  await list.load();
  for (const { id, unreadCount } of list.topics) {
    if (unreadCount === 0) continue;
    // Requests with a `source` are about a topic, those without one about the forum as a whole.
    // Before each unread topic is read, none of the second kind may have gone out, as there is
    // still something unread.
    expect(account.sent("viewMessages").every(({ source }) => source)).toBe(true);
    const model = await account.open(forum, { topicId: id, openAtLatest: true });
    await model.markLoadedMessagesRead();
    await quiet();
  }
  const { last_message } = await account.client.query({ "@type": "getChat", chat_id: list.chatId });
  const ofForum = account.sent("viewMessages").filter(({ source }) => !source);
  // After the last topic, the forum is reported as read up to its newest message, whichever topic
  // that is in.
  expect(ofForum.at(-1)?.message_ids).toEqual([last_message!.id]);
  account.close();
});

test("what an answer refers to is found in its own topic", async () => {
  const account = await SimulatedAccount.start();
  const inSeeds = (await account.open(forum, { topicId: seeds })).messages.at(-1)!;
  const model = await account.open(forum, { topicId: tools });
  // Gives a topic only when it differs from the one that is open: `seeds` seen from `tools`, but
  // nothing for a message of `tools` itself, and nothing where the whole forum is open.
  expect(await model.otherTopicOf(inSeeds.id)).toBe(seeds);
  expect(await model.otherTopicOf(model.messages[0]!.id)).toBeUndefined();
  expect(await (await account.open(forum)).otherTopicOf(inSeeds.id)).toBeUndefined();
  account.close();
});

test("an answer stays in its message's topic, also among all messages of the forum", async () => {
  const account = await SimulatedAccount.start();
  const asked = (await account.open(forum, { topicId: seeds })).messages.at(-1)!;
  const model = await account.open(forum);
  // The model is of the whole forum and has no topic of its own, so the topic must come from the
  // message that is answered.
  model.setReply(asked);
  expect(await model.sendFormatted("Beans", [])).toBe(true);
  await quiet();
  expect(model.messages.at(-1)).toMatchObject({ text: "Beans", topicId: seeds });
  // Repeating has to take the topic from the message too, although nothing is being answered any
  // more.
  model.repeatMessage(ChatMessage.create({ ...asked, contentType: "messageText", sourceText: "Me too" }));
  await quiet();
  expect(model.messages.at(-1)).toMatchObject({ text: "Me too", topicId: seeds });
  account.close();
});

test("the field below all topics names the one where the next message goes", async () => {
  const account = await SimulatedAccount.start();
  const inSeeds = (await account.open(forum, { topicId: seeds })).messages.at(-1)!;
  const model = await account.open(forum);
  let shown = model.inputPlaceholder;
  // `shown` changes only when the model notifies, so a name that was computed anew but not
  // announced would fail here.
  model.addListener(() => {
    shown = model.inputPlaceholder;
  });
  const named = (name: string) => expect.poll(() => shown).toBe(`Message in ${name}…`);
  await named("General");
  model.setReply(inSeeds);
  await named("Seeds & seedlings");
  await model.sendFormatted("Beans", []);
  // Sending uses up the reply, so the next message goes to the general topic again, and the field
  // has to say so before it is written.
  await named("General");
  await model.sendFormatted("Who has a key?", []);
  await quiet();
  expect(model.messages.slice(-2).map(({ topicId }) => topicId)).toEqual([seeds, general]);
  // `closedInfo` describes `rain`; the id and name set after the spread turn it into a renaming of
  // the general topic.
  const info = { ...closedInfo(account, model.chatId), forum_topic_id: general, name: "Notices" };
  account.tell({ "@type": "updateForumTopicInfo", info });
  await named("Notices");
  account.close();
});

test.each(["at once", "later"])(
  "what is refused %s as its topic is gone can be sent to the forum",
  async (when) => {
    const account = await SimulatedAccount.start();
    const model = await account.open(forum, { topicId: seeds });
    const isRefusedAtOnce = when === "at once";
    // The same error comes either as the answer to the request itself or only after the message
    // was accepted. Just the first attempt is refused.
    account.answers.sendMessage = { refused: 1, error: "400 TOPIC_DELETED", isRefusedAtOnce };
    void model.sendFormatted("Beans", []);
    await settled(model, () => model.messages.at(-1)!.isFailed);
    account.allow("sendMessage");
    await model.retryMessage(model.messages.at(-1)!.id);
    await quiet();
    // The first request names the topic, the retry doesn't. A retry into the topic would run into
    // the same error, as it no longer exists.
    const places = account.sent("sendMessage").map(({ topic_id }) => topic_id !== undefined);
    expect(places).toEqual([true, false]);
    account.close();
  },
);

test("each topic has a draft of its own, whichever was opened last", async () => {
  const account = await SimulatedAccount.start();
  // Opens, types and leaves, and waits for nothing after typing, so the next topic is opened while
  // this draft may still be on its way.
  const write = async (topicId: number | undefined, text: string) => {
    const model = await account.open(forum, { topicId });
    model.setDraft(text, []);
    model.onDisappear();
    model.dispose();
  };
  await write(seeds, "About seeds");
  await write(undefined, "About everything");
  await write(swap, "About the swap");
  // No time for TDLib to tell of the draft before the topic is opened again.
  const drafts = [];
  // Begins with the topic that was left last, whose draft has had the least time to be told back.
  for (const topicId of [swap, seeds, undefined])
    drafts.push((await account.open(forum, { topicId })).draftText);
  expect(drafts).toEqual(["About the swap", "About seeds", "About everything"]);
  account.close();
});

test("without a network a topic opens with what is known, and keeps what is typed", async () => {
  // Such an answer doesn't come while the test runs, which is how a missing network looks to the
  // page.
  const never = { takes: 1e9 };
  const answers = { getForumTopic: never, getForumTopics: never, getForumTopicHistory: never };
  const account = await SimulatedAccount.start({ answers });
  const list = account.account.topics.of(account.chatId(forum));
  void list.load();
  // On this device is what was read before.
  await account.open(forum);
  const model = await account.open(forum, { topicId: seeds });
  // The topic's messages are picked from those of the forum that were loaded before, since its own
  // history never answers.
  expect(new Set(model.messages.map(({ topicId }) => topicId))).toEqual(new Set([seeds]));
  // The request for the list is still open, yet the list must not claim to be loading for as long
  // as there is no network.
  expect(list.isLoading).toBe(false);
  model.setDraft("Not lost", []);
  model.onDisappear();
  model.dispose();
  // The draft can't be joined with Telegram's, which is unknown, so it has to be kept here by the
  // time `dispose` returns.
  expect(account.kept.join()).toContain("Not lost");
  // Other messages of the forum don't wait for it.
  const other = await account.open(forum);
  expect(await other.sendFormatted("Anybody here?", [])).toBe(true);
  account.close();
});

test("the list has pinned topics first, then what was last written to, also as a draft", async () => {
  const account = await SimulatedAccount.start();
  const chat_id = account.chatId(forum);
  const list = account.account.topics.of(chat_id);
  await list.load();
  const ids = () => list.topics.map(({ id }) => id);
  expect(ids()[0]).toBe(tools);
  const last = await arrive(account, rain, "It rains");
  await quiet();
  // Second place, as `tools` is pinned and stays above whatever was written to last.
  expect([ids()[1], list.find(rain)?.lastMessageText]).toEqual([rain, "It rains"]);
  await account.client.query({
    "@type": "toggleForumTopicIsPinned",
    chat_id,
    forum_topic_id: swap,
    is_pinned: true,
  });
  await quiet();
  // The topic pinned last goes before the one pinned earlier, and both before `rain`.
  expect(ids().slice(0, 3)).toEqual([swap, tools, rain]);
  account.tell({
    "@type": "updateDeleteMessages",
    chat_id,
    message_ids: [last],
    is_permanent: true,
    from_cache: false,
  });
  // With its newest message deleted, the topic has to show another text and not go on quoting the
  // one that is gone.
  await vi.waitFor(() => expect(list.find(rain)?.lastMessageText).not.toBe("It rains"));
  await account.client.query({ "@type": "toggleGeneralForumTopicIsHidden", chat_id, is_hidden: true });
  await quiet();
  // A hidden general topic leaves the list but can still be found by id, so its messages keep a
  // topic to belong to.
  expect([ids().includes(general), list.find(general)?.isHidden]).toEqual([false, true]);

  account.refuse("setForumTopicNotificationSettings");
  // Not awaited yet: the topic shows as muted at once, before Telegram has answered, and goes back
  // to unmuted when the refusal comes.
  const refused = list.setMuted(seeds, true);
  expect(list.find(seeds)?.isMuted).toBe(true);
  await expect(refused).rejects.toThrow();
  expect(list.find(seeds)?.isMuted).toBe(false);
  account.close();
});

test("an answer from the sheet of replies stays in the message's topic", async () => {
  const account = await SimulatedAccount.start();
  const model = await account.open(forum, { topicId: seeds });
  const asked = model.messages.at(-1)!;
  const thread = new MessageThread(account.account, model.chatId, asked.id);
  // Opening gives back the function that closes the thread, and the test has to call it at the
  // end.
  const close = thread.open();
  await vi.waitFor(() => expect(thread.state).toBe("loaded"));
  expect(thread.replies).toEqual([]);
  await thread.send("Yes", async () => true);
  await vi.waitFor(() => expect(thread.replies.map(({ text }) => text)).toEqual(["Yes"]));
  // The open topic has to get the answer too, with both its topic and the message it replies to.
  expect(model.messages.at(-1)).toMatchObject({ text: "Yes", topicId: seeds, replyToMessageId: asked.id });
  close();
  account.close();
});

test("a closed topic takes messages only from who may manage it", async () => {
  const account = await SimulatedAccount.start();
  const model = await account.open(forum, { topicId: rain });
  expect(model.canSendMessages).toBe(true);
  const group = account.account.people.group(model.chatId)!;
  // Takes away the rights the account had in the group. The topic itself hasn't changed; it was
  // closed before, but that didn't bind whoever may manage it.
  account.tell({
    "@type": "updateSupergroup",
    supergroup: { ...group, status: { "@type": "chatMemberStatusMember", tag: "", member_until_date: 0 } },
  });
  await settled(model, () => !model.canSendMessages);
  expect(model.composerNotice).toBe("This topic is closed");
  // This info has `is_closed: false`, so a plain member may write again.
  account.tell({ "@type": "updateForumTopicInfo", info: { ...closedInfo(account, model.chatId) } });
  await settled(model, () => model.canSendMessages);
  account.close();
});

/**
 * Describes the topic `rain` as open; callers spread the result and override the id or name for
 * another topic. The topic has to be in the account's list already, as its name is taken from
 * there and destructuring would throw without it.
 */
function closedInfo(account: SimulatedAccount, chat_id: number) {
  const { name } = account.account.topics.of(chat_id).find(rain)!;
  return {
    "@type": "forumTopicInfo",
    chat_id,
    forum_topic_id: rain,
    name,
    icon: { "@type": "forumTopicIcon", color: 0, custom_emoji_id: "0" },
    creation_date: 0,
    creator_id: { "@type": "messageSenderUser", user_id: 99 },
    is_general: false,
    is_outgoing: false,
    is_closed: false,
    is_hidden: false,
    is_name_implicit: false,
  };
}

test("what is written in a topic that Telegram can't tell of at first gets there all the same", async () => {
  const account = await SimulatedAccount.start();
  account.refuse("getForumTopic", "500 Internal Server Error");
  const model = await account.open(forum, { topicId: seeds });
  // Typed while the topic's own draft is still unknown. Once the question is allowed again,
  // `whenKnown` has to resolve within this run, and only then can the text go to Telegram.
  model.setDraft("Beans?", []);
  account.allow("getForumTopic");
  await model.writing.whenKnown;
  model.onDisappear();
  const topic = { chat_id: model.chatId, forum_topic_id: seeds } as const;
  const atTelegram = () => account.client.query({ "@type": "getForumTopic", ...topic });
  // Polled, since leaving the chat only starts the saving and gives nothing to wait for.
  await expect.poll(async () => JSON.stringify(await atTelegram())).toContain("Beans?");
  account.close();
});

test("what comes while a topic is asked for or read counts once, and no more when it is deleted", async () => {
  const account = await SimulatedAccount.start();
  const { td, topics } = account.account;
  const list = topics.of(account.chatId(forum));
  await list.load();
  const unread = () => list.find(seeds)!.unreadCount;
  const before = unread();
  const ask = td.query.bind(td);
  // Only the next query is caught. Its answer is already made when the message arrives, but is
  // handed over afterwards, so it carries an older count than the update did.
  vi.spyOn(td, "query").mockImplementationOnce(async (request) => {
    const answer = await ask(request);
    await arrive(account, seeds, "Not in the answer");
    return answer;
  });
  await list.load();
  // The older answer must not wipe out the arrival, and it must not be counted twice either.
  expect(unread()).toBe(before + 1);

  const model = await account.open(forum, { topicId: seeds });
  const first = model.messages.find(({ id }) => id > model.lastReadInboxMessageId)!;
  const left = unread();
  const lastId = await arrive(account, seeds, "The list knows it first");
  model.see([first.id]);
  // With 3 unread at first, the arrival makes it 4 and seeing one older message makes it 3 again.
  // Deleting the unseen arrival then leaves 2.
  expect(unread()).toBe(left);
  const gone = { chat_id: list.chatId, message_ids: [lastId], is_permanent: true, from_cache: false };
  account.tell({ "@type": "updateDeleteMessages", ...gone });
  expect(unread()).toBe(left - 1);
  account.close();
});

test("what is to be sent later in the general topic isn't taken for its newest message", async () => {
  const first = await SimulatedAccount.start();
  const model = await first.open(forum, { topicId: general, openAtLatest: true });
  // 3e10 milliseconds are about 347 days, so it stays on the schedule through both runs.
  await model.sendFormatted("Next year", [], new Date(Date.now() + 3e10));
  await quiet();
  // The answer takes longer than the first run lasts, so the second starts with this message still
  // under way.
  first.answers.sendMessage = { takes: 60_000 };
  void model.sendFormatted("Is on its way", []);
  await quiet();
  first.close();
  const second = await SimulatedAccount.start({}, first);
  const next = await second.open(forum, { topicId: general, openAtLatest: true });
  await settled(
    next,
    () => next.messages.at(-1)!.text === "Is on its way" && !next.messages.at(-1)!.isSending,
  );
  await quiet();
  // Only the message that was under way may stand in the topic; the scheduled one, though also
  // newly written, must not appear as its newest.
  expect(next.messages.filter(({ text }) => /Next year|Is on its way/.test(text))).toHaveLength(1);
  // The text was handed over in the first run, so the second has to recognise it and not ask for
  // it to be sent again.
  expect(second.sent("sendMessage")).toEqual([]);
  second.close();
});

test("a topic that was muted for a while isn't for ever", async () => {
  const account = await SimulatedAccount.start();
  const list = account.account.topics.of(account.chatId(forum));
  await list.load();
  const topic = { chat_id: list.chatId, forum_topic_id: seeds };
  const { notification_settings } = await account.client.query({ "@type": "getForumTopic", ...topic });
  // Muted for one second, and by a setting of its own: with the default in use, `mute_for`
  // wouldn't count.
  const settings = { ...notification_settings, use_default_mute_for: false, mute_for: 1 };
  await account.client.query({
    "@type": "setForumTopicNotificationSettings",
    ...topic,
    notification_settings: settings,
  });
  expect(list.find(seeds)!.isMuted).toBe(true);
  // No update says that the time is over, so the list has to find out by itself.
  await expect.poll(() => list.find(seeds)!.isMuted).toBe(false);
  account.close();
});

test("what an earlier run read in secret is forgotten with its topic", async () => {
  const first = await SimulatedAccount.start();
  const chatId = first.chatId(forum);
  const read = { chatId, to: Number.MAX_SAFE_INTEGER, from: 0, count: 1, ids: [], isSecret: true };
  // `seeds` is a topic of the forum, while 999 isn't in it. A third key, added below, belongs to a
  // chat that was read as a whole and has 0 for its topic.
  const keys = [seeds, 999].map((topicId) => `read.${chatId}/${topicId}`);
  for (const topicId of [seeds, 999])
    await first.account.td.preferences.set(`read.${chatId}/${topicId}`, JSON.stringify({ ...read, topicId }));
  // Once it was a forum, which was read as a whole.
  const other = { ...read, chatId: first.chatId("Slow Hikers"), topicId: 0 };
  keys.push(`read.${other.chatId}/0`);
  await first.account.td.preferences.set(keys[2]!, JSON.stringify(other));
  const { topics, td } = (await SimulatedAccount.start({}, first)).account;
  // Which topics still exist is known only from the loaded list, so what is stored can't be sorted
  // out before this.
  await topics.of(chatId).load();
  await quiet();
  // Only the entry of the living topic stays; the vanished topic and the former forum lose theirs.
  expect(keys.map((key) => td.preferences.containsKey(key))).toEqual([true, false, false]);
});

test("a topic of which only the name is told again is asked for before it is shown", async () => {
  const account = await SimulatedAccount.start();
  const list = account.account.topics.of(account.chatId(forum));
  await list.load();
  const { unreadCount } = list.find(seeds)!;
  expect(unreadCount).toBeGreaterThan(0);
  // Built before the group is switched, because `closedInfo` looks up `rain` in the list, which
  // may be emptied by that. The name stays that of `rain`, so `seeds` is told under a new one.
  const info = { ...closedInfo(account, list.chatId), forum_topic_id: seeds };
  const group = account.account.people.group(list.chatId)!;
  // Being no forum for a moment makes what was known of its topics stale, though the group ends as
  // it began.
  for (const is_forum of [false, true])
    account.tell({ "@type": "updateSupergroup", supergroup: { ...group, is_forum } as never });
  account.tell({ "@type": "updateForumTopicInfo", info });
  // The info has no unread count, so the topic must be asked for as a whole first. The count
  // compared next shows that it wasn't filled in with 0.
  expect(await list.whenKnown(seeds)).toBe(true);
  expect(list.find(seeds)).toMatchObject({ unreadCount });
  account.close();
});

test("whoever reads in a forum doesn't ask for its topics each time when Telegram wants a pause", async () => {
  const account = await SimulatedAccount.start();
  // Each request for the topics fails and names a pause of 300 seconds, far longer than the test.
  account.refuse("getForumTopics", "429 Too Many Requests: retry after 300");
  const model = await account.open(forum, { openAtLatest: true });
  await quiet();
  expect(account.sent("getForumTopics")).toHaveLength(1);
  await model.markLoadedMessagesRead();
  // Reading works without the list of topics, and it must not be a reason to ask for that list a
  // second time.
  expect(model.unreadCount).toBe(0);
  expect(account.sent("getForumTopics")).toHaveLength(1);
  account.close();
});

test("a forum that was marked as read takes a topic along though Telegram failed to tell what is in it", async () => {
  const account = await SimulatedAccount.start();
  const list = account.account.topics.of(account.chatId(forum));
  await list.load();
  // The newest message before "Came since" arrives; reading goes up to here and no further, so the
  // later message lies beyond it.
  const { id } = list.find(seeds)!.lastMessage!;
  await arrive(account, seeds, "Came since");
  account.refuse("getForumTopicHistory", "500 Internal Server Error");
  // Reading up to this id needs the topic's history, which fails at first. The failure must not
  // drop the topic: once the history answers again, the id has to turn up in a `viewMessages`
  // request.
  list.reads.readAll(id, false);
  await quiet();
  account.allow("getForumTopicHistory");
  const read = () => account.sent("viewMessages").flatMap(({ message_ids }) => message_ids);
  await vi.waitFor(() => expect(read()).toContain(id));
  account.close();
});
