import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import { messageIdStep } from "../../tdlib/messageIdStep.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { untilAnswered } from "../../tdlib/untilAnswered.ts";
import type { TopicList } from "./TopicList.ts";

interface WholeRead {
  readonly readTo: number;
  /** Only this program knows. */
  readonly isSecret: boolean;
}

/**
 * How far the user read a forum, whatever the topic, until Telegram knows it. Each topic has a mark of its own, which
 * stays behind that of the forum.
 */
export function wholeRead(td: TdAccount, list: TopicList): PendingChoices<WholeRead> {
  const { chatId: chat_id } = list;
  const tell = async ({ readTo = 0, isSecret = false }) => {
    await list.load();
    // It may be no forum any more, or the user not in it.
    if (list.hasFailed && TdError.saysGone(list.error)) return;
    if (list.hasFailed) throw list.error;
    if (isSecret) return list.readInSecret(readTo);
    for (const { id, lastMessage } of list.unread) {
      let last = lastMessage?.id ?? 0;
      // Nobody has seen what came since.
      if (last > readTo) {
        const { messages } = await td.query({
          "@type": "getForumTopicHistory",
          chat_id,
          forum_topic_id: id,
          from_message_id: Math.floor(readTo / messageIdStep + 1) * messageIdStep,
          offset: 0,
          limit: 1,
        });
        last = messages[0]?.id ?? 0;
      }
      if (last === 0) continue;
      await td.query({
        "@type": "viewMessages",
        chat_id,
        message_ids: [last],
        source: { "@type": "messageSourceForumTopicHistory" },
        force_read: true,
      });
    }
  };
  return new PendingChoices<WholeRead>(td, `forumRead/${chat_id}`, (read) =>
    untilAnswered(
      () => tell(read),
      () => !list.isDisposed,
    ),
  );
}
