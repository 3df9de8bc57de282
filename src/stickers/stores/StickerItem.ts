import type { TdFileRef } from "../../records/TdFileRef.ts";

/** A sticker as the panels and pickers show and send it. */
export interface StickerItem {
  readonly fileId: number;
  readonly remoteId?: string;
  readonly width: number;
  readonly height: number;
  /** What it stands for; may be empty. */
  readonly emoji: string;
  readonly isTgs: boolean;
  readonly isWebm: boolean;
  /** The still picture; a still sticker without a smaller one is its own. */
  readonly thumbnail?: TdFileRef;
  /** 0 when it is no custom emoji. */
  readonly customEmojiId: bigint;
}
