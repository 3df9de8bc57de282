import { useEffect, useId, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useLength } from "../../base/useLength.ts";
import { useSelector } from "../../base/useSelector.ts";
import { BubbleWidthContext } from "../../chat/bubbles/BubbleWidth.ts";
import { postWidth } from "../../chat/post/postWidth.ts";
import { MessageThread } from "../../chat/replies/MessageThread.ts";
import { ReplyDraft } from "../../chat/replies/ReplyDraft.ts";
import { ReplyField } from "../../chat/replies/ReplyField.tsx";
import { ReplyRow } from "../../chat/replies/ReplyRow.tsx";
import { useWaitingComments } from "../../chat/replies/useWaitingComments.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { LoadingNote } from "../../components/labels/LoadingNote.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { MoreOnSight } from "../../components/rows/MoreOnSight.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePageModel } from "../../navigation/usePage.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { Post } from "../postCard/Post.ts";
import { PostCard } from "../postCard/PostCard.tsx";
import styles from "./PostWithComments.module.css";

export function PostWithComments({ post }: { post: Post }) {
  const { l10n } = useL10n();
  const account = useAccount();
  const [{ thread, draft }] = useState(() => {
    const { id } = Post.discussed(post);
    return {
      thread: new MessageThread(account, post.chatId, id),
      draft: ReplyDraft.of(account.td, post.chatId, id),
    };
  });
  // Who wrote nothing answers nobody the next time.
  usePageModel("answer", () => ({
    dispose() {
      if (draft.text.trim() === "") draft.answered = undefined;
    },
  }));
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const width = useLength(scroller, "clientWidth");
  const state = useSelector(thread, (model) => model.state);
  useEffect(() => thread.open(), [thread]);
  return (
    <>
      <div ref={setScroller} className={page.scroller} data-messages>
        <div className={styles.column}>
          <BubbleWidthContext value={postWidth(width || 360)}>
            <PostCard post={post} isWhole />
          </BubbleWidthContext>
          <Comments
            thread={thread}
            count={Post.discussed(post).commentCount}
            onAnswer={(comment) => {
              draft.answered = comment;
            }}
          />
        </div>
      </div>
      {state !== "unavailable" && (
        <ReplyField
          thread={thread}
          draft={draft}
          hint={l10n("momentsCommentPlaceholder")}
          onArrived={() => showToast("momentsReplied")}
        />
      )}
    </>
  );
}

interface CommentsProps {
  thread: MessageThread;
  /** As the post tells it. */
  count: number;
  onAnswer: (comment: ChatMessage) => void;
}

function Comments({ thread, count, onAnswer }: CommentsProps) {
  const { l10n, t } = useL10n();
  const state = useSelector(thread, (model) => model.state);
  const isBlank = useSelector(thread, (model) => model.isBlank);
  const olderState = useSelector(thread, (model) => model.olderState);
  const comments = useSelector(thread, (model) => model.replies);
  const canAnswer = useSelector(thread, (model) => !model.hurdle);
  const list = useRef<HTMLUListElement>(null);
  const titleId = useId();
  const { shown, banner } = useWaitingComments(comments, {
    wasSentHere: (comment) => thread.wasSentHere(comment),
    showNewest: () => list.current?.firstElementChild?.scrollIntoView({ block: "nearest" }),
  });
  if (isBlank)
    return (
      <div className={styles.state}>
        <LoadingNote />
      </div>
    );
  if (state === "failed") return <LoadFailure error={thread.error} onRetry={() => void thread.load()} />;
  if (state === "unavailable")
    return <p className={classNames(text.footnote, styles.unavailable)}>{l10n("momentsReplyUnavailable")}</p>;
  if (comments.length === 0 && olderState === "complete")
    return (
      <div className={styles.state}>
        <EmptyState compact icon="comments" title="momentsNoComments" />
      </div>
    );
  const byId = new Map(comments.map((comment) => [comment.id, comment]));
  return (
    <section>
      {banner}
      <h2 id={titleId} className={classNames(text.footnote, styles.count)}>
        {t("momentsCommentCount", { value1: Math.max(count, comments.length) })}
      </h2>
      <ul ref={list} aria-labelledby={titleId} className={styles.comments}>
        {shown.toReversed().map((comment) => (
          <li key={comment.id}>
            <ReplyRow
              message={comment}
              answered={byId.get(comment.replyToMessageId ?? 0)}
              onAnswer={canAnswer ? onAnswer : undefined}
            />
          </li>
        ))}
      </ul>
      <MoreOnSight
        state={olderState}
        error={thread.error}
        loaded={thread.replies}
        onSight={() => void thread.loadOlder()}
      />
    </section>
  );
}
