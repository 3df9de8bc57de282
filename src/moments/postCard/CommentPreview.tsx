import { classNames } from "../../base/classNames.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { previewText } from "../../records/previewText.ts";
import text from "../../theme/text.module.css";
import styles from "./CommentPreview.module.css";

interface CommentPreviewProps {
  comments: readonly ChatMessage[];
  onOpen?: () => void;
}

/** What was said last about a post; leads to the rest. */
export function CommentPreview({ comments, onOpen }: CommentPreviewProps) {
  return (
    <Pressable className={styles.comments} onTap={onOpen}>
      {comments.map((comment) => (
        <Comment key={comment.id} comment={comment} />
      ))}
    </Pressable>
  );
}

function Comment({ comment }: { comment: ChatMessage }) {
  const { l10n } = useL10n();
  const { senderId = 0 } = comment;
  const name = usePeople(senderId, (people) => people.party(senderId)?.name) || l10n("momentsUnknown");
  return (
    <span dir="auto" className={classNames(text.body, text.twoLines)}>
      <span className={styles.name}>{name}</span> {previewText(comment)}
    </span>
  );
}
