import { memo } from "react";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { useBeginning } from "../beginning/useBeginning.ts";
import { AlbumContent, type AlbumContentProps } from "./album/AlbumContent.tsx";
import { WithButtons } from "./buttons/WithButtons.tsx";
import { BubbleErrorBoundary } from "./frame/BubbleErrorBoundary.tsx";
import { BubbleRow } from "./frame/BubbleRow.tsx";
import type { MessageBubbleProps } from "./MessageBubble.tsx";

interface AlbumBubbleProps extends Omit<MessageBubbleProps, "message" | "showRepeatBadge"> {
  /** Two or more, in their order. The same list object as long as none of them changed. */
  messages: readonly ChatMessage[];
  /** Of the last message, whose time the album shows. */
  isRead: boolean;
}

/** Several pictures or files that were sent together, as one row of the transcript. */
export const AlbumBubble = memo(function AlbumBubble({ messages, ...props }: AlbumBubbleProps) {
  const first = messages[0]!;
  const isOutgoing = first.isOutgoing && !props.isChannel;
  const { isRead, interactions } = props;
  return (
    <BubbleErrorBoundary message={first} isOutgoing={isOutgoing}>
      <BubbleRow {...props} message={first} messages={messages} isOutgoing={isOutgoing} alignAvatar="end">
        <Content
          messages={messages}
          isOutgoing={isOutgoing}
          isRead={isRead}
          isChannel={props.isChannel}
          interactions={interactions}
        />
      </BubbleRow>
    </BubbleErrorBoundary>
  );
});

function Content({ messages, isChannel, ...props }: AlbumContentProps & { isChannel: boolean }) {
  const { shown, showMore } = useBeginning(messages);
  const commented = shown.find((message) => message.commentCount > 0) ?? shown[0]!;
  return (
    <WithButtons {...props} message={commented} isChannel={isChannel} showMore={showMore}>
      <AlbumContent {...props} messages={shown} />
    </WithButtons>
  );
}
