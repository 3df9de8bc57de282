import { classNames } from "../../base/classNames.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { previewText } from "../../records/previewText.ts";
import text from "../../theme/text.module.css";
import styles from "./CommentPreview.module.css";

interface CommentPreviewProps {
  /** Their room is there before they are. */
  count: number;
  /** The oldest first. */
  comments?: readonly ChatMessage[];
  onOpen?: () => void;
}

/** What was said last about a post; leads to the rest. */
export function CommentPreview({ count, comments, onOpen }: CommentPreviewProps) {
  const { l10n } = useL10n();
  return (
    <Pressable
      className={styles.comments}
      label={comments ? undefined : l10n("topicChatLoading")}
      onTap={onOpen}
    >
      {comments
        ? comments.slice(-count).map((comment) => <Comment key={comment.id} comment={comment} />)
        : Array.from({ length: count }, (_, index) => (
            <span key={index} className={classNames(text.body, styles.awaited)} />
          ))}
    </Pressable>
  );
}

function Comment({ comment }: { comment: ChatMessage }) {
  const { l10n } = useL10n();
  const { senderId = 0 } = comment;
  const name = usePeople(senderId, (people) => people.party(senderId)?.name) || l10n("momentsUnknown");
  return (
    <span dir="auto" className={classNames(text.body, text.oneLine)}>
      <span className={styles.name}>{name}</span> {previewText(comment)}
    </span>
  );
}
