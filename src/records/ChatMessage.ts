import { emptyList } from "../base/emptyList.ts";
import { sameData } from "../base/sameData.ts";
import { isLastingRefusal } from "../l10n/refusalText.ts";
import type { MemberRole } from "./MemberRole.ts";
import type { MessageButton, ReplyKeyboardMarkup } from "./MessageButton.ts";
import type { MessageChecklist } from "./MessageChecklist.ts";
import type { MessageContact } from "./MessageContact.ts";
import type { MessageLinkPreview } from "./MessageLinkPreview.ts";
import type { MediaAttachment, MessageLocation, MessageVoice } from "./MessageMedia.ts";
import type { MessagePoll } from "./MessagePoll.ts";
import type { MessageQuote } from "./MessageQuote.ts";
import type { MessageReaction } from "./MessageReaction.ts";
import type { CustomEmojiEntity, MessageTextEntity } from "./MessageTextEntity.ts";
import type { TdFileRef } from "./TdFileRef.ts";

/** What a message is besides words and media. Each field is a kind of its own, with a view in `messageKinds`. */
export interface MessageCards {
  readonly location?: MessageLocation;
  readonly voice?: MessageVoice;
  readonly checklist?: MessageChecklist;
  readonly poll?: MessagePoll;
  readonly contact?: MessageContact;
}

/** What comes from the content: an edit replaces all of it. */
export interface ContentFields extends MediaAttachment, MessageCards {
  /** TDLib's name, such as "messagePhoto". */
  readonly contentType?: string;
  /** What to show: the text or caption without the signs of markdown, a stand-in or a service sentence. */
  readonly text: string;
  /** Formatting of `text`, and the tables and formulas in it. */
  readonly textEntities: readonly MessageTextEntity[];
  /** The text or caption as it was sent, for editing and copying; empty when the message has none. */
  readonly sourceText: string;
  readonly sourceEntities: readonly MessageTextEntity[];
  /** `text` only names the content ("[Image]"): there is no caption to show. */
  readonly isPlaceholder: boolean;
  /** A post of which Telegram has sent only the beginning. */
  readonly isPart?: boolean;
  readonly customEmoji: readonly CustomEmojiEntity[];
  readonly linkPreview?: MessageLinkPreview;
  /** Its picture stays covered until somebody wants to see it. */
  readonly hasSpoiler?: boolean;
  /** It ends soon after somebody opened it: it is shown nowhere but in a viewer of its own. */
  readonly isVanishing?: boolean;
  readonly diceEmoji?: string;
  readonly diceValue?: number;

  readonly isCall: boolean;
  readonly callIsVideo: boolean;
  readonly callDiscardReason?: string;
  /** Seconds. */
  readonly callDuration: number;

  readonly isService: boolean;
  /** The users whom a service message is about. */
  readonly serviceUserIds: readonly number[];
  /** The basic group that this one was before. It keeps a chat of its own, with what was written there. */
  readonly formerGroupId?: number;
  /** The supergroup in which a basic group goes on. */
  readonly laterGroupId?: number;
}

/**
 * One message, as every view shows it. A change makes a new record, `{ ...message, isEdited: true }`, so
 * that a row whose record is still the same object needn't be drawn again.
 */
export interface ChatMessage extends ContentFields {
  readonly id: number;
  readonly isOutgoing: boolean;
  /** Unix time, seconds. */
  readonly date: number;
  readonly chatId?: number;
  /** The topic of a forum that it stands in. */
  readonly topicId?: number;
  /** It vanishes when it is closed, not after some time. */
  readonly isSeenOnce?: boolean;
  /** It vanishes so many seconds after it was opened. */
  readonly secondsOpen?: number;
  /** For everybody in its chat, or at least for the user. */
  readonly isPinned?: boolean;
  /** Its sender doesn't want it to leave the chat. */
  readonly isProtected?: boolean;

  /** A user, or a chat when below 0. */
  readonly senderId?: number;
  readonly senderName?: string;
  readonly senderPhoto?: TdFileRef;
  readonly senderRole?: MemberRole;
  readonly senderTitle?: string;
  /** The bot that its sender had it from. */
  readonly viaBotId?: number;
  readonly senderIsPremium: boolean;
  /** -1 for none. */
  readonly senderAccentColorId: number;
  /** 0 for none. */
  readonly senderEmojiStatusId: bigint;

  /** 0 for none. */
  readonly mediaAlbumId: bigint;
  readonly replyToMessageId?: number;
  /** Set when the message answers one of another chat. */
  readonly replyToChatId?: number;
  readonly replyToDate?: number;
  readonly replyToSenderName?: string;
  readonly replyToText?: string;
  /** What the answer itself tells of what it answers. */
  readonly replyToQuote?: MessageQuote;
  /** What the message answers is gone. */
  readonly replyToIsDeleted?: boolean;
  readonly forwardSenderName?: string;
  readonly forwardFromUserId?: number;
  readonly forwardFromChatId?: number;
  /** Who wrote it in the name of that chat. */
  readonly forwardSignature?: string;

  readonly translationText?: string;
  readonly translationEntities: readonly MessageTextEntity[];
  readonly translationLanguageCode?: string;
  readonly isTranslating: boolean;

  readonly buttonRows: readonly (readonly MessageButton[])[];
  readonly replyKeyboard?: ReplyKeyboardMarkup;
  readonly removesReplyKeyboard: boolean;

