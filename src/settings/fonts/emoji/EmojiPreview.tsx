/*
 * Shows the picture that belongs to a font's key, and changes to a face drawn in place once that
 * picture fails to load. Both carry the same label, so a screen reader tells no difference.
 */
import { useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import styles from "./EmojiPreview.module.css";
import { emojiPreviewOf } from "./emojiPreviewOf.ts";

/** One emoji as a font draws it. */
export function EmojiPreview({ fontKey }: { fontKey: string }) {
  const { l10n } = useL10n();
  // Nothing sets this back: once broken, a mounted preview keeps the plain face, even if it gets
  // another key.
  const [isBroken, setBroken] = useState(false);
  const label = l10n("emojiPreviewFaceWithTearsOfJoy");
  if (isBroken) return <PlainFace label={label} />;
  const { address, isMono } = emojiPreviewOf(fontKey);
  return (
    <img
      className={classNames(styles.preview, isMono && styles.mono)}
      src={address}
      alt={label}
      onError={() => setBroken(true)}
    />
  );
}

/** Stands in for a picture that can't be shown. */
function PlainFace({ label }: { label: string }) {
  // Part of the markup, so it can't fail to load as the picture did.
  return (
    <svg className={styles.preview} viewBox="0 0 100 100" role="img" aria-label={label}>
      <circle cx="50" cy="50" r="43" fill="#ffd447" />
      <g fill="none" stroke="#5a3210" strokeWidth="8" strokeLinecap="round">
        <path d="M20 41a14 9 0 0 1 28 0M52 41a14 9 0 0 1 28 0M27 57a24 17 0 0 0 46 0" />
      </g>
      <g fill="#37a8ff">
        <ellipse cx="18" cy="58" rx="9" ry="14" />
        <ellipse cx="82" cy="58" rx="9" ry="14" />
      </g>
    </svg>
  );
}
