import type { Listenable } from "../../base/ChangeNotifier.ts";
import type { ComposerLocalMediaKind, MediaSendQuality } from "./records/MediaSendResult.ts";

export interface ReadReceiptPolicy {
  /** While true, nobody learns that messages were read. */
  readonly suppressReadReceipts: boolean;
}

/** Tells which texts the user doesn't want to see; notifies when its rules change. */
export interface TextBlocker extends Listenable {
  matches(text: string): boolean;
}

type PrepareLocalMedia = (
  path: string,
  kind: ComposerLocalMediaKind,
  quality: MediaSendQuality,
  sendAsFile: boolean,
) => Promise<string>;

/** What a conversation uses of the rest of the program. */
export interface ChatModelServices {
  readonly ghostMode: ReadReceiptPolicy;
  readonly keywordBlocker: TextBlocker;
  /** Gives the path of the file to send in place of a picked one. Never fails. Without it files go out as they are. */
  readonly prepareLocalMedia?: PrepareLocalMedia;
}
