import type { MediaSendItem, MediaSendQuality } from "./records/MediaSendResult.ts";
import type { PreparedMedia } from "./records/PreparedMedia.ts";

export interface ReadReceiptPolicy {
  /** While true, nobody learns that messages were read. */
  readonly suppressReadReceipts: boolean;
}

/** Gives the file to send in place of a picked one. Never fails. */
export type PrepareLocalMedia = (
  item: MediaSendItem,
  quality: MediaSendQuality,
  sendAsFile: boolean,
) => Promise<PreparedMedia>;

/** What a conversation uses of the rest of the program. */
export interface ChatModelServices {
  readonly ghostMode: ReadReceiptPolicy;
}
