import { useEffect, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useNoticed } from "../../../components/pressable/useNoticed.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessageButton } from "../../../records/MessageButton.ts";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import { useBubbleWidth } from "../BubbleWidth.ts";
import { bubbleMaxWidth } from "../mediaSizes.ts";
import styles from "./buttons.module.css";
import { isLinkLike } from "./isLinkLike.ts";

interface InlineKeyboardProps {
  message: ChatMessage;
  interactions: BubbleInteractions;
}

/** The buttons that a bot attached to its message. */
export function InlineKeyboard({ message, interactions }: InlineKeyboardProps) {
  const width = bubbleMaxWidth(useBubbleWidth());
  const [isDrawn, setDrawn] = useState(false);
  useEffect(() => setDrawn(true), []);
  return (
    <div className={styles.rows} style={{ width }}>
      {message.buttonRows.map((row, index) => (
        <div key={index} className={styles.row}>
          {row.map((button, index) => (
            <KeyboardButton
              key={`${index} ${wordsOf(button)}`}
              button={button}
              isOld={!isDrawn}
              onPress={() => interactions.onPressButton(message, button)}
            />
          ))}
        </div>
      ))}
    </div>
  );
}

/** Counts live, as those of votes. */
const wordsOf = ({ text }: MessageButton) => text.replace(/\d+/g, "").trim() || text;

interface KeyboardButtonProps {
  button: MessageButton;
  /** It came with its keyboard. */
  isOld: boolean;
  onPress: () => Promise<void>;
}

function KeyboardButton({ button, isOld, onPress }: KeyboardButtonProps) {
  const [isWaiting, setIsWaiting] = useState(false);
  // The bot may put it in the place of another just before a press; the keyboard stays with those that are as before.
  const [known, setKnown] = useState(button);
  // With other numbers it is still the same as long as it tells the bot the same.
  if (known.text !== button.text && (known.data === undefined || known.data !== button.data))
    setKnown(button);
  const isNoticed = useNoticed(known.text, isOld);
  const press = () => {
    if (isWaiting) return;
    setIsWaiting(true);
    void onPress().finally(() => setIsWaiting(false));
  };
  return (
    <Pressable
      className={classNames(styles.button, isLinkLike(button) && styles.link, isWaiting && styles.waiting)}
      style={{ pointerEvents: isNoticed ? undefined : "none" }}
      aria-busy={isWaiting}
      onTap={press}
    >
      <span dir="auto" className={styles.label}>
        {button.text}
      </span>
      {isWaiting && (
        <span className={styles.ring}>
          <ProgressRing size={18} color="currentColor" />
        </span>
      )}
    </Pressable>
  );
}
