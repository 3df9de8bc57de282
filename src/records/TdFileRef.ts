/** A reference to a file in TDLib's store; `TdFileCenter` turns the id into a local path. */
export interface TdFileRef {
  /** 0 marks a reference that carries only a mini-thumbnail. */
  readonly id: number;
  /** The tiny JPEG inside the message, as Base64 text. */
  readonly miniThumb?: string;
  /** A smaller preview; never the same file. */
  readonly thumbnail?: TdFileRef;
  /** Of a photo that isn't here yet: the file of a version that is large enough for a message. */
  readonly mediumId?: number;
}
