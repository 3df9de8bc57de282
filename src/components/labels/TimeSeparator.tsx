import { classNames } from "../../base/classNames.ts";
import { DateText } from "../../l10n/DateText.ts";
import text from "../../theme/text.module.css";
import styles from "./notices.module.css";

/** The time between messages that lie apart; in Unix seconds. */
export function TimeSeparator({ time }: { time: number }) {
  return <div className={classNames(text.caption, styles.notice)}>{DateText.separatorLabel(time)}</div>;
}
