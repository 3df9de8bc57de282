import { type CSSProperties, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { ProgressRing } from "../controls/ProgressRing.tsx";
import { miniThumbAddress } from "./miniThumbAddress.ts";
import styles from "./TDImage.module.css";
import { useDownloadProgress } from "./useDownloadProgress.ts";
import { useFileAddress } from "./useFileAddress.ts";
import { useLoadedPicture } from "./useLoadedPicture.ts";

interface TDImageProps {
  image?: TdFileRef;
  cornerRadius?: number;
  fit?: "cover" | "contain";
  showProgress?: boolean;
  /** What the picture shows, for screen readers; without it they pass it over. */
  label?: string;
  className?: string;
  style?: CSSProperties;
}

/** A picture from TDLib in the best version that is here: the file, its preview, or the tiny one it came with. */
export function TDImage(props: TDImageProps) {
  const {
    image,
    cornerRadius = 0,
    fit = "cover",
    showProgress = false,
    label = "",
    className,
    style,
  } = props;
  const preview = image?.thumbnail?.id === image?.id ? undefined : image?.thumbnail?.id;
  const place = useRef<HTMLSpanElement>(null);
  const full = useFileAddress(image?.id, { place });
  const small = useFileAddress(preview, { place, isSmall: true });
  const loaded = useLoadedPicture(versionsOf(image), [full, small]);
  const progress = useDownloadProgress(showProgress ? image?.id : undefined);
  const picture = loaded ?? miniThumbAddress(image);
  const isFull = loaded !== undefined && loaded === full;
  return (
    <span
      ref={place}
      className={classNames(styles.image, picture !== undefined && styles.filled, className)}
      style={{ borderRadius: cornerRadius, ...style }}
    >
      {picture !== undefined && (
        <img
          key={picture}
          className={styles.picture}
          style={{ objectFit: fit }}
          src={picture}
          decoding="sync"
          alt={label}
          draggable={false}
        />
      )}
      {!isFull && progress?.isActive && <DownloadMark fraction={progress.fraction} />}
    </span>
  );
}

/** The files of a picture and of all that may stand for it. */
const versionsOf = (image: TdFileRef | undefined): number[] =>
  image ? [image.id, ...versionsOf(image.thumbnail)] : [];

function DownloadMark({ fraction }: { fraction: number | undefined }) {
  const isKnown = fraction !== undefined && fraction > 0 && fraction < 1;
  return (
    <span className={styles.progress}>
      <ProgressRing
        fraction={isKnown ? fraction : undefined}
        size={46}
        stroke={3}
        color="#fff"
        trackColor="rgb(255 255 255 / 0.24)"
      />
      {isKnown && <span>{Math.round(Math.min(99, Math.max(1, fraction * 100)))}%</span>}
    </span>
  );
}
