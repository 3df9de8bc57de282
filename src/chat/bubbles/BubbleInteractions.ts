import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageButton } from "../../records/MessageButton.ts";
import type { MessageReaction } from "../../records/MessageReaction.ts";

/** Where the action menu was asked for: on a video it offers more. */
export type MessageActionSource = "normal" | "video";

/**
 * Everything that a bubble can set off. Give all bubbles the same object for as long as possible: another
 * one draws them all again.
 */
export interface BubbleInteractions {
  /** Sends the message once more. */
  onRepeat(message: ChatMessage): void;
  /**
   * Opens the action menu; absent while messages are being selected. The rectangle is as high as the bubble and as
   * wide as the conversation, in window pixels. The menu of an album is about all of it, but `pressed` is the one picture
   * that can be saved from there.
   */
  onShowActions?(
    message: ChatMessage,
    rect: DOMRect,
    source: MessageActionSource,
    pressed?: ChatMessage,
  ): void;
  onReply(message: ChatMessage): void;
  onOpenSenderProfile(message: ChatMessage): void;
  /** Mentions the sender in the composer. */
  onMentionSender(message: ChatMessage): void;
  /** To what this message answers, in whatever chat that is. */
  onOpenReplied(message: ChatMessage): void;
  /** A group that became another one has its messages in two chats. */
  onOpenOtherPart(message: ChatMessage): void;
  /** `from` is the view that was tapped. */
  onOpenImage(message: ChatMessage, from: Element | null): void;
  onOpenSticker(message: ChatMessage): void;
  onPlayVideo(message: ChatMessage, options: { isMuted: boolean }): void;
  /** Plays a piece of music, or pauses it. */
  onPlayMusic(message: ChatMessage): void;
  /** Kept once the button has done what it does. */
  onPressButton(message: ChatMessage, button: MessageButton): Promise<void>;
  /** The button is in view again: kept when the bot answers what it asked before. Undefined without such a question. */
  onReturnToButton?(message: ChatMessage, button: MessageButton): Promise<void> | undefined;
  /** Answers a poll, or takes the answer back with an empty list; kept when that is done or has failed. */
  onVote(message: ChatMessage, optionIds: readonly number[]): Promise<void>;
  onSendCommand(command: string, message: ChatMessage): void;
  onOpenComments(message: ChatMessage): void;
  onToggleReaction(message: ChatMessage, reaction: MessageReaction): void;
  onShowReactionUsers(message: ChatMessage, reaction: MessageReaction): void;
  onStartCall(isVideo: boolean): void;
  onCancelSending(message: ChatMessage): void;
  onToggleChecklistTask(message: ChatMessage, taskId: number, isDone: boolean): void;
}
