import type { Size } from "../../base/logicalPixels.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { MessageLinkPreview } from "../../records/MessageLinkPreview.ts";

// Sizes follow from the message and the width of its row alone: no picture is measured.

/** A banner or a strip stays large enough to be seen and hit. */
const smallestSide = 40;

/** The widest that the bubble of a text gets in a row of this width. */
export function bubbleMaxWidth(rowWidth: number): number {
  return Math.max(1, 0.75 * rowWidth);
}

export function chatMediaMaxWidth(rowWidth: number): number {
  return Math.max(160, Math.min(0.72 * rowWidth, 340));
}

export function chatMediaMaxHeight(mediaWidth: number): number {
  return Math.min(1.25 * mediaWidth, 400);
}

/** The largest size of these proportions within the bounds; small pictures grow. */
export function fitSize(
  { width, height }: Partial<Size>,
  maxWidth: number,
  maxHeight: number,
  fallback: Size,
): Size {
  if (!width || !height || width <= 0 || height <= 0) return fallback;
  const ratio = width / height;
  return maxWidth / ratio > maxHeight
    ? { width: maxHeight * ratio, height: maxHeight }
    : { width: maxWidth, height: maxWidth / ratio };
}

/** Of a photo or video. */
export function mediaSize(message: Pick<ChatMessage, "imageWidth" | "imageHeight">, rowWidth: number): Size {
  const maxWidth = chatMediaMaxWidth(rowWidth);
  const size = fitSize(
    { width: message.imageWidth, height: message.imageHeight },
    maxWidth,
    chatMediaMaxHeight(maxWidth),
    { width: maxWidth, height: 0.72 * maxWidth },
  );
  return largeEnough(size);
}

export function largeEnough({ width, height }: Size): Size {
  return { width: Math.max(width, smallestSide), height: Math.max(height, smallestSide) };
}

/** A narrow picture stands in the middle of a bubble that has room for its caption and reactions. */
export function mediaBubbleWidth(pictureWidth: number): number {
  return Math.max(120, pictureWidth);
}

/** Whether this many reactions can lie on a picture and leave most of it to be seen. */
export function hasRoomForReactions({ width, height }: Size, count: number): boolean {
  const lines = Math.ceil((count * 58) / width);
  return lines * 30 <= height / 3;
}

export function stickerSize({ imageWidth, imageHeight }: ChatMessage): Size {
  const size = { width: imageWidth, height: imageHeight };
  return fitSize(size, 120, 120, { width: 120, height: 120 });
}

export function linkPreviewSize(preview: MessageLinkPreview, maxWidth: number): Size {
  const isLarge = preview.showLargeMedia || preview.type === "linkPreviewTypePhoto";
  const width = isLarge ? maxWidth : Math.min(maxWidth, 210);
  const size = { width: preview.imageWidth, height: preview.imageHeight };
  return fitSize(size, width, isLarge ? 180 : 120, { width, height: isLarge ? 140 : 96 });
}
