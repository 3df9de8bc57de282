import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "./ServerChat.ts";
import type { ServerTopic } from "./ServerTopic.ts";
import { now } from "./time.ts";

export const topicColor = 0x6fb9f0;

/** Opens a topic with the message that says so. */
export function addTopic(
  account: TelegramAccount,
  chat: ServerChat,
  title: string,
  creator: number,
  date = now(),
): ServerTopic {
  const action = { _: "messageActionTopicCreate", title, icon_color: topicColor } as const;
  const { id } = account.addMessage(chat, creator, "", { action, date });
  const topic: ServerTopic = { id, title, creator, date, readInbox: id, readOutbox: 0 };
  chat.topics.set(id, topic);
  return topic;
}
