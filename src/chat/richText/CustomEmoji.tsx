import { classNames } from "../../base/classNames.ts";
import styles from "./CustomEmoji.module.css";

interface CustomEmojiProps {
  id: bigint;
  /** The ordinary emoji that it stands for. */
  emoji?: string;
  className?: string;
}

/** A custom emoji, as large as its class makes it. */
export function CustomEmoji({ emoji, className }: CustomEmojiProps) {
  return <span className={classNames(styles.emoji, className)}>{emoji}</span>;
}
