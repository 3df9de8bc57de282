import { beforeEach, describe, expect, it } from "vitest";
import { unknownTopic } from "../../channels/topics/unknownTopic.ts";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { pinErrorNotice } from "../../l10n/pinErrorNotice.ts";
import { TdError } from "../../tdlib/TdError.ts";
import type { TdFunctionName } from "../../tdlib/TdObject.ts";
import {
  archive,
  group,
  lastMessage,
  mainList,
  newChat,
  position,
  privateWith,
  startChats,
  supergroup,
  textMessage,
} from "../store/testing/startChats.ts";

let chats: Awaited<ReturnType<typeof startChats>>;
const ok = { "@type": "ok" };
const refusal = { "@type": "error", code: 400, message: "REFUSED" };
const row = () => chats.accounts.active.chats.find(10)!;
const sent = (...types: readonly TdFunctionName[]) =>
  types.map((type) => chats.library.requests(type).length);

beforeEach(async () => {
  chats = await startChats();
  chats.library.push(
    newChat(10, privateWith(10), [position(5)], { unread_count: 3, is_marked_as_unread: true }),
  );
  chats.library.push(lastMessage(10, textMessage(77, 10, "Hi"), [position(5)]));
});

describe("marking a chat read", () => {
  it("shows it at once and tells Telegram", async () => {
    chats.library.answer("viewMessages", ok).answer("toggleChatIsMarkedAsUnread", ok);
    chats.list.markRead(row());
    expect(row()).toMatchObject({ unreadCount: 0, isMarkedAsUnread: false });
    expect(chats.library.requests("viewMessages")).toMatchObject([{ message_ids: [77], force_read: true }]);
    chats.list.markRead(row());
    expect(sent("viewMessages", "toggleChatIsMarkedAsUnread")).toEqual([1, 1]);
  });

  it("gives the row back what it had when Telegram refuses, and says so once", async () => {
    const told = appOverlay.toasts.length;
    chats.library.answer("viewMessages", refusal).answer("toggleChatIsMarkedAsUnread", refusal);
    chats.list.markRead(row());
    await expect.poll(() => row()).toMatchObject({ unreadCount: 3, isMarkedAsUnread: true });
    const texts = () => appOverlay.toasts.slice(told).map(({ text }) => text);
    await expect.poll(texts).toEqual(["Action failed: Telegram refused it"]);
  });

  it("keeps a newer count that arrived before the refusal", async () => {
    chats.library.answer("viewMessages", refusal).answer("toggleChatIsMarkedAsUnread", refusal);
    chats.list.markRead(row());
    chats.library.push({ "@type": "updateChatReadInbox", chat_id: 10, unread_count: 4 });
    await expect.poll(() => row().isMarkedAsUnread).toBe(true);
    expect(row().unreadCount).toBe(4);
  });

  it("reads whole lists at once, and gives back what Telegram refuses", async () => {
    chats.accounts.active.chats.publish();
    chats.library.answer("toggleChatIsMarkedAsUnread", ok);
    chats.library.answer("readChatList", refusal);
    chats.list.markAllRead();
    expect(row()).toMatchObject({ unreadCount: 0, isMarkedAsUnread: false });
    expect(sent("readChatList", "viewMessages", "toggleChatIsMarkedAsUnread")).toEqual([2, 0, 1]);
    await expect.poll(() => row().unreadCount).toBe(3);
  });

  it("reads the archive alone", () => {
    chats.accounts.active.chats.publish();
    chats.library.answer("readChatList", ok);
    chats.list.markArchiveRead();
    expect(chats.library.requests("readChatList")).toMatchObject([
      { chat_list: { "@type": "chatListArchive" } },
    ]);
    expect(row().unreadCount).toBe(3);
  });

  it.each(["markRead", "markAllRead"] as const)(
    "counts in ghost mode only what comes after, and sends no receipt: %s",
    async (mark) => {
      chats.library.answer("getChat", {
        "@type": "chat",
        id: 10,
        type: privateWith(10),
        notification_settings: { use_default_mute_for: true },
        unread_count: 3,
        positions: [position(5)],
        last_message: { id: 77 },
      });
      const total = { "@type": "updateUnreadMessageCount", chat_list: mainList, unread_unmuted_count: 8 };
      chats.library.push(total);
      chats.accounts.active.chats.publish();
      chats.ghostMode.suppressReadReceipts = true;
      chats.list[mark](row());
      expect(row().unreadCount).toBe(0);
      await expect.poll(() => chats.client.unreadCountsForActiveSlot().messageCount).toBe(5);
      chats.library.push({ "@type": "updateChatReadInbox", chat_id: 10, unread_count: 4 });
      expect(row().unreadCount).toBe(1);
      expect(sent("viewMessages", "readChatList")).toEqual([0, 0]);
    },
  );
});

