import type { TdFileRef } from "./TdFileRef.ts";

export interface MessageDocument {
  readonly fileName: string;
  /** Bytes. */
  readonly size: number;
  readonly file?: TdFileRef;
  /** Whether the file was complete on this device when the message was parsed. */
  readonly isDownloaded: boolean;
}

export interface MessageMusic {
  readonly title: string;
  readonly performer?: string;
  readonly cover?: TdFileRef;
  readonly file?: TdFileRef;
  /** Seconds. */
  readonly duration: number;
}

export interface MessageVoice {
  readonly file?: TdFileRef;
  /** Seconds. */
  readonly duration: number;
}

export interface MessageLocation {
  readonly latitude: number;
  readonly longitude: number;
  /** Title and address belong to venues only. */
  readonly title?: string;
  readonly address?: string;
}

/** The media part of a message's content or of a link preview. */
export interface MediaAttachment {
  /** The picture to show: a photo, a still sticker, or the preview of a video, animation or document. */
  readonly image?: TdFileRef;
  readonly imageWidth?: number;
  readonly imageHeight?: number;
  readonly document?: MessageDocument;
  readonly music?: MessageMusic;
  /** The gzip-compressed vector animation of a sticker. */
  readonly animatedSticker?: TdFileRef;
  readonly videoSticker?: TdFileRef;
  /** The file of a video or animation. */
  readonly video?: TdFileRef;
  /** Seconds. */
  readonly videoDuration?: number;
  readonly stickerFileId?: number;
  readonly stickerSetId?: bigint;
  readonly isAnimatedEmoji: boolean;
}

export const noMedia: MediaAttachment = Object.freeze({ isAnimatedEmoji: false });
