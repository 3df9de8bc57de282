import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "./ServerChat.ts";
import type { ServerMessage } from "./ServerMessage.ts";
import { now } from "./time.ts";

export interface Discussion {
  readonly channel: ServerChat;
  /** Its discussion group, which the user hasn't joined. */
  readonly group: ServerChat;
  /** 20 of them; the last one has 40 comments, the one before it 3. */
  readonly posts: readonly ServerMessage[];
}

/** A channel with comments below its posts. */
export function addDiscussion(
  account: TelegramAccount,
  id: number,
  commentators: readonly number[],
): Discussion {
  const channel = account.openChat("channel", id, { title: "Daily" });
  const info = { title: "Daily talk", isMegagroup: true };
  const group = account.openChat("channel", id + 1, info, commentators);
  group.isListed = false;
  channel.linked = group;
  group.linked = channel;
  const posts = Array.from({ length: 20 }, (_, index) =>
    account.addMessage(channel, -id, `Daily post ${index + 1}`, { date: now() - (25 - index) * 1000 }),
  );
  channel.readInbox = posts.at(-1)!.id;
  const comment = (post: ServerMessage, count: number) => {
    for (let number = 1; number <= count; number++)
      account.addMessage(group, commentators[number % commentators.length]!, `Comment ${number}`, {
        thread: post.copy!.message.id,
        date: post.date + number * 10,
      });
  };
  comment(posts.at(-2)!, 3);
  comment(posts.at(-1)!, 40);
  return { channel, group, posts };
}
