import type { ComposerLocalMediaKind } from "./MediaSendResult.ts";

/** A file as it goes out, with what the other side needs to make room for it. */
export interface PreparedMedia {
  readonly kind: ComposerLocalMediaKind;
  readonly path: string;
  readonly width?: number;
  readonly height?: number;
  /** In seconds. */
  readonly duration?: number;
  readonly thumbnail?: { readonly path: string; readonly width: number; readonly height: number };
  /** Sent as what it is, not as what its content could be shown as. */
  readonly isPlainFile?: boolean;
}
