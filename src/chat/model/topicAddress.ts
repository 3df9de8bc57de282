/** What tells TDLib that a request is for one topic of a forum; nothing for the whole chat. */
export function topicAddress(topicId: number | undefined): {
  readonly topic_id?: { readonly "@type": "messageTopicForum"; readonly forum_topic_id: number };
} {
  if (topicId === undefined) return {};
  return { topic_id: { "@type": "messageTopicForum", forum_topic_id: topicId } };
}
