import { withMute } from "../../chats/store/withMute.ts";
import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

type Which = "topicMuted" | "topicPinned";
/** One of them for each. */
type Choice = PendingChoices<{ isMuted: boolean; isPinned: boolean }>;

/** Which topics of a forum are to be muted or pinned, or not any more, until Telegram knows it. */
export class TopicSwitches {
  private readonly all = new Map<string, Choice>();

  constructor(
    private readonly chatId: number,
    private readonly td: TdAccount,
    private readonly onChange: (topicId: number) => void,
    private readonly isForumMuted: () => boolean | undefined,
  ) {}

  of(which: Which, topicId: number): Choice {
    const name = `${which}/${this.chatId}/${topicId}` as const;
    const known = this.all.get(name);
    if (known) return known;
    const choice: Choice = new PendingChoices(this.td, name, ({ isMuted = false, isPinned = false }) =>
      which === "topicMuted" ? this.tellMuted(topicId, isMuted) : this.tellPinned(topicId, isPinned),
    );
    choice.addListener(() => this.onChange(topicId));
    this.all.set(name, choice);
    return choice;
  }

  private async tellPinned(forum_topic_id: number, is_pinned: boolean): Promise<void> {
    const topic = { chat_id: this.chatId, forum_topic_id };
    await this.td.query({ "@type": "toggleForumTopicIsPinned", ...topic, is_pinned });
  }

  private async tellMuted(forum_topic_id: number, isMuted: boolean): Promise<void> {
    const topic = { chat_id: this.chatId, forum_topic_id };
    const { notification_settings } = await this.td.query({ "@type": "getForumTopic", ...topic });
    await this.td.query({
      "@type": "setForumTopicNotificationSettings",
      ...topic,
      notification_settings: withMute(notification_settings, isMuted, this.isForumMuted()),
    });
  }
}
