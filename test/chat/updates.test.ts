/*
 * Feeds hand-made TDLib updates into a simulated account and checks what the view model of an open
 * chat shows afterwards. The account lives in one module variable that is renewed before each
 * test, and the helpers read it at the moment of the call. Many expectations follow an update
 * without any wait, so the model has to take those updates in synchronously. Where the model first
 * has to ask for something, a test waits with `quiet` or `settled` before it goes on.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { delay } from "../../src/base/timing.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { ChatMessage } from "../../src/records/ChatMessage.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

/**
 * Tests may put another account here: `tell` and `afterEach` look the variable up when they run,
 * so both follow the replacement.
 */
let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});

afterEach(() => account.close());

/** As if TDLib had sent it. */
const tell = (update: TdObject) => account.tell(update);

/**
 * The action carries nothing but its type. An action stays in force for its user until another
 * one, such as chatActionCancel, takes its place.
 */
const does = (model: ChatViewModel, user_id: number, action: string) =>
  tell({
    "@type": "updateChatAction",
    chat_id: model.chatId,
    sender_id: { "@type": "messageSenderUser", user_id },
    action: { "@type": action },
  });

test("the header says who is there, what the user may do and who types", async () => {
  const group = await account.open("Lindqvists");
  await quiet();
  expect(group.headerTitle).toBe("Lindqvists (4)");
  // A Set keeps the order of first appearance, so these are two different senders of incoming
  // messages. The loaded messages need at least two of them, or `second` would be undefined.
  const [first, second] = [
    ...new Set(group.messages.filter(({ isOutgoing }) => !isOutgoing).map(({ senderId }) => senderId!)),
  ];
  does(group, first!, "chatActionRecordingVoiceNote");
  await quiet();
  const name = group.messages.find(({ senderId }) => senderId === first)!.senderName;
  expect(group.subtitle).toBe(`${name} is recording voice…`);
  // One active user is named, two are counted. Once the first cancels, the second is left alone
  // and the subtitle goes back to the wording for a single person.
  does(group, second!, "chatActionTyping");
  expect(group.subtitle).toBe("2 people active…");
  does(group, first!, "chatActionCancel");
  expect(group.subtitle).toContain("is typing…");

  // Compared twice: on the model before the chat is opened, and again after opening has come to
  // rest, so that loading must not change the answer for a moment or for good.
  const reading = { isChannel: true, canSendMessages: false, composerNotice: "Only admins can post" };
  expect(account.model("City Trams"), "from the first moment").toMatchObject(reading);
  const channel = await account.open("City Trams");
  await quiet();
  expect(channel).toMatchObject(reading);
  const saved = await account.open("Mara Lindqvist");
  await quiet();
  expect([saved.title, saved.subtitle]).toEqual(["Saved Messages", ""]);
  const bot = await account.open("Tram Bot");
  await quiet();
  expect(bot.isBot).toBe(true);
  expect(bot.botCommands!.length).toBeGreaterThan(0);
});

test("a group that is opened again shows at once who leads it", async () => {
  // `afterEach` closes only the account that is current by then, so the one from `beforeEach` has
  // to be closed before it is replaced. Without latency, fresh answers might arrive before the
  // check and hide that nothing was remembered.
  account.close();
  account = await SimulatedAccount.start({ latency: 30 });
  // Gives one name for each message by someone with a role other than "member", so a leader who
  // wrote three messages is listed three times. A missing role counts as "member".
  const leaders = ({ messages }: ChatViewModel) =>
    messages.flatMap(({ senderName, senderRole = "member" }) => (senderRole === "member" ? [] : senderName));
  const model = await account.open("Slow Hikers");
  await settled(model, () => leaders(model).length > 0);
  await quiet();
  // There is no wait after the second opening: the roles must already be there when `open`
  // resolves.
  expect(leaders(await account.open("Slow Hikers"))).toEqual(leaders(model));
});

