import { memo } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { SystemBanner } from "../../components/labels/SystemBanner.tsx";
import { TimeSeparator } from "../../components/labels/TimeSeparator.tsx";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { AlbumBubble } from "../bubbles/AlbumBubble.tsx";
import type { BubbleInteractions } from "../bubbles/BubbleInteractions.ts";
import { MessageBubble } from "../bubbles/MessageBubble.tsx";
import type { ChatViewModel } from "../model/ChatViewModel.ts";
import { SelectableRow } from "../selection/SelectableRow.tsx";
import type { HeadingEntry, MessageEntry, TranscriptEntry } from "./entries/TranscriptEntry.ts";
import { MessageFrame } from "./MessageFrame.tsx";
import { UnreadDivider } from "./UnreadDivider.tsx";

interface EntryViewProps {
  entry: TranscriptEntry;
  model: ChatViewModel;
  interactions: BubbleInteractions;
}

/** One row of the conversation. */
export const EntryView = memo(function EntryView({ entry, ...props }: EntryViewProps) {
  return "above" in entry ? <Heading entry={entry} /> : <Messages entry={entry} {...props} />;
});

function Heading({ entry }: { entry: HeadingEntry }) {
  return (
    <>
      {entry.hasUnreadDivider && <UnreadDivider />}
      {entry.time !== undefined && <TimeSeparator time={entry.time} />}
    </>
  );
}

/** Follows the records of its own messages and is drawn anew only for those. */
function Messages({ entry, model, interactions }: EntryViewProps & { entry: MessageEntry }) {
  const messages = useSelector(
    model,
    () => entry.messageIds.flatMap((id) => model.message(id) ?? []),
    shallowEqual,
  );
  const around = useSelector(model, surroundings, shallowEqual);
  const last = messages.at(-1);
  const isRead = useSelector(model, (chat) => last !== undefined && wasRead(last, chat));
  const isProtected = useSelector(model, (chat) => chat.isProtected);
  const mayWrite = useSelector(model, (chat) => entry.isRepeat && !chat.hurdle(messages[0]));
  const [message] = messages;
  if (!message) return null;
  // To say the same again is to copy it.
  const canCopy =
    !isProtected && !message.isProtected && (!model.isSecret || message.contentType === "messageText");
  const canRepeat = mayWrite && canCopy;
  const common = { ...around, isRead, interactions };
  return (
    <MessageFrame {...common} messages={messages}>
      {message.isService ? (
        <SystemBanner text={message.text} link={otherPart(message, interactions)} />
      ) : (
        <SelectableRow messages={messages}>
          {messages.length > 1 ? (
            <AlbumBubble {...common} messages={messages} />
          ) : (
            <MessageBubble {...common} message={message} showRepeatBadge={canRepeat} />
          )}
        </SelectableRow>
      )}
    </MessageFrame>
  );
}

function otherPart(message: ChatMessage, { onOpenOtherPart }: BubbleInteractions) {
  const { formerGroupId, laterGroupId } = message;
  if (!formerGroupId && !laterGroupId) return undefined;
  const label = formerGroupId ? "chatEarlierMessages" : "chatLaterMessages";
  return { label, onTap: () => onOpenOtherPart(message) } as const;
}

function surroundings(chat: ChatViewModel) {
  return {
    chatTitle: chat.title,
    chatPhoto: chat.photo,
    isGroup: chat.isGroup,
    isChannel: chat.isChannel,
    meName: chat.meName,
    mePhoto: chat.mePhoto,
  };
}

function wasRead(message: ChatMessage, chat: ChatViewModel): boolean {
  return (
    message.isOutgoing &&
    !message.isSending &&
    !message.isFailed &&
    message.id <= chat.lastReadOutboxMessageId
  );
}
