import type { PictureEdits } from "../../../imageEditor/PictureEdits.ts";
import type { MediaSendItem, MediaSendQuality } from "../records/MediaSendResult.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";

/** What the user began, by kind, until it is sent. */
export interface FormContents {
  /** The text in the input field, until Telegram has it as a draft. */
  readonly message: KeptMessage;
  /** Which message it answers. */
  readonly answer: KeptAnswer;
  /** The new text of a message. */
  readonly edit: KeptEdit;
  readonly poll: ListContent;
  readonly checklist: ListContent;
  /** Files may be picked while others still wait. */
  readonly media: readonly MediaContent[];
  /** Spoken, and interrupted before it was sent. */
  readonly voices: readonly VoiceContent[];
  /** Paths of what goes with a post or a comment. */
  readonly pictures: readonly string[];
  /** To a post or another comment, or to a story. */
  readonly comment: CommentContent;
  /** For one of the user's channels. */
  readonly post: PostContent;
  /** When something is to be sent, in milliseconds. */
  readonly sendDate: { readonly time: number };
  /** Where the user is, or wants to meet. */
  readonly point: { readonly latitude: number; readonly longitude: number };
}

export interface KeptMessage {
  readonly text: ComposedText;
  /** What Telegram may have of it, and nothing newer. */
  readonly earlier: readonly string[];
  /** Telegram has exactly this. */
  readonly isTold?: boolean;
}

export interface KeptAnswer {
  readonly messageId: number;
  /** Whose name was put into the text with it. */
  readonly mentionedId?: number;
}

export interface CommentContent extends ComposedText {
  /** The comment that it answers, if it isn't what the thread is about. */
  readonly answered?: AnsweredComment;
}

export interface AnsweredComment {
  readonly id: number;
  readonly senderId?: number;
}

export interface PostContent extends ComposedText {
  /** The channel that the user chose. */
  readonly channelId?: number;
  /** Nobody is told of it. */
  readonly isSilent?: boolean;
}

interface KeptEdit {
  readonly text: ComposedText;
  /** Where the message stands in a forum. */
  readonly topicId?: number;
  /** When the user wrote it. */
  readonly time: number;
  readonly begun?: EditBeginning;
}

/** What a message said as the user began to change it, and when that was, in seconds by Telegram's clock. */
export interface EditBeginning {
  readonly text: string;
  readonly time: number;
}

/** Those that belong to the chat itself, and not to one of its messages. */
export const formsOfChat = ["poll", "checklist", "media", "voices"] as const;

export interface ListContent {
  readonly heading: string;
  readonly entries: readonly string[];
}

export interface VoiceContent {
  readonly path: string;
  /** In whole seconds. */
  readonly duration: number;
  readonly waveform: string;
}

/** Picked files on the sheet from which they are sent. */
export interface MediaContent {
  readonly id: string;
  readonly items: readonly (MediaSendItem & { readonly size: number })[];
  readonly caption: string;
  readonly sendAsFile: boolean;
  readonly quality: MediaSendQuality;
  /** It was recorded for this chat, and can't be picked again. */
  readonly isFilm?: boolean;
  /** What was being done to the picture at this index of the items. */
  readonly drawing?: { readonly index: number; readonly edits: PictureEdits };
}