  readonly isEdited: boolean;
  /** Its new text is shown, but Telegram doesn't have it yet. */
  readonly isEditUnderWay?: boolean;
  /** False says nothing: today's TDLib tells it only when asked, with `getMessageProperties`. */
  readonly canBeEdited: boolean;
  readonly isSending: boolean;
  readonly isFailed: boolean;
  /** Why a failed message wasn't sent, in Telegram's words. */
  readonly failureReason?: string;
  /** From 0 to 1, while the message is being sent. */
  readonly uploadProgress?: number;

  readonly hasCommentThread: boolean;
  readonly commentCount: number;
  readonly lastCommentMessageId?: number;
  readonly viewCount: number;
  readonly reactions: readonly MessageReaction[];
}

const captionTypes = new Set([
  "messagePhoto",
  "messageVideo",
  "messageDocument",
  "messageAnimation",
  "messageAudio",
  "messageVoiceNote",
]);

const isForwarded = ({ forwardFromUserId, forwardFromChatId, forwardSenderName }: ChatMessage) =>
  [forwardFromUserId, forwardFromChatId, forwardSenderName].some((origin) => origin !== undefined);

type ShownText = Pick<ChatMessage, "text" | "textEntities">;

/** More is known of a picture when it was loaded, but it is the same. */
const asSaid = ({ picture, ...entity }: MessageTextEntity) => ({ ...entity, pictureId: picture?.image?.id });

export const ChatMessage = {
  /** The user or chat that it was forwarded from; undefined when that is hidden, or nobody. */
  originId: ({
    forwardFromUserId,
    forwardFromChatId,
  }: Pick<ChatMessage, "forwardFromChatId" | "forwardFromUserId">): number | undefined =>
    forwardFromUserId ?? forwardFromChatId,

  /** A message made by hand; whatever isn't given takes its neutral value. */
  create(fields: Pick<ChatMessage, "id"> & Partial<ChatMessage>): ChatMessage {
    return {
      isOutgoing: false,
      text: "",
      date: 0,
      sourceText: fields.text ?? "",
      sourceEntities: fields.textEntities ?? emptyList,
      isPlaceholder: false,
      isService: false,
      isCall: false,
      callIsVideo: false,
      callDuration: 0,
      senderIsPremium: false,
      senderAccentColorId: -1,
      senderEmojiStatusId: 0n,
      mediaAlbumId: 0n,
      isAnimatedEmoji: false,
      serviceUserIds: emptyList,
      customEmoji: emptyList,
      textEntities: emptyList,
      translationEntities: emptyList,
      isTranslating: false,
      buttonRows: emptyList,
      removesReplyKeyboard: false,
      isEdited: false,
      canBeEdited: false,
      isSending: false,
      isFailed: false,
      hasCommentThread: false,
      commentCount: 0,
      viewCount: 0,
      reactions: emptyList,
      ...fields,
    };
  },

  /** Also when a part was covered since, or a link leads elsewhere, a text is another one. */
  saysTheSame: (one: ShownText, other: ShownText): boolean =>
    one.text === other.text && sameData(one.textEntities.map(asSaid), other.textEntities.map(asSaid)),

  /** Telegram has it. What is on its way, or was refused, isn't in the chat's history. */
  isSent: ({ isSending, isFailed }: ChatMessage): boolean => !isSending && !isFailed,

  /** It wasn't sent, and another attempt may go better. TDLib forgets which message it had forwarded. */
  canRetry: (message: ChatMessage): boolean =>
    message.isFailed && !isLastingRefusal(message.failureReason ?? "") && !isForwarded(message),

  isReply: ({ replyToMessageId, replyToQuote }: ChatMessage): boolean =>
    replyToMessageId !== undefined || replyToQuote !== undefined,

  isPlainText: (message: ChatMessage): boolean => message.contentType === "messageText",

  isPhoto: (message: ChatMessage): boolean => message.contentType === "messagePhoto",

  /** Somebody was taken out of a group, and didn't leave by themselves. */
  isRemoval: ({ contentType, senderId, serviceUserIds }: ChatMessage): boolean =>
    contentType === "messageChatDeleteMember" && senderId !== undefined && senderId !== serviceUserIds[0],

  isDice: (message: ChatMessage): boolean => message.contentType === "messageDice" && !!message.diceEmoji,

  isAlbumVisualMedia: (message: ChatMessage): boolean =>
    message.image !== undefined &&
    (message.contentType === "messagePhoto" || message.contentType === "messageVideo"),

  isAlbumFileMedia: (message: ChatMessage): boolean =>
    message.document !== undefined ||
    message.music !== undefined ||
    message.contentType === "messageDocument" ||
    message.contentType === "messageAudio",

  isAlbumMedia: (message: ChatMessage): boolean =>
    ChatMessage.isAlbumVisualMedia(message) || ChatMessage.isAlbumFileMedia(message),

  supportsCaptionEdit: (message: ChatMessage): boolean =>
    captionTypes.has(message.contentType ?? "") || ChatMessage.isAlbumMedia(message),

  canEditInComposer: (message: ChatMessage): boolean =>
    (message.canBeEdited || message.isOutgoing) &&
    (ChatMessage.isPlainText(message) || ChatMessage.supportsCaptionEdit(message)),

  /** The text that the composer loads to edit the message; `sourceEntities` are its formatting. */
  editableComposerText(message: ChatMessage): string {
    if (ChatMessage.isPlainText(message)) return message.sourceText;
    if (!ChatMessage.supportsCaptionEdit(message)) return message.text;
    return message.isPlaceholder || message.sourceText.trim() === "" ? "" : message.sourceText;
  },
};
