import { forumTopicId } from "../../../records/forumTopicId.ts";
import type { TelegramClock } from "../../../tdlib/TelegramClock.ts";
import { contentAnew } from "./contentAnew.ts";
import type { FailedMessages } from "./findFailed.ts";
import { newEntry } from "./newEntry.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";
import { topicDeleted } from "./topicDeleted.ts";

/** Sends failed messages once more, as one album if they are several. Fails when a file is gone. */
export function entryAnew(clock: TelegramClock, failed: FailedMessages): OutboxEntry {
  const [{ reply_to, topic_id, sending_state, sender_id }] = failed;
  const isTopicGone =
    sending_state?.["@type"] === "messageSendingStateFailed" && sending_state.error.message === topicDeleted;
  return newEntry(
    clock,
    failed.map(({ id, content }) => ({ content: contentAnew(content), replaces: id })),
    {
      replyTo: reply_to?.["@type"] === "messageReplyToMessage" ? reply_to.message_id || undefined : undefined,
      storyId: reply_to?.["@type"] === "messageReplyToStory" ? reply_to.story_id : undefined,
      topicId: isTopicGone ? undefined : forumTopicId(topic_id),
      sendAs: sender_id,
      threadId: topic_id?.["@type"] === "messageTopicThread" ? topic_id.message_thread_id : undefined,
    },
  );
}
