import { beforeEach, expect, it } from "vitest";
import { Navigator } from "../../navigation/Navigator.ts";
import { createTestPlatform } from "../../platform/testing/createTestPlatform.ts";
import {
  lastMessage,
  newChat,
  position,
  privateWith,
  startChats,
  textMessage,
} from "../store/testing/startChats.ts";
import { ChatListViewState } from "./ChatListViewState.ts";

let chats: Awaited<ReturnType<typeof startChats>>;
let screen: ChatListViewState;
const row = () => chats.accounts.active.chats.find(10)!;

beforeEach(async () => {
  chats = await startChats();
  screen = new ChatListViewState(chats.list, new Navigator(), createTestPlatform().preferences);
});

it.each([
  [{ unread_count: 3 }, "chatListMarkRead"],
  [{ is_marked_as_unread: true }, "chatListMarkRead"],
  [{}, "chatListMarkUnread"],
])("a chat with %j can be swiped for what it isn't yet: %s", (state, label) => {
  chats.library.push(newChat(10, privateWith(10), [position(5)], state));
  const labels = () => screen.actionsFor(row()).map(({ labelKey }) => labelKey);
  expect(labels()).toEqual(["chatInfoPin", label, "chatDelete"]);
  chats.library.push({
    "@type": "updateChatPosition",
    chat_id: 10,
    position: position(5, undefined, { is_pinned: true }),
  });
  expect(labels()).toEqual([label, "chatListUnpin"]);
});

it("a chat that is pinned elsewhere while its menu is open stays so", () => {
  chats.library.push(newChat(10, privateWith(10), [position(5)]));
  chats.library.push(lastMessage(10, textMessage(77, 10, "Hi"), [position(5)]));
  const [pin] = screen.actionsFor(row());
  chats.library.push({
    "@type": "updateChatPosition",
    chat_id: 10,
    position: position(5, undefined, { is_pinned: true }),
  });
  pin!.onTap();
  expect(row().isPinned).toBe(true);
});
