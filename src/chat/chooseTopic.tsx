import { useEffect } from "react";
import { useSelector } from "../base/useSelector.ts";
import type { TopicList } from "../channels/topics/TopicList.ts";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { EmptyState } from "../components/labels/EmptyState.tsx";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { SheetHandle } from "../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../components/overlay/showAdaptiveSheet.tsx";
import { DesktopClickable } from "../components/pressable/DesktopClickable.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { writingRights } from "../people/writingRights.ts";
import text from "../theme/text.module.css";
import styles from "./chooseTopic.module.css";
import { TopicIcon } from "./TopicIcon.tsx";

/** Lets the user say where a post belongs. */
export function chooseTopic(list: TopicList): Promise<number | undefined> {
  return showAdaptiveSheet<number>((close) => <Topics list={list} onChoose={close} />, {
    label: AppStrings.t("topicChatSelectSection"),
  });
}

function Topics({ list, onChoose }: { list: TopicList; onChoose: (topicId: number) => void }) {
  const { l10n } = useL10n();
  const { people } = useAccount();
  const all = useSelector(list, (forum) => forum.topics);
  const topics = all.filter((topic) => !writingRights(people, list.chatId, { topic }).hurdle);
  const isLoading = useSelector(list, (forum) => forum.isLoading);
  const hasFailed = useSelector(list, (forum) => forum.hasFailed);
  useEffect(() => {
    if (!list.isComplete) void list.load();
  }, [list]);
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <h2 className={`${text.title} ${styles.title}`}>{l10n("topicChatSelectSection")}</h2>
      {topics.length === 0 && (
        <div className={styles.state}>
          {isLoading ? (
            <ProgressRing />
          ) : hasFailed ? (
            <LoadFailure error={list.error} onRetry={() => void list.load()} />
          ) : (
            <EmptyState icon="topics" title="chatNoTopics" compact />
          )}
        </div>
      )}
      <div className={styles.list}>
        {topics.map((topic) => (
          <DesktopClickable key={topic.id} className={styles.row} onTap={() => onChoose(topic.id)}>
            <TopicIcon topic={topic} size={24} />
            <span dir="auto" className={`${text.body} ${text.oneLine}`}>
              {topic.name}
            </span>
          </DesktopClickable>
        ))}
      </div>
    </div>
  );
}
