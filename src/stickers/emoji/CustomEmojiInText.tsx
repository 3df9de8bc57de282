import { classNames } from "../../base/classNames.ts";
import styles from "./CustomEmojiInText.module.css";
import { CustomEmojiView } from "./CustomEmojiView.tsx";

interface CustomEmojiProps {
  id: bigint;
  /** The ordinary emoji that it stands for: what is copied and read out. */
  emoji?: string;
  className?: string;
  /** What it is in its message. */
  format?: string;
}

/** A custom emoji within a text or a line, as large as its class makes it. */
export function CustomEmojiInText({ id, emoji, className, format }: CustomEmojiProps) {
  return (
    <span data-format={format} className={classNames(styles.emoji, className)}>
      <span className={styles.text}>{emoji}</span>
      <CustomEmojiView customEmojiId={id} />
    </span>
  );
}
