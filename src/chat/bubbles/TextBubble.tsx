import { classNames } from "../../base/classNames.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { FormattedText } from "../richText/FormattedText.tsx";
import { isEmojiOnlyText } from "../richText/isEmojiOnlyText.ts";
import { ForwardHeader } from "./blocks/ForwardHeader.tsx";
import { LinkPreviewCard } from "./blocks/LinkPreviewCard.tsx";
import { ReplyQuote } from "./blocks/ReplyQuote.tsx";
import { RichBlocks } from "./blocks/RichBlocks.tsx";
import { TranslationBlock } from "./blocks/TranslationBlock.tsx";
import type { ContentProps } from "./ContentProps.ts";
import { MetaRow } from "./frame/MetaRow.tsx";
import { ReactionRow } from "./frame/ReactionRow.tsx";
import { useSnugWidth } from "./frame/useSnugWidth.ts";
import styles from "./TextBubble.module.css";

interface TextBubbleProps extends ContentProps {
  /** Names the message that this one answers; a caption leaves that to its picture. */
  hasReply?: boolean;
}

/** The bubble around a text, with everything that belongs to the text. */
export function TextBubble({ hasReply = false, ...props }: TextBubbleProps) {
  const { message, interactions } = props;
  const { text, linkPreview } = message;
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  const hasReactions = message.reactions.length > 0;
  const preview = linkPreview && <LinkPreviewCard preview={linkPreview} />;
  const hasInlineMeta = showMeta && !hasReactions;
  return (
    <div
      ref={useSnugWidth()}
      className={classNames(styles.bubble, isEmojiOnlyText(text) && styles.onlyEmoji)}
    >
      {message.forwardSenderName && <ForwardHeader name={message.forwardSenderName} />}
      {hasReply && ChatMessage.isReply(message) && (
        <ReplyQuote message={message} interactions={interactions} />
      )}
      {linkPreview?.showAboveText && preview}
      {(text !== "" || hasInlineMeta) && (
        <FormattedText
          text={text}
          entities={message.textEntities}
          onCommand={interactions.onSendCommand}
          end={hasInlineMeta && <MetaRow {...props} />}
        />
      )}
      {message.richBlocks.length > 0 && <RichBlocks blocks={message.richBlocks} />}
      {!linkPreview?.showAboveText && preview}
      {(message.isTranslating || message.translationText) && <TranslationBlock message={message} />}
      {hasReactions && (
        <ReactionRow message={message} interactions={interactions}>
          {showMeta && <MetaRow {...props} />}
        </ReactionRow>
      )}
    </div>
  );
}
