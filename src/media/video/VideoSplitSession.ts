import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";

/** How a video can be shown. */
export type VideoDisplayMode = "fullscreen" | "pictureInPicture" | "split";

/** A chat's video that plays, wherever it is shown. */
export interface VideoSplitSession {
  readonly chatId: number;
  readonly messageId: number;
  readonly video: TdFileRef;
  readonly thumbnail?: TdFileRef;
  /** In pixels of the picture. */
  readonly width?: number;
  readonly height?: number;
  /** In seconds, as the message tells it: not every file does. */
  readonly duration?: number;
  readonly startMuted?: boolean;
  /** It begins at its start however often it is opened. */
  readonly isFleeting?: boolean;
  /** The message, if it vanishes once it was seen. */
  readonly vanishing?: ChatMessage;
}

/** Width by height of the picture; that of a television when it isn't known. */
export function aspectOf({ width = 0, height = 0 }: VideoSplitSession): number {
  return width >= 1 && height >= 1 ? width / height : 16 / 9;
}
