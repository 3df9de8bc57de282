import { useEffect, useEffectEvent, useRef, useState } from "react";
import { prefersStillness } from "../../base/prefersStillness.ts";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useFileAddress } from "../../components/pictures/useFileAddress.ts";
import { watchOnScreen } from "../../components/watchOnScreen.ts";
import { type LifecycleState, lifecycleState, listenToLifecycle } from "../../platform/AppLifecycle.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import styles from "../stickers.module.css";
import { canDecodeVideoStickers } from "./canDecodeVideoStickers.ts";
import { StickerDecoderBudget } from "./StickerDecoderBudget.ts";

const decoders = new StickerDecoderBudget();

interface VideoStickerViewProps {
  /** A WebM video. */
  file: TdFileRef;
  /** The still picture, shown while it doesn't play. */
  fallback?: TdFileRef;
  /** It plays, or stays a still picture for good. */
  onReady?: () => void;
}

/** A video sticker, filling its place: it plays while it can be seen and few others do. */
export function VideoStickerView({ file, fallback, onReady }: VideoStickerViewProps) {
  const square = useRef<HTMLSpanElement>(null);
  const reportReady = useEffectEvent(() => onReady?.());
  const [canDecode, setCanDecode] = useState<boolean>();
  const [isOnScreen, setIsOnScreen] = useState(false);
  const [hasDecoder, setHasDecoder] = useState(false);
  const [playing, setPlaying] = useState<string>();
  const [failed, setFailed] = useState<string>();
  const address = useFileAddress(canDecode ? file.id : undefined);
  const isStill = canDecode === false || (address !== undefined && address === failed);
  const wantsDecoder = isOnScreen && address !== undefined && !isStill;

  useEffect(() => {
    let isWanted = true;
    void canDecodeVideoStickers().then((can) => isWanted && setCanDecode(can));
    return () => {
      isWanted = false;
    };
  }, []);
  useEffect(() => {
    const watch = watchOnScreen(square.current!, setIsOnScreen);
    return () => watch.dispose();
  }, []);
  useEffect(() => {
    if (!wantsDecoder) return;
    const lease = decoders.request(() => setHasDecoder(true));
    return () => {
      lease.dispose();
      setHasDecoder(false);
      setPlaying(undefined);
    };
  }, [wantsDecoder]);
  const isPlaying = playing !== undefined && playing === address;
  const isSettled = isPlaying || isStill;
  useEffect(() => {
    if (isSettled) reportReady();
  }, [isSettled]);

  return (
    <span ref={square} className={styles.layers}>
      {fallback && !isPlaying && <TDImage image={fallback} fit="contain" style={{ background: "none" }} />}
      {hasDecoder && (
        <video
          key={address}
          ref={playWhileWatched}
          className={styles.video}
          src={address}
          muted
          loop
          playsInline
          disablePictureInPicture
          onLoadedData={() => setPlaying(address)}
          onError={() => setFailed(address)}
        />
      )}
    </span>
  );
}

/** It rests while the window hasn't the focus. */
function playWhileWatched(video: HTMLVideoElement) {
  const follow = (state: LifecycleState) => {
    // What stops it before it has begun is no failure.
    if (state === "resumed" && !prefersStillness().matches) video.play().catch(() => {});
    else video.pause();
  };
  follow(lifecycleState());
  const window = listenToLifecycle(follow);
  return () => {
    window.dispose();
    // The browser keeps the decoder of a removed video until it next tidies its memory.
    video.removeAttribute("src");
    video.load();
  };
}
