import { Fragment } from "react";
import { emptyList } from "../../base/emptyList.ts";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { DocumentFileRow } from "../../media/documents/DocumentFileRow.tsx";
import { originName } from "../../people/originName.ts";
import { usePeople } from "../../people/usePeople.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import { useBeginning } from "../beginning/useBeginning.ts";
import type { BubbleInteractions } from "../bubbles/BubbleInteractions.ts";
import { BubbleWidthContext } from "../bubbles/BubbleWidth.ts";
import { ForwardHeader } from "../bubbles/blocks/ForwardHeader.tsx";
import { LinkPreviewCard } from "../bubbles/blocks/LinkPreviewCard.tsx";
import { TranslationBlock } from "../bubbles/blocks/TranslationBlock.tsx";
import { InlineKeyboard } from "../bubbles/buttons/InlineKeyboard.tsx";
import { ShowMore } from "../bubbles/buttons/ShowMore.tsx";
import bubble from "../bubbles/frame/bubble.module.css";
import { hasCaption } from "../bubbles/hasCaption.ts";
import { type MessageKind, messageKind, messageKinds } from "../bubbles/messageKinds.ts";
import styles from "./PostBody.module.css";
import { PostPictures } from "./PostPictures.tsx";
import { PostText } from "./PostText.tsx";

interface PostBodyProps {
  /** One, or several that were sent together; the oldest first. */
  messages: readonly ChatMessage[];
  /** Of the room it has. */
  width: number;
  interactions: BubbleInteractions;
  isUnfolded: boolean;
  onUnfold: () => void;
  unfoldLabel: AnyKey;
}

/** A post draws these itself; every other kind looks as it does in a conversation. */
const ownKinds: ReadonlySet<MessageKind> = new Set<MessageKind>(["text", "image", "video", "document"]);
const pictureKinds: ReadonlySet<MessageKind> = new Set<MessageKind>(["image", "video"]);

/** What somebody posted: text, pictures, files, buttons. */
export function PostBody({ messages: whole, width, interactions, ...unfolding }: PostBodyProps) {
  const { shown: messages, showMore } = useBeginning(whole);
  const first = messages[0]!;
  const origin = usePeople(ChatMessage.originId(first) ?? 0, (people) => originName(first, people));
  const pictures = messages.filter((message) => pictureKinds.has(messageKind(message)));
  const files = messages.filter((message) => messageKind(message) === "document");
  const others = messages.filter((message) => !ownKinds.has(messageKind(message)));
  const told = messages.filter((message) => hasCaption(message) || messageKind(message) === "text");
  const words = told.map((message) => (
    <Fragment key={message.id}>
      <PostText {...unfolding} message={message} />
      <TranslationBlock message={message} />
    </Fragment>
  ));
  // What is said of single pictures stands below them.
  const areCaptions = told.length > 1;
  const preview = first.linkPreview && <LinkPreviewCard preview={first.linkPreview} />;
  return (
    // What a bubble may take of its row is less than all of it.
    <BubbleWidthContext value={width / 0.75}>
      <div className={`${bubble.incoming} ${styles.body}`}>
        {origin && <ForwardHeader name={origin} />}
        {first.linkPreview?.showAboveText && preview}
        {!areCaptions && words}
        {!first.linkPreview?.showAboveText && preview}
        {pictures.length > 0 && (
          <PostPictures messages={pictures} width={width} interactions={interactions} />
        )}
        {files.map((message) => (
          <DocumentFileRow
            key={message.id}
            document={message.document!}
            preview={message.image}
            isUploading={message.isSending}
            compact
          />
        ))}
        {others.map((message) => {
          const { View } = messageKinds[messageKind(message)];
          return (
            <div key={message.id} className={styles.card}>
              <View
                message={withoutSurroundings(message)}
                isOutgoing={false}
                isRead
                interactions={interactions}
              />
            </div>
          );
        })}
        {areCaptions && words}
        {showMore && <ShowMore onTap={showMore} />}
        {first.buttonRows.length > 0 && <InlineKeyboard message={first} interactions={interactions} />}
      </div>
    </BubbleWidthContext>
  );
}

/** The post itself shows words, time, views and reactions. */
function withoutSurroundings(message: ChatMessage): ChatMessage {
  return {
    ...message,
    date: 0,
    viewCount: 0,
    isEdited: false,
    isPlaceholder: true,
    isTranslating: false,
    translationText: undefined,
    reactions: emptyList,
    replyToMessageId: undefined,
    replyToQuote: undefined,
    forwardSenderName: undefined,
  };
}
