import { classNames } from "../../base/classNames.ts";
import text from "../../theme/text.module.css";
import { AppIcon } from "../icons/AppIcon.tsx";
import styles from "./LastMessageTime.module.css";

interface LastMessageTimeProps {
  /** The date as lists show it. */
  label: string;
  isFailed?: boolean;
  className?: string;
}

/** When the last message of a chat or topic was written, with a mark when that wasn't sent. */
export function LastMessageTime({ label, isFailed = false, className }: LastMessageTimeProps) {
  return (
    <time className={classNames(text.caption, styles.time, className)}>
      {isFailed && <AppIcon icon="warningCircleSolid" size={13} color="var(--tag-red)" />}
      {label}
    </time>
  );
}
