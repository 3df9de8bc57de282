/*
 * Lists downloaded font families with their size, date and use, each with a button to delete it.
 * Nothing is deleted here: the tap goes from the row to CachedFonts, which adds the font it
 * concerns, and on to the owner of the list. That owner then has to pass a new array for the row
 * to go.
 */
import { classNames } from "../../../base/classNames.ts";
import { twoDigits } from "../../../base/twoDigits.ts";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { useFocusHeir } from "../../../components/rows/useFocusHeir.ts";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import { labelled } from "../../../l10n/labelled.ts";
import { sizeText } from "../../../l10n/sizeText.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import styles from "./CachedFonts.module.css";
import type { CachedFont } from "./fontCache.ts";

interface CachedFontsProps {
  /**
   * Shown in the order given; names have to be unique, since they are the keys of the rows.
   */
  fonts: readonly CachedFont[];
  onDelete: (font: CachedFont) => void;
}

/** Each downloaded family; what is in use can't be deleted. */
export function CachedFonts({ fonts, onDelete }: CachedFontsProps) {
  const { l10n } = useL10n();
  if (fonts.length === 0)
    return <p className={classNames(styles.none, text.body)}>{l10n("appearanceNoDownloadedFontCache")}</p>;
  return (
    <ul className={styles.list}>
      {fonts.map((font, index) => (
        <li key={font.name}>
          {index > 0 && <InsetDivider />}
          <CachedFontRow font={font} onDelete={() => onDelete(font)} />
        </li>
      ))}
    </ul>
  );
}

/**
 * The button of a font in use keeps its place, disabled and faded. Its label joins the action with
 * the name of the font, as the icon alone would sound the same on each row.
 */
function CachedFontRow({ font, onDelete }: { font: CachedFont; onDelete: () => void }) {
  const { l10n } = useL10n();
  const row = useFocusHeir<HTMLDivElement>();
  return (
    <div ref={row} className={styles.row}>
      <span className={text.lines}>
        <span className={classNames(text.oneLine, text.bodyLarge)}>{font.name}</span>
        <span className={classNames(styles.detail, text.footnote)}>
          {sizeText(font.bytes, 2, 1)} · {dayAndTime(font.modifiedMs)}
        </span>
      </span>
      <span className={classNames(styles.use, font.isInUse && styles.inUse, text.footnote)}>
        {l10n(font.isInUse ? "appearanceFontInUse" : "appearanceFontUnused")}
      </span>
      <IconButton
        icon="trash"
        size={20}
        label={labelled(l10n("chatDelete"), font.name)}
        disabled={font.isInUse}
        style={{ opacity: font.isInUse ? 0.2 : undefined }}
        onTap={onDelete}
      />
    </div>
  );
}

/** Such as "2025-03-07 09:05". */
function dayAndTime(ms: number): string {
  // Read in the local time zone, so one moment can show different days in different places.
  const date = new Date(ms);
  // Months count from 0: March is 2, and becomes 03 after the addition.
  const day = [date.getFullYear(), twoDigits(date.getMonth() + 1), twoDigits(date.getDate())].join("-");
  return `${day} ${twoDigits(date.getHours())}:${twoDigits(date.getMinutes())}`;
}
