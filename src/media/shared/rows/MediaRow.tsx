import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { DesktopClickable } from "../../../components/pressable/DesktopClickable.tsx";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import text from "../../../theme/text.module.css";
import { MediaMenuButton } from "../MediaMenuButton.tsx";
import styles from "./MediaRow.module.css";

export interface RowProps {
  message: ChatMessage;
}

interface MediaRowProps extends RowProps {
  picture: ReactNode;
  /** The lines beside the picture. */
  children: ReactNode;
  /** Between the lines and the menu. */
  trailing?: ReactNode;
  onTap: () => void;
}

/** A row of the lists: tapping it opens or plays what it stands for. */
export function MediaRow({ message, picture, children, trailing, onTap }: MediaRowProps) {
  return (
    <div className={styles.row}>
      <DesktopClickable className={styles.target} cornerRadius={12} onTap={onTap}>
        {picture}
        <span className={classNames(styles.lines, text.footnote)}>{children}</span>
      </DesktopClickable>
      {trailing}
      <MediaMenuButton message={message} size={18} color="var(--color-secondary-label)" />
    </div>
  );
}