test("who may write as their channel finds the choice in place in the next run", async () => {
  const model = await account.open("Slow Hikers");
  await settled(model.identities, () => model.identities.canChoose);
  // The second account is started from the first while that one still runs. It never gets into the
  // shared variable, so the test closes it itself.
  const next = await SimulatedAccount.start({}, account);
  // Once the list of chats is there.
  await quiet();
  expect(next.model("Slow Hikers").identities.all).toEqual(model.identities.all);
  // A chat without such a choice stays empty, which shows that what is kept belongs to one chat
  // and doesn't spill over to others.
  expect(next.model("Canal Street 14").identities.all).toEqual([]);
  next.close();
});

test("rights follow what happens to the user while the chat is open", async () => {
  const model = await account.open("Slow Hikers");
  await quiet();
  const status = (status: object) =>
    tell({
      "@type": "updateSupergroup",
      supergroup: { "@type": "supergroup", id: model.supergroupId, status },
    });
  // The cases run in this order on one model, so each also has to undo the one before. Leaving
  // sets canJoin to true and the ban takes it back; the notice "You are muted" must be empty again
  // for the creator.
  const cases = [
    [{ "@type": "chatMemberStatusLeft" }, { canSendMessages: false, isMember: false, canJoin: true }],
    [
      { "@type": "chatMemberStatusBanned" },
      { canJoin: false, composerNotice: "You were removed from this group" },
    ],
    [
      { "@type": "chatMemberStatusRestricted", is_member: true, permissions: {} },
      { isMember: true, composerNotice: "You are muted" },
    ],
    [
      { "@type": "chatMemberStatusCreator" },
      { canSendMessages: true, canDeleteMessages: true, composerNotice: "" },
    ],
  ] as const;
  for (const [object, expected] of cases) {
    status(object);
    expect(model, object["@type"]).toMatchObject(expected);
  }
});

test("only Telegram itself can close a chat for its terms", async () => {
  const model = await account.open("Lindqvists");
  // The same words are used twice: first as the text of an ordinary message, which must change
  // nothing, then as the restriction reason of the supergroup, which closes the chat.
  const notice = "This group can’t be displayed because it violated Telegram's Terms of Service.";
  model.sendFormatted(notice, []);
  await settled(model, () => !model.messages.at(-1)!.isSending);
  // Loads the message again from the history, so the check covers it as received and not just as
  // written here.
  await model.loadLatestHistory();
  expect(model.isTosRestricted).toBe(false);
  expect(model.messages.at(-1)!.text).toBe(notice);

  const group = await account.open("Slow Hikers");
  const restriction_info = { "@type": "restrictionInfo", restriction_reason: notice };
  // The user is still a plain member, so the lost right to send can come only from the
  // restriction.
  const status = { "@type": "chatMemberStatusMember" };
  const supergroup = { "@type": "supergroup", id: group.supergroupId, status, restriction_info };
  tell({ "@type": "updateSupergroup", supergroup });
  expect(group).toMatchObject({
    isTosRestricted: true,
    canSendMessages: false,
    canJoin: false,
    messages: [],
  });
  expect(group.composerNotice).toContain("Terms of Service");
});

test("messages go only when they are deleted, and take what refers to them along", async () => {
  const model = await account.open("Oscar Nyström");
  const target = model.messages.at(-1)!;
  // With `from_cache` true TDLib merely drops the messages from its memory and they still exist,
  // so the model has to keep them. Only false means a real deletion.
  const leave = (from_cache: boolean) =>
    tell({ "@type": "updateDeleteMessages", chat_id: model.chatId, message_ids: [target.id], from_cache });
  // The draft is written before editing starts. When the edited message is deleted, the edit ends
  // and this text has to be back in the field.
  model.setDraft("Half a thought", []);
  model.setEdit(target);
  leave(true);
  expect(model.message(target.id)).toBe(target);
  leave(false);
  expect(model.message(target.id)).toBeUndefined();
  expect(model.editing).toBeUndefined();
  expect(model.draftText).toBe("Half a thought");
});

