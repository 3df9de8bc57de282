import type { ComponentType } from "react";
import type { ContentProps } from "./ContentProps.ts";
import { CallContent } from "./cards/CallContent.tsx";
import { ChecklistContent } from "./cards/ChecklistContent.tsx";
import { ContactContent } from "./cards/ContactContent.tsx";
import { FileContent } from "./cards/FileContent.tsx";
import { LocationContent } from "./cards/LocationContent.tsx";
import { MusicContent } from "./cards/MusicContent.tsx";
import { PollContent } from "./cards/PollContent.tsx";
import { VoiceContent } from "./cards/VoiceContent.tsx";
import { DiceContent } from "./media/DiceContent.tsx";
import { ImageContent } from "./media/ImageContent.tsx";
import { StickerContent } from "./media/StickerContent.tsx";
import { VideoContent } from "./media/VideoContent.tsx";
import type { MessageKind } from "./messageKind.ts";
import { TextContent } from "./TextContent.tsx";

/**
 * The view of each kind of message. A view that isn't a text bubble puts `OriginAbove` and `FloatingMeta`
 * around itself.
 */
export const contentViews: Readonly<Record<MessageKind, ComponentType<ContentProps>>> = {
  call: CallContent,
  animatedSticker: StickerContent,
  videoSticker: StickerContent,
  dice: DiceContent,
  video: VideoContent,
  sticker: StickerContent,
  image: ImageContent,
  location: LocationContent,
  checklist: ChecklistContent,
  poll: PollContent,
  contact: ContactContent,
  music: MusicContent,
  voice: VoiceContent,
  document: FileContent,
  text: TextContent,
};
