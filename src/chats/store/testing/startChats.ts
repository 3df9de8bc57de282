import { openTestAccounts } from "../../../app/testing/openTestAccounts.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { startTestClient } from "../../../tdlib/testing/startTestClient.ts";
import { ChatListViewModel } from "../../model/ChatListViewModel.ts";

export const me = 1;

/** A chat list over a scripted library. */
export async function startChats(blocked = "") {
  const { client, library } = await startTestClient();
  const accounts = openTestAccounts(client, {
    matches: (text) => blocked !== "" && text.includes(blocked),
    addListener: () => ({ dispose: () => {} }),
  });
  const ghostMode = { suppressReadReceipts: false };
  library.push({
    "@type": "updateOption",
    name: "my_id",
    value: { "@type": "optionValueInteger", value: `${me}` },
  });
  library.answer("loadChats", { "@type": "error", code: 404, message: "Not Found" });
  const list = new ChatListViewModel(accounts.active, ghostMode);
  list.onAppear();
  return { client, library, accounts, ghostMode, list };
}

export const mainList = { "@type": "chatListMain" };
export const archive = { "@type": "chatListArchive" };
export const folder = (id: number) => ({ "@type": "chatListFolder", chat_folder_id: id });

export const position = (order: number, list: TdObject = mainList, more: TdObject = {}): TdObject => ({
  "@type": "chatPosition",
  list,
  order: `${order}`,
  is_pinned: false,
  ...more,
});

export const privateWith = (userId: number) => ({ "@type": "chatTypePrivate", user_id: userId });
export const supergroup = (id: number, isChannel = false) => ({
  "@type": "chatTypeSupergroup",
  supergroup_id: id,
  is_channel: isChannel,
});

export function newChat(
  id: number,
  type: TdObject,
  positions: readonly TdObject[],
  more: TdObject = {},
): TdObject {
  return {
    "@type": "updateNewChat",
    chat: {
      "@type": "chat",
      id,
      title: `Chat ${id}`,
      type,
      positions,
      chat_lists: positions.map(({ list }) => list),
      notification_settings: { use_default_mute_for: true },
      ...more,
    },
  };
}

export function user(id: number, name: string, more: TdObject = {}): TdObject {
  return { "@type": "updateUser", user: { "@type": "user", id, first_name: name, ...more } };
}

export function group(id: number, status: string, more: TdObject = {}): TdObject {
  const supergroup = { "@type": "supergroup", id, status: { "@type": status }, ...more };
  return { "@type": "updateSupergroup", supergroup };
}

export function textMessage(id: number, senderId: number, text: string, more: TdObject = {}): TdObject {
  const sender_id =
    senderId > 0
      ? { "@type": "messageSenderUser", user_id: senderId }
      : { "@type": "messageSenderChat", chat_id: senderId };
  const content = { "@type": "messageText", text: { "@type": "formattedText", text, entities: [] } };
  return { "@type": "message", id, date: id, sender_id, content, ...more };
}

export function lastMessage(
  chatId: number,
  message: TdObject | null,
  positions: readonly TdObject[] = [],
): TdObject {
  return { "@type": "updateChatLastMessage", chat_id: chatId, last_message: message, positions };
}
