/*
 * Loads up to 80 topics of a forum into the state with one request and turns each into an option
 * to choose from. Listeners are notified when loading starts and again when it ends.
 */
import type { forumTopic } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ForumTopicOption } from "../records/ForumTopicOption.ts";
import type { ConversationState } from "../state/ConversationState.ts";

const mostTopics = 80;

export class ForumTopics {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
  ) {}

  async load(): Promise<void> {
    // The flag also serves as a lock: a second call during a request returns at once.
    if (!this.state.isForum || this.state.isLoadingForumTopics) return;
    this.state.isLoadingForumTopics = true;
    this.state.notifySoon();
    const reply = await this.td.ask({
      "@type": "getForumTopics",
      chat_id: this.state.chatId,
      query: "",
      offset_date: 0,
      offset_message_id: 0,
      offset_forum_topic_id: 0,
      limit: mostTopics,
    });
    // Without a reply the list becomes empty, replacing an earlier one.
    const topics = reply?.topics ?? [];
    this.state.forumTopics = topics.map(parseTopic);
    this.state.isLoadingForumTopics = false;
    this.state.notifySoon();
  }
}

/**
 * Custom emoji ids have 64 bits, more than a number holds exactly, hence the BigInt.
 */
function parseTopic({ info: { forum_topic_id, name, icon } }: forumTopic): ForumTopicOption {
  return {
    id: forum_topic_id,
    name,
    iconCustomEmojiId: BigInt(icon.custom_emoji_id),
    iconColor: icon.color,
  };
}
