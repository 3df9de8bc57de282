import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { albumMenuMessage } from "../bubbles/album/albumMessages.ts";
import type { BubbleInteractions } from "../bubbles/BubbleInteractions.ts";
import { messageKind, messageKinds } from "../bubbles/messageKinds.ts";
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
  useL10n();
  const { model, state } = useChatScreen();
  const { selection } = state;
  const isProtected = useSelector(model, (chat) => chat.isProtected);
  const isSelectable = useSelector(selection, (state) => state.isActive) && !messages[0]!.isService;
  const isChosen = useSelector(selection, (state) => messages.every(({ id }) => state.has(id)));
  const article = useRef<HTMLElement>(null);
  const wasSelectable = useRef(isSelectable);
  useLayoutEffect(() => {
    // The keyboard goes on where the selection began.
    if (isChosen && isSelectable && !wasSelectable.current) article.current!.focus({ preventScroll: true });
    wasSelectable.current = isSelectable;
  }, [isChosen, isSelectable]);
  const toggle = () => selection.toggle(messages.map(({ id }) => id));
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const frame = event.currentTarget;
    if (selection.isActive) {
      if (event.target !== frame || !isSelectable || !/^(Enter| )$/.test(event.key)) return;
      event.preventDefault();
      toggle();
      return;
    }
    const isMenu = event.key === "ContextMenu" || (event.key === "F10" && event.shiftKey);
    if (isMenu && !messages[0]!.isService && interactions.onShowActions) {
      event.preventDefault();
      const part = (event.target as Element).closest<HTMLElement>("[data-message]");
      const pressed = messages.find(({ id }) => id === Number(part?.dataset.message));
      const menuMessage = albumMenuMessage(messages, pressed);
      const source = messages.length === 1 && menuMessage.video ? "video" : "normal";
      interactions.onShowActions(menuMessage, frame.getBoundingClientRect(), source, pressed);
    } else if (event.key === "Enter" && event.target === frame) {
      event.preventDefault();
      if (messageKinds[messageKind(messages[0]!)].isPressable) mainButton(frame)?.click();
    }
  };
  return (
    <article
      ref={article}
      tabIndex={-1}
      {...(isSelectable && { role: "checkbox", "aria-checked": isChosen, onClick: toggle })}
      className={styles.message}
      aria-label={messageLabel(messages, props)}
      data-protected={isProtected || messages.some((message) => message.isProtected) || undefined}
      onKeyDown={onKeyDown}
    >
      {children}
    </article>
  );
}

function mainButton(frame: HTMLElement): HTMLElement | undefined {
  // The picture of the sender stands directly in the row.
  const buttons = frame.querySelectorAll<HTMLElement>("[data-bubble-row] > div button");
  return [...buttons].find((button) => !button.closest("[data-aside]"));
}
