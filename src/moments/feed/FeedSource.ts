import type { Listenable } from "../../base/ChangeNotifier.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";

/** A channel with its newest message, if it has any. */
export interface ChannelRow {
  readonly chatId: number;
  readonly lastMessage?: ChatMessage;
}

/** Tells which channels there are. */
export interface FeedSource extends Listenable {
  readonly channels: readonly ChannelRow[];
  /** Channels that aren't known yet have nothing newer than this second; undefined once all are known. */
  readonly knownDownTo: number | undefined;
  /** False when more can't be had at present. */
  loadMore(): Promise<boolean>;
}
