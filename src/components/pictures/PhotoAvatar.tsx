import { useState } from "react";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { AppTheme } from "../../theme/colors/AppTheme.ts";
import { cssColor } from "../../theme/colors/argb.ts";
import { avatarRadius } from "./AvatarClip.tsx";
import { miniThumbAddress } from "./miniThumbAddress.ts";
import styles from "./PhotoAvatar.module.css";
import { useFileAddress } from "./useFileAddress.ts";
import { useLoadedPicture } from "./useLoadedPicture.ts";

interface PhotoAvatarProps {
  /** The chat's or user's name. */
  title: string;
  photo?: TdFileRef;
  size?: number;
  isSquare?: boolean;
  isOnline?: boolean;
}

/** The picture of a user or chat, or the first letter of its name. It stands beside the name, so it isn't read out. */
export function PhotoAvatar({
  title,
  photo,
  size = 48,
  isSquare = false,
  isOnline = false,
}: PhotoAvatarProps) {
  const file = useLoadedPicture(photo ? [photo.id] : [], [useFileAddress(photo?.id, { isSmall: true })]);
  const mini = miniThumbAddress(photo);
  const [broken, setBroken] = useState<string>();
  const picture = [file, mini].find((address) => address !== undefined && address !== broken);
  return (
    <span
      className={styles.avatar}
      style={{ width: size, height: size, borderRadius: avatarRadius(size, isSquare) }}
      aria-hidden
    >
      {picture === undefined ? (
        <span
          className={styles.initial}
          style={{ background: cssColor(AppTheme.avatarColor(title)), fontSize: 0.42 * size }}
        >
          {initialOf(title)}
        </span>
      ) : (
        // Decoded within the frame: small pictures cost little, and nothing shows through meanwhile.
        <img
          key={picture}
          className={styles.picture}
          src={picture}
          decoding="sync"
          alt=""
          draggable={false}
          onError={() => setBroken(picture)}
        />
      )}
      {isOnline && <span className={styles.online} style={{ borderWidth: 0.05 * size }} />}
    </span>
  );
}

const characters = new Intl.Segmenter(undefined, { granularity: "grapheme" });

function initialOf(title: string): string {
  return characters.segment(title.trim()).containing(0)?.segment.toUpperCase() ?? "?";
}