test("scheduled messages and those of other chats stay out", async () => {
  const model = await account.open("Oscar Nyström");
  // Holds the array itself. The later `toBe` compares identity, so even a new array with the same
  // messages would fail.
  const before = model.messages;
  const message = { "@type": "message", id: before.at(-1)!.id + 2 ** 20, chat_id: model.chatId };
  const scheduling_state = { "@type": "messageSchedulingStateSendAtDate" };
  tell({ "@type": "updateNewMessage", message: { ...message, scheduling_state } });
  tell({ "@type": "updateNewMessage", message: { ...message, chat_id: 5 } });
  tell({ "@type": "updateMessageContent", chat_id: model.chatId, message_id: 8, new_content: {} });
  expect(model.messages).toBe(before);
  // The same message without the scheduling state and with the right chat is accepted, so the
  // earlier ones were kept out for those fields alone.
  tell({ "@type": "updateNewMessage", message });
  expect(model.messages).toHaveLength(before.length + 1);
});

test("what is pinned while the pinned messages load isn't missed", async () => {
  const model = await account.open("Slow Hikers");
  await quiet();
  const pin = () =>
    tell({ "@type": "updateMessageIsPinned", chat_id: model.chatId, message_id: 1, is_pinned: true });
  const before = account.sent("searchChatMessages").length;
  // The first change starts a search and the other four arrive while it runs. They must lead to
  // one more search together: two in all, neither one, which would miss them, nor five.
  for (let change = 0; change < 5; change++) pin();
  await quiet();
  expect(account.sent("searchChatMessages")).toHaveLength(before + 2);
});

test("a draft from elsewhere comes into the field unless the user is typing", async () => {
  const model = await account.open("Oscar Nyström");
  const receive = (text: string) => {
    const content = { "@type": "draftMessageContentText", text: { "@type": "formattedText", text } };
    const draft_message = { "@type": "draftMessage", content };
    tell({ "@type": "updateChatDraftMessage", chat_id: model.chatId, draft_message, positions: [] });
  };
  receive("From the phone");
  expect(model.draftText).toBe("From the phone");
  // From here on the field holds the user's own text, so the next draft from outside must not
  // replace it, though the first one did.
  model.setDraft("From the phone, and more", []);
  receive("From the phone again");
  expect(model.draftText).toBe("From the phone, and more");
});

test("a mention is put into the draft once, as a link to its user", async () => {
  const model = await account.open("Lindqvists");
  await quiet();
  const other = model.messages.findLast((message) => !message.isOutgoing && !message.isService)!;
  model.setReply(other);
  const label = `@${other.senderName}`;
  model.insertMention(other);
  const type = { "@type": "textEntityTypeMentionName", user_id: other.senderId };
  expect(model.writing.text).toEqual({
    text: `${label} `,
    entities: [{ "@type": "textEntity", offset: 0, length: label.length, type }],
  });
  model.sendFormatted(model.writing.text.text, model.writing.text.entities);
  const [entity] = model.messages.at(-1)!.sourceEntities;
  expect(entity).toMatchObject({ offset: 0, length: label.length, userId: other.senderId });
});

