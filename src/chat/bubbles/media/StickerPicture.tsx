/*
 * Chooses one way to show a sticker: the animated file, then the video file, then the still image,
 * then an emoji from the text. Only the animated way keeps state here, to take the still image
 * away once `onReady` was called.
 */
import { useState } from "react";
import { TDImage } from "../../../components/pictures/TDImage.tsx";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { AnimatedStickerView } from "../../../stickers/vector/AnimatedStickerView.tsx";
import { VideoStickerView } from "../../../stickers/video/VideoStickerView.tsx";
import styles from "./media.module.css";

/** What a sticker shows, filling its place: its picture, moving if it can, or its emoji. */
export function StickerPicture({ message }: { message: ChatMessage }) {
  const { image, animatedSticker, videoSticker } = message;
  // The key remounts the view for another file, so `isReady` starts at false again and the new
  // still image gets its turn.
  if (animatedSticker) return <MovingSticker key={animatedSticker.id} message={message} />;
  if (videoSticker) return <VideoStickerView file={videoSticker} fallback={image} />;
  if (image) return <TDImage image={image} fit="contain" style={{ background: "none" }} />;
  // Without a pictograph in the text the match is null and the span stays empty.
  return <span className={styles.stickerEmoji}>{/\p{Extended_Pictographic}/u.exec(message.text)?.[0]}</span>;
}

/** Its still picture stands in until it moves. */
function MovingSticker({ message: { image, animatedSticker } }: { message: ChatMessage }) {
  const [isReady, setIsReady] = useState(false);
  return (
    <span className={styles.sticker}>
      {image && !isReady && <TDImage image={image} fit="contain" style={{ background: "none" }} />}
      <AnimatedStickerView file={animatedSticker!} fallback={image} onReady={() => setIsReady(true)} />
    </span>
  );
}
