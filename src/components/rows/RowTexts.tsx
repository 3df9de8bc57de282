import { classNames } from "../../base/classNames.ts";
import text from "../../theme/text.module.css";
import styles from "./RowTexts.module.css";

interface RowTextsProps {
  title: string;
  subtitle?: string;
  isStrong?: boolean;
}

/** A name and what there is to say of it, beside a picture. */
export function RowTexts({ title, subtitle, isStrong }: RowTextsProps) {
  return (
    <span className={classNames(text.lines, styles.texts)}>
      <span
        dir="auto"
        className={classNames(styles.line, text.oneLine, text.bodyLarge, isStrong && styles.strong)}
      >
        {title}
      </span>
      {subtitle && (
        <span dir="auto" className={classNames(styles.line, text.oneLine, styles.subtitle, text.footnote)}>
          {subtitle}
        </span>
      )}
    </span>
  );
}
