/*
 * Draws the top bar of a forum: title, optional buttons and whatever the caller places below. Each
 * button depends on its handler being passed, so the caller decides what is offered by leaving
 * handlers out. Size adds a caption with the number of members or, failing that, of topics.
 */
import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePageTitleId } from "../../navigation/usePage.ts";
import { usePeople } from "../../people/usePeople.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import styles from "./FeedHeader.module.css";

interface FeedHeaderProps {
  chatId: number;
  title: string;
  /** Absent where there is nothing to go back to. */
  onBack?: () => void;
  onShowChat?: () => void;
  /**
   * Its presence also brings the size caption under the title, not just the button.
   */
  onOpenSettings?: () => void;
  /** Below the title. */
  children?: ReactNode;
}

/** Which forum it is, and the ways to its conversation and its settings. */
export function FeedHeader({ chatId, title, onBack, onShowChat, ...props }: FeedHeaderProps) {
  const { l10n } = useL10n();
  // The header is 48 pixels high with a back button and 60 without. The id on the heading comes
  // from usePageTitleId, a hook, so the heading must not be made conditional.
  return (
    <FrostedBar className={classNames(page.top, styles.bar)}>
      <header className={styles.header} style={{ height: onBack ? 48 : 60 }}>
        {onBack && <IconButton icon="back" label={l10n("commonBack")} onTap={onBack} />}
        <div className={styles.title}>
          <h1 id={usePageTitleId()} dir="auto" className={`${text.oneLine} ${styles.name}`}>
            {title}
          </h1>
          {props.onOpenSettings && <Size chatId={chatId} />}
        </div>
        {onShowChat && <IconButton icon="chats" label={l10n("topicChatGroupChatTitle")} onTap={onShowChat} />}
        {props.onOpenSettings && (
          <IconButton icon="more" label={l10n("topicChatChannelSettings")} onTap={props.onOpenSettings} />
        )}
      </header>
      {props.children}
    </FrostedBar>
  );
}

function Size({ chatId }: { chatId: number }) {
  const { t } = useL10n();
  const memberCount = usePeople(chatId, (people) => people.memberCount(chatId));
  // Counts the topics that the list holds at the moment; nothing here asks it to load.
  const topicCount = useSelector(useAccount().topics.of(chatId), ({ topics }) => topics.length);
  // Members come first: 1200 members and 12 topics give the member count, 0 members and 12 topics
  // the topic count. With both at 0 the value is false.
  const size =
    memberCount > 0
      ? t("topicChatMemberCount", { value1: memberCount })
      : topicCount > 0 && t("topicChatTopicCount", { value1: topicCount });
  // False is passed on as it is, and React draws nothing for it.
  return size && <span className={`${text.caption} ${text.oneLine} ${styles.size}`}>{size}</span>;
}
