/** Why Telegram refuses a message whose topic is gone. Without the topic, the forum still takes it. */
export const topicDeleted = "TOPIC_DELETED";
