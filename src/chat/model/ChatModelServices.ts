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
  /** Gives the path of the file to send in place of a picked one. Never fails. */
  readonly prepareLocalMedia: PrepareLocalMedia;
}

let installed: ChatModelServices = {
  ghostMode: { suppressReadReceipts: false },
  keywordBlocker: { matches: () => false, addListener: () => ({ dispose: () => {} }) },
  prepareLocalMedia: async (path) => path,
};

export const ChatModelServices = {
  /** What a conversation uses that isn't given services of its own. */
  get shared(): ChatModelServices {
    return installed;
  },

  /** Called at the start of the program, by whoever owns the real services. */
  install(services: Partial<ChatModelServices>): void {
    installed = { ...installed, ...services };
  },
};
