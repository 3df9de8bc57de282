import type { Size } from "../../../../base/logicalPixels.ts";

/** What is to be made of a picture. */
export interface PhotoOrder {
  /** An address or the picture itself. */
  readonly source: string | Blob;
  /** The longer side has at most so many pixels. */
  readonly longestSide?: number;
  /** It goes out as a file: as large as it is, and none of its lines blurred. */
  readonly isFile?: boolean;
  /** Of a JPEG, from 0 to 1. */
  readonly quality: number;
  /** A picture that Telegram takes as it is isn't drawn anew. */
  readonly keepsOriginal?: boolean;
}

export interface PhotoResult {
  /** Absent when the original is good as it is. */
  readonly drawn?: Blob;
  readonly width: number;
  readonly height: number;
  /** How large it was. */
  readonly whole: Size;
}

/** `isHere` tells that there is a file, and that no picture can be made of it. */
export type PhotoAnswer = PhotoResult | { readonly error: string; readonly isHere: boolean };
