import { classNames } from "../../base/classNames.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { MessageTextEntity } from "../../records/MessageTextEntity.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { FormattedTextView } from "../richText/FormattedTextView.tsx";
import { isEmojiOnlyText } from "../richText/isEmojiOnlyText.ts";
import { ForwardHeader } from "./blocks/ForwardHeader.tsx";
import { LinkPreviewCard } from "./blocks/LinkPreviewCard.tsx";
import { ReplyQuote } from "./blocks/ReplyQuote.tsx";
import { TranslationBlock } from "./blocks/TranslationBlock.tsx";
import type { ContentProps } from "./ContentProps.ts";
import { MetaRow } from "./frame/MetaRow.tsx";
import { ReactionRow } from "./frame/ReactionRow.tsx";
import { useSnugWidth } from "./frame/useSnugWidth.ts";
import styles from "./TextBubble.module.css";

interface TextBubbleProps extends ContentProps {
  /** Names where the message came from and what it answers; a caption leaves that to its picture. */
  hasOrigin?: boolean;
}

/** The bubble around a text, with everything that belongs to the text. */
export function TextBubble({ hasOrigin = false, ...props }: TextBubbleProps) {
  const { message, interactions } = props;
  const { text, linkPreview } = message;
  const onCommand = (command: string) => interactions.onSendCommand(command, message);
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  const hasReactions = message.reactions.length > 0;
  const preview = linkPreview && <LinkPreviewCard preview={linkPreview} onCommand={onCommand} />;
  const hasInlineMeta = showMeta && !hasReactions;
  const isOnlyEmoji = isEmojiOnlyText(text) && !message.textEntities.some(MessageTextEntity.isPageBlock);
  return (
    <div ref={useSnugWidth()} className={classNames(styles.bubble, isOnlyEmoji && styles.onlyEmoji)}>
      {hasOrigin && message.forwardSenderName && <ForwardHeader name={message.forwardSenderName} />}
      {hasOrigin && ChatMessage.isReply(message) && (
        <ReplyQuote message={message} interactions={interactions} />
      )}
      {linkPreview?.showAboveText && preview}
      {(text !== "" || hasInlineMeta) && (
        <FormattedTextView
          text={text}
          entities={message.textEntities}
          onCommand={onCommand}
          end={hasInlineMeta && <MetaRow {...props} />}
        />
      )}
      {!linkPreview?.showAboveText && preview}
      <TranslationBlock message={message} onCommand={onCommand} />
      {hasReactions && (
        <ReactionRow message={message} interactions={interactions}>
          {showMeta && <MetaRow {...props} />}
        </ReactionRow>
      )}
    </div>
  );
}
