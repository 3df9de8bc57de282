import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import { perAccount } from "../../tdlib/perAccount.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** How far the user read a topic while Telegram couldn't be told. TDLib forgets that when it ends. */
export const untoldRead = perAccount((td: TdAccount, chat_id: number, forum_topic_id: number) => {
  const tell = async ({ readTo = 0 }) => {
    const topic = await td.query({ "@type": "getForumTopic", chat_id, forum_topic_id });
    if (topic.last_read_inbox_message_id >= readTo) return;
    // TDLib marks no message that it hasn't loaded.
    await td.query({ "@type": "getMessage", chat_id, message_id: readTo });
    await td.query({
      "@type": "viewMessages",
      chat_id,
      message_ids: [readTo],
      source: { "@type": "messageSourceForumTopicHistory" },
      force_read: true,
    });
  };
  return new PendingChoices<{ readTo: number }>(td, `topicRead/${chat_id}/${forum_topic_id}`, tell);
});
