import { useLayoutEffect, useRef, useState } from "react";
import { useLength } from "../../base/useLength.ts";
import { LinkPreviewCard } from "../../chat/bubbles/blocks/LinkPreviewCard.tsx";
import { RichBlocks } from "../../chat/bubbles/blocks/RichBlocks.tsx";
import { hasCaption } from "../../chat/bubbles/hasCaption.ts";
import { messageKind } from "../../chat/bubbles/messageKind.ts";
import { FormattedText } from "../../chat/richText/FormattedText.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import styles from "./PostText.module.css";

interface PostTextProps {
  message: ChatMessage;
  isUnfolded: boolean;
  onUnfold: () => void;
}

/** A post's words with what belongs to them; a long text shows its beginning until somebody wants all of it. */
export function PostText({ message, isUnfolded, onUnfold }: PostTextProps) {
  const { l10n } = useL10n();
  const [element, setElement] = useState<HTMLElement | null>(null);
  const width = useLength(element, "clientWidth");
  const [isCut, setIsCut] = useState(false);
  const hadKeyboard = useRef(false);
  useLayoutEffect(() => {
    if (!element) return;
    setIsCut(!isUnfolded && element.scrollHeight > element.clientHeight + 1);
    // The button that had it is gone.
    if (isUnfolded && hadKeyboard.current)
      element.closest<HTMLElement>("[tabindex]")?.focus({ preventScroll: true });
    hadKeyboard.current = false;
  }, [element, width, message, isUnfolded]);
  const hasText = hasCaption(message) || (messageKind(message) === "text" && message.text !== "");
  if (!hasText && message.richBlocks.length === 0 && !message.linkPreview) return null;
  return (
    <div className={styles.all}>
      <div ref={setElement} className={styles.text} data-folded={!isUnfolded || undefined}>
        {hasText && <FormattedText text={message.text} entities={message.textEntities} />}
        {message.richBlocks.length > 0 && <RichBlocks blocks={message.richBlocks} />}
      </div>
      {isCut && (
        <Pressable
          className={styles.more}
          onTap={() => {
            hadKeyboard.current = true;
            onUnfold();
          }}
        >
          {l10n("momentsMore")}
        </Pressable>
      )}
      {message.linkPreview && <LinkPreviewCard preview={message.linkPreview} />}
    </div>
  );
}
