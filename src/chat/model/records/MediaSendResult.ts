import type { TextEntityInput } from "./TextEntityInput.ts";

export type ComposerLocalMediaKind = "photo" | "video" | "animation" | "document";

export type MediaSendQuality = "compressed" | "original";

export interface MediaSendItem {
  readonly path: string;
  readonly kind: ComposerLocalMediaKind;
  /** The path of the copy that the user edited. */
  readonly editedPath?: string;
  /** Of a picture or video, so that its message needn't grow or shrink once it is ready. */
  readonly width?: number;
  readonly height?: number;
}

/** What the user confirmed in the media send sheet. */
export interface MediaSendResult {
  readonly items: readonly MediaSendItem[];
  readonly caption: string;
  /** Its formatting; without it, TDLib's own rules find links and the like. */
  readonly captionEntities?: readonly TextEntityInput[];
  readonly sendAsFile: boolean;
  readonly quality: MediaSendQuality;
}
