import { expect, it, onTestFinished, vi } from "vitest";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { currentLocalization } from "../../l10n/currentLocalization.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import {
  archive,
  folder,
  group,
  lastMessage,
  mainList,
  me,
  newChat,
  position,
  privateWith,
  startChats,
  supergroup,
  textMessage,
  user,
} from "./testing/startChats.ts";

type Chats = Awaited<ReturnType<typeof startChats>>;

/** Resolves with the next notification of the list. */
function told({ list }: Chats): Promise<void> {
  return new Promise((resolve) => {
    const subscription = list.addListener(() => {
      subscription.dispose();
      resolve();
    });
  });
}

async function push(chats: Chats, ...updates: readonly TdObject[]): Promise<void> {
  const change = told(chats);
  for (const update of updates) chats.library.push(update);
  await change;
}

const ids = (rows: readonly ChatSummary[]) => rows.map((row) => row.chatId);
const sponsor = { source: { "@type": "chatSourceMtprotoProxy" } };

it("sorts the main list by sponsor, pin, order, date and id", async () => {
  const chats = await startChats();
  await push(
    chats,
    newChat(10, privateWith(10), [position(5)]),
    newChat(11, privateWith(11), [position(5)]),
    newChat(12, privateWith(12), [position(9)]),
    newChat(13, privateWith(13), [position(2, mainList, { is_pinned: true })]),
    newChat(-14, supergroup(14, true), [position(1, mainList, sponsor)]),
    newChat(15, privateWith(15), [position(4, archive)]),
    group(14, "chatMemberStatusLeft"),
  );
  expect(ids(chats.list.chats)).toEqual([-14, 13, 12, 11, 10]);
  expect(ids(chats.list.archivedChats)).toEqual([15]);

  await push(chats, lastMessage(10, textMessage(50, 10, "Hi"), [position(7)]));
  expect(ids(chats.list.chats)).toEqual([-14, 13, 12, 10, 11]);
});

it("tells once a frame, and leaves the records of other chats alone", async () => {
  const chats = await startChats();
  const all = Array.from({ length: 30 }, (_, index) => index + 10);
  await push(chats, ...all.map((id) => newChat(id, privateWith(id), [position(id)])));
  const before = new Map(chats.list.chats.map((row) => [row.chatId, row]));

  const notified = vi.fn();
  chats.list.addListener(notified);
  await push(
    chats,
    ...all.slice(0, 20).map((id) => lastMessage(id, textMessage(id + 100, id, "New"), [position(id)])),
  );
  expect(notified).toHaveBeenCalledTimes(1);
  const changed = chats.list.chats.filter((row) => row !== before.get(row.chatId));
  expect(ids(changed).sort()).toEqual(all.slice(0, 20));
});

it("shows a second list everything that TDLib told before it existed, and each account its own", async () => {
  const chats = await startChats();
  await push(chats, user(10, "Ana"), newChat(10, privateWith(10), [position(5)]));
  const slot = chats.client.addSlot();
  const other = chats.client.clientId(slot)!;
  chats.library.push(newChat(20, privateWith(20), [position(5)]), other);
  expect(ids(chats.accounts.active.chats.list("main"))).toEqual([10]);

  chats.client.setActive(slot);
  expect(ids(chats.accounts.active.chats.list("main"))).toEqual([20]);
});

it("names who wrote last, as soon as the name is known", async () => {
  const chats = await startChats();
  const names = () => Object.fromEntries(chats.list.chats.map((row) => [row.chatId, row.lastSenderName]));
  await push(
    chats,
    user(7, "Lars"),
    newChat(-1, supergroup(1), [position(9)]),
    newChat(-2, supergroup(2), [position(8)]),
    newChat(-3, supergroup(3, true), [position(7)]),
    newChat(-4, supergroup(4), [position(6)]),
    lastMessage(-1, textMessage(1, 7, "Hi"), [position(9)]),
    lastMessage(-2, textMessage(1, me, "Hi", { is_outgoing: true }), [position(8)]),
    lastMessage(-3, textMessage(1, -3, "News", { is_outgoing: true }), [position(7)]),
    lastMessage(-4, textMessage(1, 8, "Who am I?"), [position(6)]),
  );
  expect(names()).toEqual({ "-1": "Lars", "-2": "Me", "-3": undefined, "-4": undefined });

  await push(chats, user(8, "Grace"), lastMessage(-1, textMessage(2, -2, "As a group"), [position(9)]));
  expect(names()).toMatchObject({ "-1": "Chat -2", "-4": "Grace" });

  await push(chats, lastMessage(-1, null, [position(9)]));
  expect(chats.list.chats[0]).toMatchObject({
    lastMessageText: "",
    lastMessageId: 0,
    lastMessageDate: 0,
    lastSenderName: undefined,
  });
});

