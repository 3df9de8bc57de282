import type { TextEntityInput } from "./TextEntityInput.ts";

export type ComposerLocalMediaKind = "photo" | "video" | "animation" | "document";

export type MediaSendQuality = "compressed" | "original";

export interface MediaSendItem {
  readonly path: string;
  readonly kind: ComposerLocalMediaKind;
  /** The path of the copy that the user edited. */
  readonly editedPath?: string;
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
