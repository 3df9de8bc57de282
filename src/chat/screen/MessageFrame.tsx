import type { KeyboardEvent, ReactNode } from "react";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { albumMenuMessage } from "../bubbles/album/albumMessages.ts";
import type { BubbleInteractions } from "../bubbles/BubbleInteractions.ts";
import { type MessageKind, messageKind } from "../bubbles/messageKind.ts";
import { useChatScreen } from "./ChatScreen.ts";
import styles from "./EntryView.module.css";
import { messageLabel } from "./entries/messageLabel.ts";

interface MessageFrameProps {
  /** Those of one row. */
  messages: readonly ChatMessage[];
  chatTitle: string;
  isRead: boolean;
  interactions: BubbleInteractions;
  children: ReactNode;
}

/** What a row of messages is to the keyboard and to screen readers. */
export function MessageFrame(props: MessageFrameProps) {
  const { messages, interactions, children } = props;
  const { selection } = useChatScreen().state;
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const frame = event.currentTarget;
    if (selection.isActive) {
      if (event.target !== frame || messages[0]!.isService || !/^(Enter| )$/.test(event.key)) return;
      event.preventDefault();
      selection.toggle(messages.map(({ id }) => id));
      return;
    }
    const isMenu = event.key === "ContextMenu" || (event.key === "F10" && event.shiftKey);
    if (isMenu && !messages[0]!.isService && interactions.onShowActions) {
      event.preventDefault();
      const menuMessage = messages.length > 1 ? albumMenuMessage(messages) : messages[0]!;
      const source = messages.length === 1 && menuMessage.video ? "video" : "normal";
      interactions.onShowActions(menuMessage, frame.getBoundingClientRect(), source);
    } else if (event.key === "Enter" && event.target === frame) {
      event.preventDefault();
      if (pressedKinds.has(messageKind(messages[0]!))) mainButton(frame)?.click();
    }
  };
  return (
    <article
      tabIndex={-1}
      className={styles.message}
      aria-label={messageLabel(messages, props)}
      onKeyDown={onKeyDown}
    >
      {children}
    </article>
  );
}

/** Kinds that do one thing when they are tapped. An answer to a poll is chosen, not pressed by the way. */
const pressedKinds: ReadonlySet<MessageKind> = new Set<MessageKind>([
  "animatedSticker",
  "videoSticker",
  "sticker",
  "image",
  "video",
  "music",
  "voice",
  "document",
  "location",
  "call",
]);

function mainButton(frame: HTMLElement): HTMLElement | undefined {
  // The picture of the sender stands directly in the row.
  const buttons = frame.querySelectorAll<HTMLElement>("[data-bubble-row] > div button");
  return [...buttons].find((button) => !button.closest("[data-aside]"));
}
