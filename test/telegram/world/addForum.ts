import type { TelegramAccount } from "../TelegramAccount.ts";
import { addTopic } from "./addTopic.ts";
import type { ServerChat } from "./ServerChat.ts";
import { generalTopic, newGeneralTopic, type ServerTopic } from "./ServerTopic.ts";
import { now } from "./time.ts";

export interface ServerForum {
  readonly forum: ServerChat;
  readonly general: ServerTopic;
  /** With 80 messages, of which the last 20 are unread. */
  readonly long: ServerTopic;
  /** With one message, which is read. */
  readonly short: ServerTopic;
}

/** A group with topics, in which others write. */
export function addForum(account: TelegramAccount, id: number, writers: readonly number[]): ServerForum {
  const title = "Town forum";
  const forum = account.openChat("channel", id, { title, isMegagroup: true, isForum: true });
  const [founder = account.me] = writers;
  const start = now() - 20_000;
  account.addMessage(forum, founder, "", {
    action: { _: "messageActionChannelCreate", title },
    date: start,
  });
  const general = newGeneralTopic(founder, start);
  forum.topics.set(generalTopic, general);
  const long = addTopic(account, forum, "Long topic", founder, start + 10);
  const short = addTopic(account, forum, "Short topic", founder, start + 20);
  const write = (text: string, number: number, topic: ServerTopic) =>
    account.addMessage(forum, writers[number % writers.length]!, text, {
      date: start + 100 + number * 60,
      thread: forum.threadOf(topic.id),
    });
  short.readInbox = write("Short 1", 0, short).id;
  for (let number = 1; number <= 80; number++) {
    const { id } = write(`Long ${number}`, number, long);
    if (number <= 60) long.readInbox = id;
    if (number % 20 === 0) general.readInbox = write(`General ${number / 20}`, number, general).id;
  }
  forum.readInbox = long.readInbox;
  return { forum, general, long, short };
}
