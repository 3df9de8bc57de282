/*
 * Opens a sheet with the topics of a forum and gives back the id of the one that is tapped.
 * `chooseTopic` passes the sheet's `close` to `Topics` as `onChoose`, so choosing and closing are
 * one step. `Topics` follows the account's topic list for that chat, has it loaded if it is
 * incomplete, and offers only topics in which nothing keeps the user from writing.
 */
import { useEffect } from "react";
import { useSelector } from "../base/useSelector.ts";
import type { ForumTopic } from "../channels/topics/ForumTopic.ts";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { EmptyState } from "../components/labels/EmptyState.tsx";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { SheetHandle } from "../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../components/overlay/showAdaptiveSheet.tsx";
import { DesktopClickable } from "../components/pressable/DesktopClickable.tsx";
import { useFirstOrder } from "../components/rows/useFirstOrder.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { writingRights } from "../people/writingRights.ts";
import text from "../theme/text.module.css";
import styles from "./chooseTopic.module.css";
import { TopicIcon } from "./TopicIcon.tsx";

/**
 * Stands outside the component so that it is the same function at every render.
 */
const idOf = ({ id }: ForumTopic) => id;

/** Lets the user say where in a forum something is to go. */
export function chooseTopic(chatId: number): Promise<number | undefined> {
  // The result can be undefined, so a caller has to be ready for no topic at all.
  return showAdaptiveSheet<number>((close) => <Topics chatId={chatId} onChoose={close} />, {
    label: AppStrings.t("topicChatSelectSection"),
  });
}

function Topics({ chatId, onChoose }: { chatId: number; onChoose: (topicId: number) => void }) {
  const { l10n } = useL10n();
  const account = useAccount();
  const list = account.topics.of(chatId);
  const all = useFirstOrder(
    useSelector(list, (forum) => forum.topics),
    idOf,
  );
  // `all` is kept beside the filtered list because the empty state below needs to know whether
  // there were topics before the filter.
  const topics = all.filter((topic) => !writingRights(account.people, chatId, { topic }).hurdle);
  const isLoading = useSelector(list, (forum) => forum.isLoading);
  const hasFailed = useSelector(list, (forum) => forum.hasFailed);
  // Runs again whenever `list` is another object, so `of` has to return the same one for a chat
  // between renders, or each render could begin a load. The promise isn't awaited; progress and
  // failure are read from the list.
  useEffect(() => {
    if (!list.isComplete) void list.load();
  }, [list]);
  // Loading, failure and emptiness show only while there is nothing to choose, in that order of
  // precedence. Three topics that are all closed to the user give "chatCannotSendMessages", none
  // at all "chatNoTopics".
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
            <EmptyState
              icon="topics"
              title={all.length > 0 ? "chatCannotSendMessages" : "chatNoTopics"}
              compact
            />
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
