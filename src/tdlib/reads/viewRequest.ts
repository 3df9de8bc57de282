import type { TdRequest } from "../TdObject.ts";

/** Telegram takes all up to these messages for read, in a chat or in one topic of it. */
export function viewRequest(
  chat_id: number,
  message_ids: number[],
  topicId?: number,
): TdRequest<"viewMessages"> {
  const ofTopic = { source: { "@type": "messageSourceForumTopicHistory" } } as const;
  return {
    "@type": "viewMessages",
    chat_id,
    message_ids,
    ...(topicId !== undefined && ofTopic),
    force_read: true,
  };
}
