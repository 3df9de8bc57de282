/*
 * Draws a sticker by the first form that the message has: vector, then video, then still picture,
 * and last an emoji from its text. The still picture is also handed to the moving forms as a
 * fallback.
 */
import { useState } from "react";
import { TDImage } from "../components/pictures/TDImage.tsx";
import type { ChatMessage } from "../records/ChatMessage.ts";
import type { TdFileRef } from "../records/TdFileRef.ts";
import styles from "./stickers.module.css";
import { AnimatedStickerView } from "./vector/AnimatedStickerView.tsx";
import { VideoStickerView } from "./video/VideoStickerView.tsx";

/** What a sticker message shows, filling its place: its picture, moving if it can, or its emoji. */
export function StickerPicture({ message, frameRate }: { message: ChatMessage; frameRate?: number }) {
  const { image, animatedSticker, videoSticker } = message;
  // The key mounts a new MovingSticker for another file, so that isReady starts at false again;
  // otherwise the next sticker's still picture would stay hidden while it loads.
  if (animatedSticker)
    return (
      <MovingSticker key={animatedSticker.id} file={animatedSticker} fallback={image} frameRate={frameRate} />
    );
  if (videoSticker) return <VideoStickerView file={videoSticker} fallback={image} />;
  if (image) return <TDImage image={image} fit="contain" style={{ background: "none" }} />;
  // Takes the first pictograph in the text, "😀" from "Hi 😀😀"; without one the span stays empty.
  return <span className={styles.emoji}>{/\p{Extended_Pictographic}/u.exec(message.text)?.[0]}</span>;
}

/** A vector sticker; its still picture stands in until it moves. */
export function MovingSticker(props: { file: TdFileRef; fallback?: TdFileRef; frameRate?: number }) {
  const { file, fallback, frameRate } = props;
  const [isReady, setIsReady] = useState(false);
  return (
    <span className={styles.moving}>
      {fallback && !isReady && <TDImage image={fallback} fit="contain" style={{ background: "none" }} />}
      <AnimatedStickerView
        file={file}
        fallback={fallback}
        frameRate={frameRate}
        onReady={() => setIsReady(true)}
      />
    </span>
  );
}
