import { useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { TopicIcon } from "../../chat/TopicIcon.tsx";
import { UnreadBadge } from "../../components/badge/UnreadBadge.tsx";
import { Choices } from "../../components/controls/Choices.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import text from "../../theme/text.module.css";
import type { ForumTopic } from "../topics/ForumTopic.ts";
import type { ForumFeeds } from "./ForumFeeds.ts";
import styles from "./TopicFilter.module.css";

/** Chooses one of the forum's topics, or all of them. */
export function TopicFilter({ feeds, chatId }: { feeds: ForumFeeds; chatId: number }) {
  const { l10n } = useL10n();
  const list = useAccount().topics.of(chatId);
  const topics = useSteadyOrder(useSelector(list, (forum) => forum.topics));
  const selected = useSelector(feeds, () => feeds.current.topicId);
  return (
    <Choices role="tablist" aria-label={l10n("topicChatTopicTitle")} className={styles.line}>
      <Pressable
        role="tab"
        aria-selected={selected === undefined}
        className={`${text.footnote} ${styles.tab}`}
        onTap={() => feeds.select(undefined)}
      >
        {l10n("topicChatAllFilter")}
      </Pressable>
      {topics.map((topic) => (
        <Pressable
          key={topic.id}
          role="tab"
          aria-selected={topic.id === selected}
          className={`${text.footnote} ${styles.tab}`}
          onTap={() => feeds.select(topic.id)}
        >
          <TopicIcon topic={topic} size={16} />
          <span dir="auto" className={`${text.oneLine} ${styles.name}`}>
            {topic.name}
          </span>
          <UnreadBadge count={topic.unreadCount} muted={topic.isMuted} />
        </Pressable>
      ))}
    </Choices>
  );
}

/** The topics as they stood when each was first seen: in a busy forum they would jump away from the finger. */
function useSteadyOrder(topics: readonly ForumTopic[]): readonly ForumTopic[] {
  const ranks = useRef(new Map<number, number>());
  for (const { id } of topics) if (!ranks.current.has(id)) ranks.current.set(id, ranks.current.size);
  return topics.toSorted((a, b) => ranks.current.get(a.id)! - ranks.current.get(b.id)!);
}
