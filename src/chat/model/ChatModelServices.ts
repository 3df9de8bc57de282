import type { Listenable } from "../../base/ChangeNotifier.ts";
import type { MediaSendItem, MediaSendQuality } from "./records/MediaSendResult.ts";
import type { PreparedMedia } from "./records/PreparedMedia.ts";

export interface ReadReceiptPolicy {
  /** While true, nobody learns that messages were read. */
  readonly suppressReadReceipts: boolean;
}

/** Tells which texts the user doesn't want to see; notifies when its rules change. */
export interface TextBlocker extends Listenable {
  matches(text: string): boolean;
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
  readonly keywordBlocker: TextBlocker;
}
