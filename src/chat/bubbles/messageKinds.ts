/*
 * Holds one table that says for each kind of message how it is recognised, which view draws it,
 * about how high it will be and whether it is pressable. `messageKind` walks the table from the
 * top and takes the first entry that fits, so the order of the entries is part of the logic. The
 * height functions work from the message and the row's width without drawing, and expect a message
 * of their own kind.
 */
import type { ComponentType } from "react";
import { ChatMessage, type MessageCards } from "../../records/ChatMessage.ts";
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
import { mediaSize } from "./mediaSizes.ts";
import { TextContent } from "./TextContent.tsx";

/**
 * The table is a `Record` over this union, so a new kind, or a new key of `MessageCards`, doesn't
 * compile until it has an entry.
 */
export type MessageKind =
  | keyof MessageCards
  | "call"
  | "animatedSticker"
  | "videoSticker"
  | "dice"
  | "video"
  | "document"
  | "sticker"
  | "image"
  | "music"
  | "text";

interface KindOfMessage {
  readonly fits: (message: ChatMessage) => boolean;
  /** A view that isn't a text bubble puts `OriginAbove` and `FloatingMeta` around itself. */
  readonly View: ComponentType<ContentProps>;
  /** About how high the view is, until it was drawn. */
  readonly height: number | ((message: ChatMessage, rowWidth: number, showsSenders: boolean) => number);
  /** It does one thing when it is tapped. An answer to a poll is chosen, not pressed by the way. */
  readonly isPressable: boolean;
}

/**
 * Only undefined counts as absent: null, 0 or an empty string would count as present.
 */
const has = (part: keyof ChatMessage) => (message: ChatMessage) => message[part] !== undefined;

/** The first that fits counts: the picture of a document is only its preview. */
export const messageKinds: Readonly<Record<MessageKind, KindOfMessage>> = {
  call: { fits: ({ isCall }) => isCall, View: CallContent, height: 78, isPressable: true },
  animatedSticker: { fits: has("animatedSticker"), View: StickerContent, height: 180, isPressable: true },
  videoSticker: { fits: has("videoSticker"), View: StickerContent, height: 180, isPressable: true },
  dice: { fits: ChatMessage.isDice, View: DiceContent, height: 94, isPressable: false },
  video: { fits: has("video"), View: VideoContent, height: pictureHeight, isPressable: true },
  document: { fits: has("document"), View: FileContent, height: 78, isPressable: true },
  sticker: { fits: isStillSticker, View: StickerContent, height: 94, isPressable: true },
  image: { fits: has("image"), View: ImageContent, height: pictureHeight, isPressable: true },
  music: { fits: has("music"), View: MusicContent, height: 78, isPressable: true },
  location: { fits: has("location"), View: LocationContent, height: 200, isPressable: true },
  voice: { fits: has("voice"), View: VoiceContent, height: 78, isPressable: true },
  checklist: { fits: has("checklist"), View: ChecklistContent, height: checklistHeight, isPressable: false },
  poll: { fits: has("poll"), View: PollContent, height: pollHeight, isPressable: false },
  contact: { fits: has("contact"), View: ContactContent, height: 140, isPressable: false },
  text: { fits: () => true, View: TextContent, height: textHeight, isPressable: false },
};

/**
 * String keys keep the order in which they were written, which makes the table's order the
 * priority. Sorted by name, `text` would come before `video` and `voice` and take their messages.
 */
const kinds = Object.keys(messageKinds) as MessageKind[];

/**
 * The assertion holds because `text` fits everything; that entry has to stay, and stay last.
 */
export function messageKind(message: ChatMessage): MessageKind {
  return kinds.find((kind) => messageKinds[kind].fits(message))!;
}

/**
 * Both parts are needed: an id without an image falls through to the later kinds.
 */
function isStillSticker({ stickerFileId, image }: ChatMessage): boolean {
  return stickerFileId !== undefined && image !== undefined;
}

/** Of what is longer, only the beginning may be drawn. */
const mostLines = 60;

/**
 * A photo of 4000 × 1000 in a row of 400 is 72 high, so this gives 88.
 */
function pictureHeight(message: ChatMessage, rowWidth: number): number {
  return mediaSize(message, rowWidth).height + 16;
}

/**
 * The assertion relies on the message having passed `fits` of this entry. Three tasks give 94 + 84
 * = 178; from 60 tasks on it stays at 1774.
 */
function checklistHeight({ checklist }: ChatMessage): number {
  return 94 + 28 * Math.min(mostLines, checklist!.tasks.length);
}

/**
 * Needs a message with a poll. Four options give 110 + 148 = 258, and more than 60 add nothing.
 */
function pollHeight({ poll }: ChatMessage): number {
  return 110 + 37 * Math.min(mostLines, poll!.options.length);
}

/**
 * In a row of 400, 70 characters without a break take 3 lines, so 30 + 60 = 90. A reply makes it
 * 132, and a shown sender on an incoming message 150.
 */
function textHeight(message: ChatMessage, rowWidth: number, showsSenders: boolean): number {
  // A row of 400 gives 208 / 7.5, so 27 characters. The minimum of 10 also keeps `linesOf` from
  // dividing by zero in a row without width.
  const charactersPerLine = Math.max(10, Math.floor((rowWidth * 0.52) / 7.5));
  const lines = linesOf(message.text.trim(), charactersPerLine);
  // Entities without `rows` count as none. The sum below caps these at 60, but not the pictures.
  const rows = message.textEntities.flatMap(({ rows = [] }) => rows).length;
  const pictures = message.textEntities.filter(({ picture }) => picture).length;
  const sender = showsSenders && !message.isOutgoing ? 18 : 0;
  const reply = ChatMessage.isReply(message) ? 42 : 0;
  return sender + reply + 30 + 20 * lines + 12 * Math.min(mostLines, rows) + 250 * pictures;
}

/**
 * An empty text still counts as one line, since splitting it gives one empty piece.
 */
function linesOf(text: string, charactersPerLine: number): number {
  let lines = 0;
  // The limit of the split drops what follows the first 60 lines, and a blank line counts as one.
  for (const line of text.split("\n", mostLines))
    lines += Math.max(1, Math.ceil(line.length / charactersPerLine));
  // Capped again because wrapping can exceed the limit: a single line of 5000 characters at 27
  // each would be 186.
  return Math.min(mostLines, lines);
}