test("a new name shows at once wherever the person appears in an open chat", async () => {
  const model = await account.open("Lindqvists");
  await quiet();
  const written = model.messages.find(({ isOutgoing, isService }) => !isOutgoing && !isService)!;
  const { user } = account.account.people.person(written.senderId!)!;
  const origin = { "@type": "messageOriginUser", sender_user_id: user.id };
  const content = { "@type": "messageText", text: { "@type": "formattedText", text: "See", entities: [] } };
  const message = { "@type": "message", chat_id: model.chatId, is_outgoing: true, date: 1, content };
  const reply_to = { "@type": "messageReplyToMessage", chat_id: model.chatId, message_id: written.id };
  const newest = model.messages.at(-1)!.id;
  // The ids rise from the newest one, by 8 and then by 16, so the last two messages are the reply
  // and then the forward.
  tell({ "@type": "updateNewMessage", message: { ...message, id: newest + 8, reply_to } });
  const forward_info = { "@type": "messageForwardInfo", origin, date: 1 };
  tell({ "@type": "updateNewMessage", message: { ...message, id: newest + 16, forward_info } });
  // Lets the old name settle in all three places first; the rename then has to replace names
  // already shown.
  await quiet();
  tell({ "@type": "updateUser", user: { ...user, first_name: "Zoraida", last_name: "" } });
  const [answer, forward] = model.messages.slice(-2);
  expect(model.messages.find(({ id }) => id === written.id)?.senderName).toBe("Zoraida");
  expect(answer?.replyToSenderName).toBe("Zoraida");
  expect(forward?.forwardSenderName).toBe("Zoraida");
});

test("a quote shows what its message says now, loaded or not, until that is deleted", async () => {
  const model = await account.open("Ben Okafor");
  await quiet();
  // Taken before older messages are loaded. An own text below this id is therefore one that only
  // `loadOlder` brought in.
  const { from } = model.window;
  await model.loadOlder();
  await model.loadOlder();
  const own = model.messages.filter(ChatMessage.isPlainText).filter(({ isOutgoing }) => isOutgoing);
  const quoted = [own.findLast(({ id }) => id < from)!, own.at(-1)!];
  for (const message of quoted) {
    model.setReply(message);
    await model.sendFormatted(`About ${message.id}`, []);
  }
  await settled(model, () => !model.messages.some(({ isSending }) => isSending));
  await model.loadLatestHistory();
  // Makes sure of the setup: back at the latest history, the first quoted message is no longer
  // loaded and the second is. The checks below thus cover both ways a quote can learn of a change.
  expect(quoted.map(({ id }) => model.message(id) !== undefined)).toEqual([false, true]);
  const quotes = () =>
    model.messages.slice(-2).map((one) => (one.replyToIsDeleted ? "deleted" : one.replyToText));
  await vi.waitFor(() => expect(quotes()).toEqual(quoted.map(({ text }) => text)));

  const { chatId: chat_id } = model;
  const text = { "@type": "formattedText", text: "Said better" } as const;
  for (const { id: message_id } of quoted)
    await account.client.query({
      "@type": "editMessageText",
      chat_id,
      message_id,
      input_message_content: { "@type": "inputMessageText", text },
    });
  await vi.waitFor(() => expect(quotes()).toEqual(["Said better", "Said better"]));
  const message_ids = quoted.map(({ id }) => id);
  await account.client.query({ "@type": "deleteMessages", chat_id, message_ids, revoke: true });
  expect(quotes()).toEqual(["deleted", "deleted"]);
});

test("an open chat in which many write is drawn seldom while nobody sees the window", async () => {
  const model = await account.open("Ana Ferreira", { openAtLatest: true });
  await quiet();
  const last = model.messages.at(-1)!.id;
  vi.stubGlobal("document", { hidden: true });
  // Hands out a frame number but never calls back, as no frame comes in a hidden window. Drawing
  // that relied on frames alone would never happen.
  vi.stubGlobal("requestAnimationFrame", () => 1);
  vi.stubGlobal("cancelAnimationFrame", () => {});
  onTestFinished(() => void vi.unstubAllGlobals());
  const draw = vi.fn();
  model.addListener(draw);
  for (let number = 1; number <= 30; number++) {
    const message = { "@type": "message", id: last + number * 2 ** 20, chat_id: model.chatId };
    tell({ "@type": "updateNewMessage", message });
    await delay(20);
  }
  await expect.poll(() => draw.mock.calls.length).toBeGreaterThan(0);
  expect(model.messages.at(-1)!.id).toBe(last + 30 * 2 ** 20);
  // Thirty messages at least 20 ms apart may cause five draws at most, while the model's own list
  // is complete all the same.
  expect(draw.mock.calls.length).toBeLessThan(6);
});
