import { useCallback, useEffect, useLayoutEffect, useState } from "react";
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
import { ChatJumpToBottomButton } from "../screen/overlays/ChatJumpToBottomButton.tsx";
import { WayThere } from "../screen/overlays/WayThere.tsx";
import { UnreadDivider } from "../screen/UnreadDivider.tsx";
import { TranscriptList } from "../transcript/TranscriptList.tsx";
import { turnPages } from "../transcript/turnPages.ts";
import { MessageThread } from "./MessageThread.ts";
import { ReplyDraft } from "./ReplyDraft.ts";
import { ReplyField } from "./ReplyField.tsx";
import { ReplyRow } from "./ReplyRow.tsx";
import styles from "./showMessageRepliesSheet.module.css";
import { ThreadReader, type ThreadRecord } from "./ThreadReader.ts";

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
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the field within
    <div className={styles.sheet} onKeyDown={turnPages}>
      <SheetHandle />
      <div className={styles.header}>
        <AppIcon icon="comments" size={22} color="var(--brand)" />
        <h2 className={classNames(text.title, text.oneLine, styles.title)}>{l10n("messageRepliesTitle")}</h2>
        <IconButton icon="close" label={l10n("commonClose")} onTap={() => onClose()} />
      </div>
      <Body thread={thread} />
      {state !== "unavailable" && (
        <ReplyField thread={thread} draft={draft} hint={l10n("topicChatBeKindPrompt")} />
      )}
    </div>
  );
}

function Body({ thread }: { thread: MessageThread }) {
  const state = useSelector(thread, (model) => model.state);
  const isBlank = useSelector(thread, (model) => model.isBlank);
  const isEmpty = useSelector(
    thread,
    ({ replies, olderState }) => replies.length === 0 && olderState === "complete",
  );
  const [reader] = useState(() => new ThreadReader(thread));
  useLayoutEffect(() => {
    const connection = reader.open();
    return () => connection.dispose();
  }, [reader]);
  if (isBlank)
    return (
      <div className={styles.middle}>
        <ProgressRing />
      </div>
    );
  if (state === "failed") return <LoadFailure error={thread.error} onRetry={() => void thread.load()} />;
  if (state === "unavailable" || isEmpty)
    return (
      <div className={styles.middle}>
        <EmptyState
          compact
          icon="comments"
          title={state === "unavailable" ? "messageRepliesUnavailable" : "messageRepliesEmpty"}
        />
      </div>
    );
  return <ReplyList thread={thread} reader={reader} />;
}

function ReplyList({ thread, reader }: { thread: MessageThread; reader: ThreadReader }) {
  const { l10n } = useL10n();
  const rows = useSelector(reader, (model) => model.rows);
  const isAway = useSelector(reader, (model) => model.isAway);
  const render = useCallback(
    (reply: ThreadRecord) => {
      if (reply === "older") return <OlderReplies thread={thread} />;
      if (reply === "new") return <UnreadDivider />;
      return <ReplyRow message={reply} className={styles.reply} />;
    },
    [thread],
  );
  return (
    <div className={styles.list}>
      <TranscriptList
        ref={reader.attach}
        rows={rows}
        render={render}
        label={l10n("messageRepliesTitle")}
        onMove={reader.onMove}
        onEnd={reader.goToEnd}
      />
      {isAway && (
        <WayThere className={styles.wayToEnd} focusList={reader.focusList}>
          <ChatJumpToBottomButton onTap={reader.goToEnd} />
        </WayThere>
      )}
    </div>
  );
}

function OlderReplies({ thread }: { thread: MessageThread }) {
  const state = useSelector(thread, (model) => model.olderState);
  return (
    <MoreOnSight
      state={state}
      error={thread.error}
      loaded={thread.replies}
      onSight={() => void thread.loadOlder()}
    />
  );
}
