import { useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { watchSize } from "../../base/watchSize.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import { TelegramRichText } from "../richText/TelegramRichText.tsx";
import styles from "./PostText.module.css";

interface PostTextProps {
  message: ChatMessage;
  isUnfolded: boolean;
  onUnfold: () => void;
  /** On the button below a text that is cut. */
  unfoldLabel: AnyKey;
}

/** A post's words and tables: the first lines of a long one, until somebody wants the rest. */
export function PostText({ message, isUnfolded, onUnfold, unfoldLabel }: PostTextProps) {
  const { l10n } = useL10n();
  const frame = useRef<HTMLDivElement>(null);
  const [isCut, setCut] = useState(false);
  const hadKeyboard = useRef(false);
  useLayoutEffect(() => {
    const measure = () => {
      const { scrollHeight, clientHeight } = frame.current!;
      setCut(scrollHeight > clientHeight + 2);
    };
    measure();
    // The button that had it is gone.
    if (isUnfolded && hadKeyboard.current)
      frame.current!.closest<HTMLElement>("[tabindex]")?.focus({ preventScroll: true });
    hadKeyboard.current = false;
    const sizes = watchSize(frame.current!, measure);
    return () => sizes.dispose();
  }, [message.text, isUnfolded]);
  return (
    <div className={text.body}>
      <div ref={frame} className={classNames(!isUnfolded && styles.folded)}>
        <TelegramRichText
          text={message.text}
          entities={message.textEntities}
          quoteColor="var(--color-pressed-tint)"
        />
      </div>
      {isCut && !isUnfolded && (
        <Pressable
          className={styles.unfold}
          onTap={() => {
            hadKeyboard.current = true;
            onUnfold();
          }}
        >
          {l10n(unfoldLabel)}
        </Pressable>
      )}
    </div>
  );
}
