import { PendingChoices } from "../../tdlib/choices/PendingChoices.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

type Mute = PendingChoices<{ isMuted: boolean }>;

const forever = 2_147_483_647;

/** Which topics of a forum are to be muted, or not any more, until Telegram knows it. */
export class TopicMutes {
  private readonly all = new Map<number, Mute>();

  constructor(
    private readonly chatId: number,
    private readonly td: TdAccount,
    private readonly onChange: (topicId: number) => void,
  ) {}

  of(topicId: number): Mute {
    const known = this.all.get(topicId);
    if (known) return known;
    const mute: Mute = new PendingChoices(
      this.td,
      `topicMuted/${this.chatId}/${topicId}`,
      ({ isMuted = false }) => this.tell(topicId, isMuted),
    );
    mute.addListener(() => this.onChange(topicId));
    this.all.set(topicId, mute);
    return mute;
  }

  /** Sound, previews and all the rest stay as they are. */
  private async tell(forum_topic_id: number, isMuted: boolean): Promise<void> {
    const topic = { chat_id: this.chatId, forum_topic_id };
    const { notification_settings } = await this.td.query({ "@type": "getForumTopic", ...topic });
    await this.td.query({
      "@type": "setForumTopicNotificationSettings",
      ...topic,
      notification_settings: {
        ...notification_settings,
        use_default_mute_for: false,
        mute_for: isMuted ? forever : 0,
      },
    });
  }
}
