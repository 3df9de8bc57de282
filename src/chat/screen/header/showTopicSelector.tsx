/*
 * Offers the topics of a forum in a sheet and hands the choice to the caller. The list is loaded
 * first if it holds nothing yet, and a toast tells why if there is still nothing to choose from.
 */
import type { TopicList } from "../../../channels/topics/TopicList.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { showAdaptiveSheet } from "../../../components/overlay/showAdaptiveSheet.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { inTime } from "../../model/history/inTime.ts";
import { TopicIcon } from "../../TopicIcon.tsx";
import styles from "./showTopicSelector.module.css";

/** Lets the user choose a topic of the forum, or all of them. */
export async function showTopicSelector(
  list: TopicList,
  isShown: () => boolean,
  openTopicMode: (topicId?: number) => void,
): Promise<void> {
  if (list.topics.length === 0) await inTime(list.load());
  // Asked after the wait, as the screen may have gone in the meantime.
  if (!isShown()) return;
  // Read only now, since loading may have changed all three.
  const { topics, hasFailed, isComplete } = list;
  if (topics.length === 0) {
    // A failure is told first; an empty list counts as "no topics" only when it is complete, else
    // it is still loading.
    showToast(hasFailed ? "loadFailed" : isComplete ? "chatNoTopics" : "chatLoadingTopics");
    return;
  }
  const choice = await showAdaptiveSheet<{ topicId?: number }>((close) => (
    <div className={styles.list}>
      <DesktopClickable className={styles.row} onTap={() => close({})}>
        <AppIcon icon="topics" size={24} color="var(--brand)" />
        <span className={styles.name}>{AppStrings.t("topicChatAllTopics")}</span>
      </DesktopClickable>
      {topics.map((topic) => (
        <DesktopClickable key={topic.id} className={styles.row} onTap={() => close({ topicId: topic.id })}>
          <TopicIcon topic={topic} size={24} />
          <span className={styles.name}>{topic.name}</span>
        </DesktopClickable>
      ))}
    </div>
  ));
  // "All topics" closes the sheet with {}, which is truthy and has no topicId, so it still opens
  // topic mode. A sheet left without a choice doesn't.
  if (choice) openTopicMode(choice.topicId);
}
