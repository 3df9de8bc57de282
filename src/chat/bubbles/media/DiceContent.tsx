/*
 * Draws the thrown emoji and its value, leaving time and reactions to `FloatingMeta`.
 */
import type { ContentProps } from "../ContentProps.ts";
import styles from "./DiceContent.module.css";
import { FloatingMeta } from "./FloatingMeta.tsx";
import { OriginAbove } from "./OriginAbove.tsx";

/** Something thrown for luck, and how it fell. */
export function DiceContent(props: ContentProps) {
  const { diceEmoji, diceValue } = props.message;
  // A value of 0 or none shows no number. The ternary matters: with `&&` React would print the 0.
  return (
    <OriginAbove {...props}>
      <FloatingMeta {...props}>
        <div className={styles.bubble}>
          <span className={styles.dice}>{diceEmoji}</span>
          {diceValue ? <span className={styles.value}>{diceValue}</span> : null}
        </div>
      </FloatingMeta>
    </OriginAbove>
  );
}