it("takes over what a chat's user is, except for the user's own chat", async () => {
  const chats = await startChats();
  const bot = {
    type: { "@type": "userTypeBot", has_main_web_app: true },
    is_premium: true,
    accent_color_id: 3,
  };
  await push(
    chats,
    newChat(10, privateWith(10), [position(2)]),
    newChat(me, privateWith(me), [position(1)], { view_as_topics: true }),
    user(10, "Helper", bot),
    user(me, "Mara", bot),
  );
  expect(chats.list.chats[0]).toMatchObject({ kind: "bot", peerHasMainWebApp: true, peerAccentColorId: 3 });
  const own = { kind: "privateChat", isSavedMessages: true, peerIsBot: false, viewAsTopics: false };
  expect(chats.list.chats[1]).toMatchObject(own);
  expect(chats.accounts.active.chats.savedMessages?.chatId).toBe(me);
});

it("hides groups that the user has left, unless the proxy's sponsor shows them", async () => {
  const chats = await startChats();
  await push(
    chats,
    group(1, "chatMemberStatusLeft"),
    newChat(-1, supergroup(1), [position(5)]),
    newChat(-2, supergroup(2, true), [position(1, mainList, sponsor)]),
    group(2, "chatMemberStatusLeft"),
  );
  expect(ids(chats.list.chats)).toEqual([-2]);

  await push(chats, { "@type": "updateChatPosition", chat_id: -2, position: position(3) });
  expect(ids(chats.list.chats)).toEqual([]);

  await push(chats, group(1, "chatMemberStatusMember", { is_forum: true }));
  expect(chats.list.chats).toMatchObject([{ chatId: -1, viewAsTopics: true }]);
  await push(chats, group(1, "chatMemberStatusMember"));
  expect(chats.list.chats).toMatchObject([{ chatId: -1, viewAsTopics: false }]);
});

it("says in the new language what a chat's last message is", async () => {
  const chats = await startChats();
  const photo = { content: { "@type": "messagePhoto" }, is_outgoing: true };
  await push(
    chats,
    newChat(-1, supergroup(1), [position(2)]),
    lastMessage(-1, textMessage(1, me, "", photo), [position(2)]),
  );
  const said = () => [chats.list.chats[0]!.lastSenderName, chats.list.chats[0]!.lastMessageText];
  const english = said();
  onTestFinished(() => currentLocalization.load({ language: "en" }));
  await currentLocalization.load({ language: "de" });
  await expect.poll(said).toEqual([AppStrings.t("chatMeLabel"), AppStrings.t("composerImagePreview")]);
  expect(said()).not.toEqual(english);
});

it("covers blocked previews", async () => {
  const chats = await startChats("casino");
  await push(
    chats,
    newChat(10, privateWith(10), [position(2)]),
    lastMessage(10, textMessage(1, 10, "Best casino in town"), [position(2)]),
  );
  expect(chats.list.chats[0]!.lastMessageText).toBe("[Blocked]");
});

