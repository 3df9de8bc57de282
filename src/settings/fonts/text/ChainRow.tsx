/*
 * Draws one row of the chosen fonts: the handle it is given, the font's name over a sample text,
 * and a button that removes it. It keeps no state of its own: the stored family becomes a readable
 * name and a CSS family, and taps go to the caller's callback.
 */
import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import { labelled } from "../../../l10n/labelled.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import { displayStoredFontFamily } from "../../../theme/fonts/fontFamilies.ts";
import text from "../../../theme/text.module.css";
import { textSample } from "../picker/samples.ts";
import { previewFamily } from "../previewFamily.ts";
import styles from "./ChainRow.module.css";

interface ChainRowProps {
  /** In stored form. */
  family: string;
  /**
   * Made by the list around the row, which does the sorting; the row only places it.
   */
  handle: ReactNode;
  /**
   * The divider is drawn above a row, so the first one goes without.
   */
  isFirst: boolean;
  onRemove: () => void;
}

/** A chosen font with its name written in it. */
export function ChainRow({ family, handle, isFirst, onRemove }: ChainRowProps) {
  const { l10n } = useL10n();
  // Also goes into the button's label, which tells apart rows that otherwise have the same one.
  const name = displayStoredFontFamily(family);
  return (
    <div className={styles.row}>
      {!isFirst && (
        <div className={styles.divider}>
          <InsetDivider inset={54} />
        </div>
      )}
      {handle}
      <span className={text.lines} style={{ fontFamily: previewFamily(family) }}>
        <span className={classNames(styles.name, text.oneLine, text.bodyLarge)}>{name}</span>
        <span aria-hidden className={classNames(styles.sample, text.oneLine, text.footnote)}>
          {textSample}
        </span>
      </span>
      <IconButton icon="trash" size={20} label={labelled(l10n("chatInfoRemove"), name)} onTap={onRemove} />
    </div>
  );
}
