import { useEffect, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useNoticed } from "../../../components/pressable/useNoticed.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { MessageButton } from "../../../records/MessageButton.ts";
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
            <KeyboardPlace
              key={index}
              button={button}
              isOld={!isDrawn}
              onPress={() => interactions.onPressButton(message, button)}
              onReturn={() => interactions.onReturnToButton?.(message, button)}
            />
          ))}
        </div>
      ))}
    </div>
  );
}

interface KeyboardButtonProps {
  button: MessageButton;
  /** It came with its keyboard. */
  isOld: boolean;
  onPress: () => Promise<void>;
  onReturn: () => Promise<void> | undefined;
}

/**
 * The bot may put another button there just before a press. The same one has other words when it counts or is switched,
 * and other data when it leads to the next page.
 */
function KeyboardPlace(props: KeyboardButtonProps) {
  const { button } = props;
  const [last, setLast] = useState({ button, number: 0 });
  if (last.button !== button)
    setLast({ button, number: isSame(last.button, button) ? last.number : last.number + 1 });
  return <KeyboardButton key={last.number} {...props} />;
}

const isSame = (a: MessageButton, b: MessageButton) =>
  a.text === b.text || Boolean(a.data && a.data === b.data);

function KeyboardButton({ button, isOld, onPress, onReturn }: KeyboardButtonProps) {
  const words = MessageButton.words(button);
  const [awaited, setAwaited] = useState<Promise<void>>();
  const isWaiting = awaited !== undefined;
  // With other words it's still the same one.
  const isNoticed = useNoticed("button", isOld);
  const waitFor = (work: Promise<void> | undefined) => {
    setAwaited(work);
    void work?.finally(() => setAwaited((now) => (now === work ? undefined : now)));
  };
  // Many bots show the next page or state and never answer.
  useEffect(() => waitFor(onReturn()), [button.data, words]);
  const press = () => {
    if (!isWaiting) waitFor(onPress());
  };
  return (
    <Pressable
      className={classNames(styles.button, isLinkLike(button) && styles.link, isWaiting && styles.waiting)}
      style={{ pointerEvents: isNoticed ? undefined : "none" }}
      aria-busy={isWaiting}
      data-deed={words}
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
