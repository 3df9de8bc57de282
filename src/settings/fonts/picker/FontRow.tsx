/*
 * Draws one row of the picker: the names in the font itself where that is possible, then status,
 * check mark, progress and divider. It only shows what it is given and reports a tap.
 */
import { classNames } from "../../../base/classNames.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { TapTarget } from "../../../components/rows/TapTarget.tsx";
import { InsetDivider } from "../../../components/settings/InsetDivider.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import text from "../../../theme/text.module.css";
import type { FontOption } from "./FontOption.ts";
import styles from "./FontRow.module.css";
import { usePreviewFont } from "./usePreviewFont.ts";

/**
 * The list is told this height for its rows and doesn't learn it from them, so a change to the
 * row's styles has to keep to it.
 */
export const fontRowHeight = 64;

interface FontRowProps {
  option: FontOption;
  isChosen: boolean;
  isFirst: boolean;
  isLoading: boolean;
  /** Of what is loaded, when it is known. */
  fraction?: number;
  onTap: () => void;
}

export function FontRow({ option, isChosen, isFirst, isLoading, fraction, onTap }: FontRowProps) {
  const { l10n } = useL10n();
  // Otherwise scrolling through the catalogue would fetch one font after another. An option with
  // isHere false is therefore drawn without its own font, unless it is the chosen one.
  const fontFamily = usePreviewFont(option.isHere || isChosen ? option.font : undefined);
  // The bar's width is the fraction in percent, so 0.4 gives 40%. Without a known fraction no
  // width is set and a class takes over.
  return (
    <TapTarget className={styles.row} onTap={onTap}>
      {option.leading}
      <span className={text.lines} style={option.font ? { fontFamily } : undefined}>
        <span className={classNames(styles.title, text.oneLine, text.bodyLarge)}>{l10n(option.title)}</span>
        <span className={classNames(styles.detail, text.oneLine, text.footnote)}>{option.detail}</span>
      </span>
      {option.status && (
        <span className={classNames(styles.status, text.footnote)}>{l10n(option.status)}</span>
      )}
      {isChosen && <AppIcon icon="check" size={18} color="var(--brand)" />}
      {isLoading && (
        <span
          className={classNames(styles.progress, fraction === undefined && styles.unknown)}
          style={{ width: fraction === undefined ? undefined : `${fraction * 100}%` }}
        />
      )}
      {!isFirst && (
        <div className={styles.divider}>
          <InsetDivider inset={option.leading ? 58 : 16} />
        </div>
      )}
    </TapTarget>
  );
}