it.each(["markRead", "markAllRead", "markArchiveRead"] as const)(
  "takes the topics of a forum along: %s",
  async (mark) => {
    const { library, list, accounts } = chats;
    const forum = { chat_id: -20, unread_count: 2 };
    const positions = [position(4), position(4, archive)];
    library.push(group(20, "chatMemberStatusMember", { is_forum: true }));
    library.push(newChat(-20, supergroup(20), positions, forum));
    library.push(lastMessage(-20, textMessage(90, 10, "Tea"), positions));
    accounts.active.chats.publish();
    const topic = (forum_topic_id: number, unread_count: number) => {
      const info = { forum_topic_id, name: "Bees", icon: { color: 0, custom_emoji_id: "0" } };
      const last_message = textMessage(80 + forum_topic_id, 10, "Tea");
      return { ...unknownTopic, info, unread_count, last_message };
    };
    library
      .answer("readChatList", ok)
      .answer("viewMessages", ok)
      .answer("getChat", { "@type": "chat", id: -20, type: supergroup(20), unread_count: 0, positions })
      .answer("getMessage", textMessage(85, 10, "Tea"))
      .answer("getForumTopics", { "@type": "forumTopics", topics: [topic(5, 1), topic(6, 0), topic(7, 3)] });
    list[mark](accounts.active.chats.find(-20)!);
    const read = () =>
      library.requests("viewMessages").flatMap(({ source, message_ids }) => (source ? message_ids : []));
    await expect.poll(read).toEqual([85, 87]);
  },
);

it("puts a refused pin back and says why", async () => {
  const message = "The maximum number of pinned chats exceeded";
  chats.library.answer("toggleChatIsPinned", { "@type": "error", code: 400, message });
  chats.list.togglePin(row());
  expect(row().isPinned).toBe(true);
  await expect.poll(() => chats.list.notice).toBe("chatInfoPinLimitReachedError");
  expect(row().isPinned).toBe(false);
});

it.each([
  [new TdError(400, "PINNED_DIALOGS_TOO_MUCH"), "chatInfoPinLimitReachedError"],
  [new TdError(400, " "), "chatInfoPinFailed"],
  [new TdError(500, " Request aborted "), "Pin failed: Request aborted"],
])("says what went wrong with a pin: %s", (error, notice) => {
  expect(pinErrorNotice(error)).toBe(notice);
});

it("deletes a secret chat by the first way that works, and takes its row away at once", async () => {
  const type = { "@type": "chatTypeSecret", secret_chat_id: 5, user_id: 10 };
  chats.library.push(newChat(20, type, [position(6)]));
  chats.library
    .answer("getChat", { "@type": "chat", id: 20, type })
    .answer("deleteChat", refusal)
    .answer("deleteChatHistory", ({ revoke }) => (revoke ? refusal : ok))
    .answer("closeSecretChat", refusal);
  await chats.list.deleteChat(chats.accounts.active.chats.find(20)!);
  expect(sent("deleteChat", "deleteChatHistory", "closeSecretChat")).toEqual([1, 2, 1]);
  expect(chats.list.chats.map((chat) => chat.chatId)).toEqual([10]);
});

it("doesn't delete a group that it couldn't leave", async () => {
  chats.library.answer("leaveChat", refusal);
  await expect(chats.list.leaveAndDeleteChat(row())).rejects.toThrow("REFUSED");
  expect(sent("deleteChatHistory")).toEqual([0]);
});

it("has left a public group although its history can't be deleted", async () => {
  chats.library.answer("leaveChat", ok).answer("deleteChatHistory", refusal);
  await expect(chats.list.leaveAndDeleteChat(row())).resolves.toBeUndefined();
});
