import { FormattedText } from "../../richText/FormattedText.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { hasCaption } from "../hasCaption.ts";
import styles from "./CardCaption.module.css";

/** What the sender wrote to a file or a sound, below a line. */
export function CardCaption({ message, interactions }: ContentProps) {
  if (!hasCaption(message)) return null;
  return (
    <FormattedText
      className={styles.caption}
      text={message.text}
      entities={message.textEntities}
      onCommand={interactions.onSendCommand}
    />
  );
}
