import type { ComponentType } from "react";
import type { ContentProps } from "./ContentProps.ts";
import { DiceContent } from "./media/DiceContent.tsx";
import { ImageContent } from "./media/ImageContent.tsx";
import { StickerContent } from "./media/StickerContent.tsx";
import { VideoContent } from "./media/VideoContent.tsx";
import type { MessageKind } from "./messageKind.ts";
import { TextContent } from "./TextContent.tsx";

/**
 * The view of each kind of message. A view that isn't a text bubble puts `ReplyAbove` and `FloatingMeta`
 * around itself.
 */
export const contentViews: Readonly<Record<MessageKind, ComponentType<ContentProps>>> = {
  call: TextContent,
  animatedSticker: StickerContent,
  videoSticker: StickerContent,
  dice: DiceContent,
  video: VideoContent,
  sticker: StickerContent,
  image: ImageContent,
  music: TextContent,
  location: TextContent,
  voice: TextContent,
  checklist: TextContent,
  document: TextContent,
  text: TextContent,
};
