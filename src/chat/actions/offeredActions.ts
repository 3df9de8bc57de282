import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageActionSource } from "../bubbles/BubbleInteractions.ts";
import type { MessageAction } from "./MessageAction.ts";

export interface ActionCircumstances {
  /** It is the message that the pinned bar shows now. */
  readonly isPinned: boolean;
  readonly canEdit: boolean;
  readonly canTranslate: boolean;
  readonly source: MessageActionSource;
}

/** What can be done with a message, in the order of its menu. */
export function offeredActions(message: ChatMessage, circumstances: ActionCircumstances): MessageAction[] {
  const { isPinned, canEdit, canTranslate, source } = circumstances;
  const hasText = hasCopyableText(message);
  // Telegram doesn't have it yet: there is nothing to answer, forward or pin.
  if (message.isFailed || message.isSending)
    return chosen({ retry: message.isFailed, copy: hasText, delete: true });
  if (message.isCall) return ["delete"];
  return chosen({
    copy: hasText,
    selectText: hasText,
    translate: hasText && canTranslate && /\p{L}/u.test(message.text),
    edit: canEdit,
    reply: true,
    replies:
      message.hasCommentThread || message.commentCount > 0 || message.lastCommentMessageId !== undefined,
    forward: true,
    playMuted: message.video !== undefined && source === "video",
    addToPlaylist: message.music?.file !== undefined,
    multiSelect: true,
    unpinTodo: isPinned,
    pinTodo: !isPinned,
    readLater: true,
    save: true,
    saveToDevice:
      message.image !== undefined &&
      !message.document &&
      message.stickerFileId === undefined &&
      !message.animatedSticker &&
      !message.videoSticker,
    saveSticker: message.stickerFileId !== undefined,
    viewStickerSet: message.stickerSetId !== undefined,
    delete: true,
  });
}

function chosen(actions: Partial<Record<MessageAction, boolean>>): MessageAction[] {
  return (Object.keys(actions) as MessageAction[]).filter((action) => actions[action]);
}

function hasCopyableText({ isPlaceholder, text }: ChatMessage): boolean {
  return !isPlaceholder && text.trim() !== "";
}
