import { classNames } from "../../base/classNames.ts";
import { useDateText } from "../../l10n/useDateText.ts";
import text from "../../theme/text.module.css";
import styles from "./notices.module.css";

/** The time between messages that lie apart; in Unix seconds. */
export function TimeSeparator({ time }: { time: number }) {
  const { separatorLabel } = useDateText();
  return <div className={classNames(text.caption, styles.notice)}>{separatorLabel(time)}</div>;
}
