import { classNames } from "../../base/classNames.ts";
import text from "../../theme/text.module.css";
import styles from "./notices.module.css";

/** A line between messages that says what happened. The text is shown as it is. */
export function SystemBanner({ text: content }: { text: string }) {
  return (
    <div className={classNames(text.caption, styles.notice)}>
      <span className={styles.banner}>{content}</span>
    </div>
  );
}
