import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ForumTopicOption } from "../records/ForumTopicOption.ts";
import type { ConversationState } from "../state/ConversationState.ts";

const mostTopics = 80;

export class ForumTopics {
  constructor(
    private readonly state: ConversationState,
    private readonly td: TdAccount,
  ) {}

  async load(): Promise<void> {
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
    const topics = (reply && TdJson.objects(reply, "topics")) ?? [];
    this.state.forumTopics = topics.map(parseTopic).filter((topic) => topic !== undefined);
    this.state.isLoadingForumTopics = false;
    this.state.notifySoon();
  }
}

function parseTopic(topic: TdObject): ForumTopicOption | undefined {
  const info = TdJson.obj(topic, "info") ?? topic;
  const id = TdJson.integer(info, "forum_topic_id");
  if (!id) return undefined;
  const icon = TdJson.obj(info, "icon") ?? {};
  return {
    id,
    name: TdJson.str(info, "name") ?? AppStrings.t("topicChatTopicTitle"),
    iconCustomEmojiId: TdJson.int64(icon, "custom_emoji_id") ?? 0n,
    iconColor: TdJson.integer(icon, "color") ?? 0,
  };
}
