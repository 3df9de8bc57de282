import { memo, useMemo } from "react";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { useBeginning } from "../beginning/useBeginning.ts";
import type { BubbleInteractions } from "./BubbleInteractions.ts";
import { WithButtons } from "./buttons/WithButtons.tsx";
import type { ContentProps } from "./ContentProps.ts";
import { BubbleErrorBoundary } from "./frame/BubbleErrorBoundary.tsx";
import { BubbleRow } from "./frame/BubbleRow.tsx";
import { messageKind, messageKinds } from "./messageKinds.ts";

export interface MessageBubbleProps {
  message: ChatMessage;
  chatTitle: string;
  chatPhoto?: TdFileRef;
  /** A group or a channel: incoming messages show their sender. */
  isGroup: boolean;
  /** A broadcast channel: every post is drawn as incoming, without an avatar. */
  isChannel: boolean;
  meName: string;
  mePhoto?: TdFileRef;
  /** The other side has read this message of the user's. */
  isRead: boolean;
  /** The message says the same as the one before it: offers to say it once more. */
  showRepeatBadge?: boolean;
  interactions: BubbleInteractions;
}

/** One message of the transcript, as wide as the row it stands in. Draws itself again only when it changed. */
export const MessageBubble = memo(function MessageBubble(props: MessageBubbleProps) {
  const { message, isRead, interactions } = props;
  if (message.isService) return null;
  const isOutgoing = message.isOutgoing && !props.isChannel;
  return (
    <BubbleErrorBoundary message={message} isOutgoing={isOutgoing}>
      <BubbleRow {...props} isOutgoing={isOutgoing}>
        <Content
          message={message}
          isOutgoing={isOutgoing}
          isRead={isRead}
          isChannel={props.isChannel}
          interactions={interactions}
        />
      </BubbleRow>
    </BubbleErrorBoundary>
  );
});

function Content({ message: whole, isChannel, ...props }: ContentProps & { isChannel: boolean }) {
  const { shown, showMore } = useBeginning(useMemo(() => [whole], [whole]));
  const message = shown[0]!;
  const { View } = messageKinds[messageKind(message)];
  return (
    <WithButtons {...props} message={message} isChannel={isChannel} showMore={showMore}>
      <View {...props} message={message} />
    </WithButtons>
  );
}
