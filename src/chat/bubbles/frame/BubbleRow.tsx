/*
 * Lays out one row of the chat: the avatar, the sender's line, the content of the bubble, then a
 * repeat button and a reply glyph where they apply. The gesture handlers go on the content element
 * alone, so the avatar and the repeat button take their presses outside it. What the gestures
 * report as `isSwiping` mounts the glyph.
 */
import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessageBubbleProps } from "../MessageBubble.tsx";
import styles from "./BubbleRow.module.css";
import colors from "./bubble.module.css";
import { SenderLine } from "./SenderLine.tsx";
import { useBubbleGestures } from "./useBubbleGestures.ts";

interface BubbleRowProps extends MessageBubbleProps {
  isOutgoing: boolean;
  /** All of an album. What belongs to one of them stands in an element with its id in "data-message". */
  messages?: readonly ChatMessage[];
  /** Beside the top of the bubble, or its bottom. */
  alignAvatar?: "start" | "end";
  children: ReactNode;
}

/** What stands around every bubble: whose it is, and the gestures on it. */
export function BubbleRow(props: BubbleRowProps) {
  const { message, messages = [message], isOutgoing, isGroup, isChannel, interactions, children } = props;
  // Gestures get the whole album, or a list of just `message` where no album was given.
  const { gestures, isSwiping } = useBubbleGestures(messages, interactions);
  const side = isOutgoing ? "outgoing" : "incoming";
  // A channel can come with `isGroup` set too, as `SampleChats` sets it, so the sender's line has
  // to rule out channels on its own.
  return (
    <div
      className={classNames(styles.row, styles[side], colors[side])}
      data-bubble-row
      data-avatar={props.alignAvatar}
    >
      {!isChannel && <Avatar {...props} />}
      <div className={styles.column}>
        {isGroup && !isChannel && !isOutgoing && message.senderName && <SenderLine message={message} />}
        <div className={styles.content} {...gestures}>
          {children}
        </div>
      </div>
      {props.showRepeatBadge && (
        <Pressable className={styles.repeat} onTap={() => interactions.onRepeat(message)}>
          +1
        </Pressable>
      )}
      {isSwiping && (
        <span className={styles.reply} data-reply-glyph>
          <AppIcon icon="reply" size={18} />
        </span>
      )}
    </div>
  );
}

function Avatar(props: BubbleRowProps) {
  const { message, isOutgoing, isGroup, interactions } = props;
  // In a group an outgoing message may carry a negative sender id, say -100, and then shows that
  // sender instead of the user. A missing id counts as 0 and so as the user's own.
  const isOwn = isOutgoing && (!isGroup || (message.senderId ?? 0) >= 0);
  // Without a sender's name the chat's title stands in, but a group's photo is held back.
  const [name, photo] = isOwn
    ? [props.meName, props.mePhoto]
    : message.senderName
      ? [message.senderName, message.senderPhoto]
      : [props.chatTitle, isGroup ? undefined : props.chatPhoto];
  // `isOutgoing` decides about the mention, not `isOwn`: an outgoing row has none, whoever its
  // avatar shows.
  return (
    <Pressable
      className={styles.avatar}
      label={name}
      onTap={() => interactions.onOpenSenderProfile(message)}
      onLongPress={isOutgoing ? undefined : () => interactions.onMentionSender(message)}
    >
      <PhotoAvatar title={name} photo={photo} size={38} />
    </Pressable>
  );
}
