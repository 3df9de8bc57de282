import { useLayoutEffect, useRef, useState } from "react";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useFileAddress } from "../../components/pictures/useFileAddress.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { AnimatedStickerView } from "../vector/AnimatedStickerView.tsx";
import type { CustomEmojiSticker } from "./CustomEmojiSticker.ts";
import styles from "./CustomEmojiView.module.css";
import { useCustomEmoji } from "./useCustomEmoji.ts";

/** Motion can't be made out in smaller ones. */
const smallestMoving = 28;

interface CustomEmojiViewProps {
  customEmojiId: bigint;
  /** The side of its square; without it the emoji fills its place. */
  size?: number;
  /** For those that are drawn in one colour; that of the text around it when absent. */
  tint?: string;
}

/** A custom emoji: an empty square until it is known. */
export function CustomEmojiView({ customEmojiId, size, tint }: CustomEmojiViewProps) {
  const emoji = useCustomEmoji(customEmojiId);
  const square = useRef<HTMLSpanElement>(null);
  const [isSmall, setIsSmall] = useState(true);
  useLayoutEffect(() => {
    setIsSmall((size ?? square.current!.clientWidth) < smallestMoving);
  }, [size]);
  return (
    <span ref={square} className={styles.square} style={{ width: size, height: size, color: tint }}>
      {emoji && <Picture emoji={emoji} isSmall={isSmall} />}
    </span>
  );
}

function Picture({ emoji, isSmall }: { emoji: CustomEmojiSticker; isSmall: boolean }) {
  const { sticker, thumbnail, isTgs, isWebm, needsRepainting } = emoji;
  if (isTgs && sticker && !(isSmall && thumbnail)) {
    return (
      <AnimatedStickerView
        file={sticker}
        fallback={thumbnail}
        frameRate={isSmall ? 0 : undefined}
        isTinted={needsRepainting}
      />
    );
  }
  const still = isWebm || isTgs ? (thumbnail ?? sticker) : (sticker ?? thumbnail);
  if (!still) return null;
  return needsRepainting ? (
    <TintedPicture image={still} />
  ) : (
    <TDImage image={still} fit="contain" style={{ background: "none" }} />
  );
}

function TintedPicture({ image }: { image: TdFileRef }) {
  const address = useFileAddress(image.id);
  return address && <span className={styles.tinted} style={{ maskImage: `url("${address}")` }} />;
}