it("follows folders, their counts, and the loss of the selected one", async () => {
  const chats = await startChats();
  const { list, library } = chats;
  library.answer("getChatFolder", { "@type": "chatFolder", name: { text: { text: "Work" } } });
  const folders = (...entries: readonly TdObject[]) => ({
    "@type": "updateChatFolders",
    chat_folders: entries,
  });
  const count = (type: string, chat_list: TdObject, unread: number) => ({
    "@type": type,
    chat_list,
    unread_unmuted_count: unread,
  });
  await push(
    chats,
    folders({ id: 2, name: { text: { text: "Family" } } }, { id: 12, name: { text: { text: "Old" } } }),
    count("updateUnreadChatCount", folder(2), 3),
    count("updateUnreadMessageCount", folder(2), 40),
    count("updateUnreadChatCount", archive, 9),
    newChat(10, privateWith(10), [position(9), position(1, folder(2))]),
    newChat(11, privateWith(11), [position(8), position(2, folder(2))]),
  );
  expect(list.filters).toMatchObject([
    { title: "topicChatAllFilter", unreadChatCount: 0 },
    { title: "Family", folderId: 2, unreadChatCount: 3, unreadMessageCount: 40 },
    { title: "Old", folderId: 12 },
  ]);

  list.selectFilter(list.filters[1]!);
  expect(ids(list.chats)).toEqual([11, 10]);
  // It comes after the place, and must not overwrite it.
  await push(chats, { "@type": "updateChatAddedToList", chat_id: 11, chat_list: folder(2) }, folders());
  expect(list.isAllFilter).toBe(true);
  expect(ids(list.chats)).toEqual([10, 11]);

  await push(chats, { "@type": "updateChatPosition", chat_id: 10, position: position(1, folder(7)) });
  await expect.poll(() => list.filters.at(-1)).toMatchObject({ folderId: 7, title: "Work" });
});

it("takes a chat out of every list that its new positions don't name", async () => {
  const chats = await startChats();
  const positions = [position(9, mainList, { is_pinned: true }), position(9, folder(2))];
  const draft = { "@type": "updateChatDraftMessage", draft_message: null };
  await push(
    chats,
    newChat(10, privateWith(10), positions),
    newChat(11, privateWith(11), positions),
    newChat(12, privateWith(12), positions),
  );
  // Its last message was deleted: it stands so far below now that TDLib hasn't loaded it there.
  await push(chats, lastMessage(10, textMessage(1, 10, "Old")), {
    ...draft,
    chat_id: 11,
    positions: [position(1)],
  });
  expect(chats.list.chats).toMatchObject([{ chatId: 12 }, { chatId: 11, isPinned: false }]);
  expect(ids(chats.accounts.active.chats.list(2))).toEqual([12]);
});

it("counts a chat as muted by the setting for its kind, unless it has its own", async () => {
  const chats = await startChats();
  const scope = (name: string, mute_for: number) => ({
    "@type": "updateScopeNotificationSettings",
    scope: { "@type": `notificationSettingsScope${name}Chats` },
    notification_settings: { mute_for },
  });
  const settings = (use_default_mute_for: boolean, mute_for = 0) => ({
    notification_settings: { use_default_mute_for, mute_for },
  });
  await push(
    chats,
    scope("Group", 60),
    newChat(-1, supergroup(1), [position(9)], settings(true)),
    newChat(-2, supergroup(2), [position(8)], settings(false)),
    newChat(-3, supergroup(3, true), [position(7)], settings(true)),
    newChat(4, privateWith(4), [position(6)], settings(false, 60)),
  );
  const muted = () => ids(chats.list.chats.filter((chat) => chat.isMuted));
  expect(muted()).toEqual([-1, 4]);
  await push(chats, scope("Group", 0), scope("Channel", 60), scope("Private", 60), {
    "@type": "updateChatNotificationSettings",
    chat_id: 4,
    ...settings(true),
  });
  expect(muted()).toEqual([-3, 4]);
});

it("takes what the program itself has read off the counts, never below 0", async () => {
  const chats = await startChats();
  await push(chats, {
    "@type": "updateUnreadMessageCount",
    chat_list: mainList,
    unread_unmuted_count: 5,
  });
  const change = told(chats);
  chats.client.tellLocally({
    "@type": "zelkUnreadDelta",
    chat_list: { "@type": "chatListMain" },
    chat_id: 1,
    chat_delta: -1,
    message_delta: -3,
  });
  await change;
  expect(chats.list.filters[0]).toMatchObject({ unreadChatCount: 0, unreadMessageCount: 2 });
});

it("ends loading when there is nothing, and asks an exhausted list no more", async () => {
  const chats = await startChats();
  expect(chats.list.isInitialLoading).toBe(true);
  await told(chats);
  expect(chats.list.isInitialLoading).toBe(false);
  chats.list.loadMore();
  expect(chats.library.requests("loadChats")).toHaveLength(1);
});
