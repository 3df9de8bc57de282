import type { Message, messages } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { topicAddress } from "../topicAddress.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";

/** Asks TDLib for what an entry says. The sending id is how it names what is new. */
export function outboxRequest(
  td: TdAccount,
  chat_id: number,
  entry: OutboxEntry,
  sending_id = 0,
): Promise<Message | messages> {
  const { parts, topicId, threadId, replyTo, storyId, stars, sendDate, isSilent, forwarded } = entry;
  const [content, ...others] = parts.map((part) => part.content);
  const scheduling_state = { "@type": "messageSchedulingStateSendAtDate", send_date: sendDate } as const;
  const thread = { "@type": "messageTopicThread", message_thread_id: threadId } as const;
  const story = {
    "@type": "inputMessageReplyToStory",
    story_poster_chat_id: chat_id,
    story_id: storyId,
  } as const;
  const address = {
    chat_id,
    ...topicAddress(topicId),
    ...(threadId && { topic_id: thread }),
    ...(replyTo && { reply_to: { "@type": "inputMessageReplyToMessage", message_id: replyTo } as const }),
    ...(storyId && { reply_to: story }),
    options: {
      "@type": "messageSendOptions",
      sending_id,
      ...(isSilent && { disable_notification: true }),
      // Telegram wants the price of all messages that a request sends.
      ...(stars > 0 && { paid_message_star_count: stars * parts.length }),
      ...(sendDate !== undefined && { scheduling_state }),
    } as const,
  };
  if (forwarded) {
    const message_ids = parts.flatMap((part) =>
      "message_id" in part.content ? [part.content.message_id!] : [],
    );
    return td.query({
      "@type": "forwardMessages",
      ...address,
      from_chat_id: forwarded.fromChatId,
      message_ids,
      send_copy: forwarded.sendCopy,
      remove_caption: forwarded.removeCaption,
    });
  }
  return others.length === 0
    ? td.query({ "@type": "sendMessage", ...address, input_message_content: content })
    : td.query({ "@type": "sendMessageAlbum", ...address, input_message_contents: [content!, ...others] });
}
