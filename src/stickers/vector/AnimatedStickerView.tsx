import { useEffect, useEffectEvent, useRef, useState } from "react";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useFileAddress } from "../../components/pictures/useFileAddress.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import styles from "../stickers.module.css";
import { StickerCanvas } from "./StickerCanvas.ts";

const usualRate = 30;

interface AnimatedStickerViewProps {
  /** A vector animation, compressed as Telegram does it. */
  file: TdFileRef;
  /** Shown when it can't be played. */
  fallback?: TdFileRef;
  onReady?: () => void;
  /** The most pictures a second; 0 for a still one. More than usual cost much and show little. */
  frameRate?: number;
  isTinted?: boolean;
}

/** An animated vector sticker, filling its place. It moves only while it can be seen. */
export function AnimatedStickerView(props: AnimatedStickerViewProps) {
  const { file, fallback, onReady, frameRate = usualRate, isTinted } = props;
  const canvas = useRef<HTMLCanvasElement>(null);
  const reportReady = useEffectEvent(() => onReady?.());
  const address = useFileAddress(file.id);
  const [failed, setFailed] = useState<string>();
  const hasFailed = address !== undefined && address === failed;

  useEffect(() => {
    if (address === undefined || !canvas.current) return;
    const player = new StickerCanvas(canvas.current, {
      address,
      frameRate,
      isTinted,
      onReady: reportReady,
      onFailed: () => setFailed(address),
    });
    return () => player.dispose();
  }, [address, frameRate, isTinted]);

  if (!hasFailed) return <canvas key={file.id} ref={canvas} className={styles.fill} />;
  return fallback ? <TDImage image={fallback} fit="contain" style={{ background: "none" }} /> : null;
}
