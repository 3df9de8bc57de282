import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { showAdaptiveSheet } from "../../../components/overlay/showAdaptiveSheet.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { ChatViewModel } from "../../model/ChatViewModel.ts";
import { TopicIcon } from "../../TopicIcon.tsx";
import styles from "./showTopicSelector.module.css";

/** Lets the user choose a topic of the forum, or all of them. */
export async function showTopicSelector(
  model: ChatViewModel,
  openTopicMode: (topicId?: number) => void,
): Promise<void> {
  if (model.forumTopics.length === 0 && !model.isLoadingForumTopics) await model.loadForumTopics();
  if (model.isDisposed) return;
  if (model.forumTopics.length === 0) {
    showToast(model.isLoadingForumTopics ? "chatLoadingTopics" : "chatNoTopics");
    return;
  }
  const choice = await showAdaptiveSheet<{ topicId?: number }>((close) => (
    <div className={styles.list}>
      <DesktopClickable className={styles.row} onTap={() => close({})}>
        <AppIcon icon="topics" size={24} color="var(--brand)" />
        <span className={styles.name}>{AppStrings.t("topicChatAllTopics")}</span>
      </DesktopClickable>
      {model.forumTopics.map((topic) => (
        <DesktopClickable key={topic.id} className={styles.row} onTap={() => close({ topicId: topic.id })}>
          <TopicIcon topic={topic} size={24} />
          <span className={styles.name}>{topic.name}</span>
        </DesktopClickable>
      ))}
    </div>
  ));
  if (choice) openTopicMode(choice.topicId);
}
