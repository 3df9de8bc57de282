import { afterEach, beforeEach, expect, it } from "vitest";
import { maySend } from "../../src/chat/maySend.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import { SimulatedAccount, settled } from "./SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});
afterEach(() => account.close());

const works = (sending: Promise<void>) =>
  sending.then(
    () => true,
    () => false,
  );

/** What TDLib does; the library's own tests see to it that the simulator refuses the same. */
const taken = async (model: ChatViewModel) => ({
  poll: await works(model.sendPoll("When?", ["Now", "Then"])),
  checklist: await works(model.sendChecklist("Shopping", ["Bread"])),
});

it.each(["Ben Okafor", "Canal Street 14", "Slow Kitchen", "Mara's Plants", "Mara Lindqvist"])(
  "offers in %s what the chat takes",
  async (title) => {
    const model = await account.open(title);
    const allowed = { poll: model.allows("poll"), checklist: model.allows("checklist") };
    expect(allowed).toEqual(await taken(model));
  },
);

it("a muted channel has no button that would mute it, not even before Telegram answers", async () => {
  const { chats } = account.account;
  const { chatId, title } = chats.list("main").find(({ kind }) => kind === "channel")!;
  await chats.switches.setMuted(chatId, true);
  expect(account.model(title).isMuted).toBe(true);
});

it("a refused poll keeps the message that it was to answer", async () => {
  const model = await account.open("Canal Street 14");
  const answered = model.messages.at(-1)!;
  model.setReply(answered);
  account.refuse("sendMessage");
  await expect(model.sendPoll("When?", ["Now", "Then"])).rejects.toThrow("REFUSED");
  expect(model.replyTo?.id).toBe(answered.id);
});

it("who comes back to a private group has its messages again, in the chat that stayed open", async () => {
  const model = await account.open("Transit app");
  const read = model.messages.map(({ id }) => id);
  await account.client.query({ "@type": "leaveChat", chat_id: model.chatId });
  await settled(model, () => model.messages.length === 0);
  await account.client.query({ "@type": "joinChat", chat_id: model.chatId });
  await settled(model, () => model.messages.length >= 30);
  const shown = model.messages.map(({ id }) => id);
  expect(shown.slice(-30)).toEqual(read.slice(-30));
});

it("a group for photos takes no files, also as comments, and says so before they are sent", async () => {
  const model = await account.open("自転車と写真");
  for (const answered of [undefined, model.messages.at(-1)!]) {
    expect(await maySend(model, { kinds: ["photo", "photo"], answered })).toBe(true);
    expect(await maySend(model, { kinds: ["photo", "document"], answered })).toBe(false);
  }
  expect(appOverlay.toasts.at(-1)?.text).toBe("You can’t send that in this chat");
});

it("slow mode holds back what is to go out now, and nothing that waits for its date", async () => {
  const model = await account.open("Hausmusik am Kanal 🎻");
  await model.sendFormatted("Guten Abend", []);
  await settled(model, () => model.slowModeEnd > 0);
  expect(await maySend(model, { kinds: ["text"] })).toBe(false);
  expect(appOverlay.toasts.at(-1)?.text).toMatch(/slow mode/i);
  expect(await maySend(model, { kinds: ["text"], isForLater: true })).toBe(true);
  const outcome = account.until((update) =>
    /^updateMessageSend(Succeeded|Failed)$/.test(String(update["@type"])),
  );
  void model.sendFormatted("Gute Nacht", [], new Date(Date.now() + 3_600_000));
  expect((await outcome)["@type"]).toBe("updateMessageSendSucceeded");
});

it("nobody can write on to somebody who deletes their account", async () => {
  const model = await account.open("Ben Okafor");
  const { user } = account.account.people.person(model.peerUserId!)!;
  expect(model.statusText).not.toBe("");
  const gone = { type: { "@type": "userTypeDeleted" }, status: { "@type": "userStatusEmpty" } };
  account.tell({ "@type": "updateUser", user: { ...user, ...gone } });
  await settled(model, () => !model.canSendMessages);
  expect([model.composerNotice, model.statusText]).toEqual(["This account is deleted", ""]);
});

it("where the general topic is closed, the others can still be answered, until there are no topics any more", async () => {
  const model = await account.open("Community Garden");
  const { people, topics } = account.account;
  await topics.of(model.chatId).load();
  const { info } = await account.client.query({
    "@type": "getForumTopic",
    chat_id: model.chatId,
    forum_topic_id: 1,
  });
  expect(model.canSendMessages).toBe(true);
  const supergroup = { ...people.group(model.chatId)!, status: { "@type": "chatMemberStatusMember" } };
  account.tell({ "@type": "updateSupergroup", supergroup });
  account.tell({
    "@type": "updateForumTopicInfo",
    info: { ...info, is_closed: true, is_outgoing: false },
  });
  await settled(model, () => !model.canSendMessages);
  expect(model.composerNotice).toBe("The general topic is closed. You can reply in the others.");
  const isOf = (general: boolean) => model.messages.findLast(({ topicId }) => (topicId === 1) === general)!;
  expect([model.hurdle(isOf(true)), model.hurdle(isOf(false))]).toEqual(["chatTopicClosed", undefined]);
  model.setReply(isOf(false));
  expect(model.canSendMessages).toBe(true);
  model.setReply(undefined);
  expect(model.canSendMessages).toBe(false);
  account.tell({ "@type": "updateSupergroup", supergroup: { ...supergroup, is_forum: false } });
  await settled(model, () => model.canSendMessages);
  expect(model.isForum).toBe(false);
});
