import { missedTime } from "../../l10n/refusalText.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageRights } from "../../tdlib/messageRights.ts";
import type { MessageActionSource } from "../bubbles/BubbleInteractions.ts";
import { copiedText } from "./copiedText.ts";
import type { MessageAction } from "./MessageAction.ts";

export interface ActionCircumstances {
  /** It is the message that the pinned bar shows now. */
  readonly isPinned: boolean;
  readonly canEdit: boolean;
  /** The user may write where it stands. */
  readonly canWrite: boolean;
  /** Telegram would send a message later here. */
  readonly canSchedule: boolean;
  /** It can't go out when its user wanted it to. */
  readonly mustGoNow: boolean;
  readonly canTranslate: boolean;
  readonly source: MessageActionSource;
  /** None of them when TDLib doesn't know the message. */
  readonly rights: Partial<MessageRights>;
  /** What would be saved or played, when that isn't the message itself. */
  readonly picture?: ChatMessage | undefined;
}

/** What can be done with a message, in the order of its menu. */
export function offeredActions(message: ChatMessage, circumstances: ActionCircumstances): MessageAction[] {
  const { isPinned, canEdit, canWrite, canSchedule, canTranslate, source, rights } = circumstances;
  const { can_be_saved: canSave = false } = rights;
  const { picture = message } = circumstances;
  const hasText = !message.isPlaceholder && message.text.trim() !== "";
  const hasWords = copiedText(message).text.trim() !== "";
  const isLate = message.failureReason === missedTime || circumstances.mustGoNow;
  // Telegram doesn't have it yet: there is nothing to answer, forward or pin.
  if (message.isFailed || message.isSending)
    return chosen({
      retry: canWrite && ChatMessage.canRetry(message) && !isLate,
      sendNow: canWrite && isLate,
      schedule: canWrite && isLate && canSchedule,
      copy: hasWords,
      delete: true,
    });
  if (message.isCall) return ["delete"];
  return chosen({
    copy: hasWords && canSave,
    selectText: hasWords && canSave,
    translate: hasText && canTranslate && /\p{L}/u.test(message.text),
    edit: canEdit && rights.can_be_edited,
    reply: canWrite && rights.can_be_replied,
    replies:
      message.hasCommentThread || message.commentCount > 0 || message.lastCommentMessageId !== undefined,
    forward: rights.can_be_forwarded || rights.can_be_copied,
    playMuted: picture.video !== undefined && source === "video",
    addToPlaylist: message.music?.file !== undefined,
    multiSelect: true,
    unpinTodo: isPinned && rights.can_be_pinned,
    pinTodo: !isPinned && rights.can_be_pinned,
    // The list is no part of the chat: what must not leave that, as in a secret one, isn't kept there.
    readLater: canSave && rights.can_be_copied,
    save: rights.can_be_forwarded,
    saveToDevice:
      canSave &&
      picture.image !== undefined &&
      // These have only a small picture of themselves.
      !picture.video &&
      !picture.document &&
      picture.stickerFileId === undefined &&
      !picture.animatedSticker &&
      !picture.videoSticker,
    saveSticker: message.stickerFileId !== undefined,
    viewStickerSet: message.stickerSetId !== undefined,
    delete: true,
  });
}

function chosen(actions: Partial<Record<MessageAction, boolean | undefined>>): MessageAction[] {
  return (Object.keys(actions) as MessageAction[]).filter((action) => actions[action]);
}
