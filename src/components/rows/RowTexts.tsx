import { classNames } from "../../base/classNames.ts";
import text from "../../theme/text.module.css";
import { ChatName } from "../labels/ChatName.tsx";
import styles from "./RowTexts.module.css";

interface RowTextsProps {
  title: string;
  /** What the title names, if it is a chat. */
  chatId?: number;
  subtitle?: string;
  isStrong?: boolean;
}

/** A name and what there is to say of it, beside a picture. */
export function RowTexts({ title, chatId, subtitle, isStrong }: RowTextsProps) {
  return (
    <span className={classNames(text.lines, styles.texts)}>
      <span className={classNames(styles.line, text.bodyLarge, isStrong && styles.strong)}>
        <ChatName chatId={chatId} name={title} />
      </span>
      {subtitle && (
        <span dir="auto" className={classNames(styles.line, text.oneLine, styles.subtitle, text.footnote)}>
          {subtitle}
        </span>
      )}
    </span>
  );
}
