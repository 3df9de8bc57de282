import { useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { TelegramRichText } from "../../chat/richText/TelegramRichText.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import styles from "./PostText.module.css";

interface PostTextProps {
  message: Pick<ChatMessage, "text" | "textEntities">;
  isUnfolded: boolean;
  onUnfold: () => void;
  /** On the button below a text that is cut. */
  unfoldLabel: AnyKey;
}

/** A post's text: the first lines of a long one, until somebody wants the rest. */
export function PostText({ message, isUnfolded, onUnfold, unfoldLabel }: PostTextProps) {
  const { l10n } = useL10n();
  const frame = useRef<HTMLDivElement>(null);
  const [isCut, setCut] = useState(false);
  useLayoutEffect(() => {
    const measure = () => {
      const { scrollHeight, clientHeight } = frame.current!;
      setCut(scrollHeight > clientHeight + 2);
    };
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(frame.current!);
    return () => observer.disconnect();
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
        <Pressable className={styles.unfold} onTap={onUnfold}>
          {l10n(unfoldLabel)}
        </Pressable>
      )}
    </div>
  );
}
