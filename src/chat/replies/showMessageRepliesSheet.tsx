import { useEffect, useLayoutEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { MoreOnSight } from "../../components/rows/MoreOnSight.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { Account } from "../../models/Account.ts";
import text from "../../theme/text.module.css";
import { MessageThread } from "./MessageThread.ts";
import { ReplyDraft } from "./ReplyDraft.ts";
import { ReplyField } from "./ReplyField.tsx";
import { ReplyRow } from "./ReplyRow.tsx";
import styles from "./showMessageRepliesSheet.module.css";
import { useShownReplies } from "./useShownReplies.ts";

/** Shows the answers to a message, and takes new ones; resolves when the sheet is closed. */
export async function showMessageRepliesSheet(
  account: Account,
  chatId: number,
  messageId: number,
): Promise<void> {
  const thread = new MessageThread(account, chatId, messageId);
  const draft = ReplyDraft.of(account.td, chatId, messageId);
  await showAdaptiveSheet((close) => <Replies thread={thread} draft={draft} onClose={close} />, {
    isTall: true,
    label: AppStrings.t("messageRepliesTitle"),
  });
}

interface RepliesProps {
  thread: MessageThread;
  draft: ReplyDraft;
  onClose: () => void;
}

function Replies({ thread, draft, onClose }: RepliesProps) {
  const { l10n } = useL10n();
  useEffect(() => thread.open(), [thread]);
  const state = useSelector(thread, (model) => model.state);
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <header className={styles.header}>
        <AppIcon icon="comments" size={22} color="var(--brand)" />
        <h2 className={classNames(text.title, text.oneLine, styles.title)}>{l10n("messageRepliesTitle")}</h2>
        <IconButton icon="close" label={l10n("commonClose")} onTap={() => onClose()} />
      </header>
      <Body thread={thread} />
      {(state === "loading" || state === "here") && (
        <ReplyField thread={thread} draft={draft} hint={l10n("topicChatBeKindPrompt")} />
      )}
    </div>
  );
}

function Body({ thread }: { thread: MessageThread }) {
  const state = useSelector(thread, (model) => model.state);
  const olderState = useSelector(thread, (model) => model.olderState);
  const replies = useShownReplies(thread);
  const list = useRef<HTMLDivElement>(null);
  /** Somebody who reads further up stays there when others write. */
  const isAtEnd = useRef(true);
  const { id: newest, isOutgoing: isOwn } = replies.at(-1) ?? {};
  const oldest = replies[0]?.id;
  const height = useRef(0);
  useLayoutEffect(() => {
    if (list.current && (isOwn || isAtEnd.current)) list.current.scrollTop = list.current.scrollHeight;
  }, [state, newest, isOwn]);
  useLayoutEffect(() => {
    // What comes above pushes nothing out of sight.
    const element = list.current;
    if (element) element.scrollTop += element.scrollHeight - height.current;
  }, [oldest]);
  useLayoutEffect(() => {
    height.current = list.current?.scrollHeight ?? 0;
  });
  if (state === "loading")
    return (
      <div className={styles.middle}>
        <ProgressRing />
      </div>
    );
  if (state === "failed") return <LoadFailure onRetry={() => void thread.load()} />;
  if (state === "unavailable" || (replies.length === 0 && olderState === "complete"))
    return (
      <div className={styles.middle}>
        <EmptyState
          compact
          icon="comments"
          title={state === "unavailable" ? "messageRepliesUnavailable" : "messageRepliesEmpty"}
        />
      </div>
    );
  return (
    <div
      ref={list}
      className={styles.scroller}
      onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) => {
        isAtEnd.current = scrollHeight - scrollTop - clientHeight < 40;
      }}
    >
      <MoreOnSight state={olderState} loaded={thread.replies} onSight={() => void thread.loadOlder()} />
      <ul className={styles.list}>
        {replies.map((reply) => (
          <ReplyRow key={reply.id} message={reply} />
        ))}
      </ul>
    </div>
  );
}
