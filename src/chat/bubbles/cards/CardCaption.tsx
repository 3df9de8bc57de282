import { CaptionText } from "../blocks/CaptionText.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { hasCaption } from "../hasCaption.ts";
import styles from "./CardCaption.module.css";

/** What the sender wrote to a file or a sound, below a line. */
export function CardCaption({ message, interactions }: ContentProps) {
  if (!hasCaption(message)) return null;
  return (
    <div className={styles.caption}>
      <CaptionText message={message} interactions={interactions} />
    </div>
  );
}
