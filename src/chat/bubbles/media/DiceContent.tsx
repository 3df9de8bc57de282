import type { ContentProps } from "../ContentProps.ts";
import styles from "./DiceContent.module.css";
import { FloatingMeta } from "./FloatingMeta.tsx";
import { ReplyAbove } from "./ReplyAbove.tsx";

/** Something thrown for luck, and how it fell. */
export function DiceContent(props: ContentProps) {
  const { diceEmoji, diceValue } = props.message;
  return (
    <FloatingMeta {...props}>
      <ReplyAbove {...props}>
        <div className={styles.bubble}>
          <span className={styles.dice}>{diceEmoji}</span>
          {diceValue ? <span className={styles.value}>{diceValue}</span> : null}
        </div>
      </ReplyAbove>
    </FloatingMeta>
  );
}
