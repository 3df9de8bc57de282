import { useRef } from "react";
import { Choices } from "../../components/controls/Choices.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { ownBrandColor } from "../../theme/appearanceValues.ts";
import { type Argb, cssColor } from "../../theme/colors/argb.ts";
import { readable } from "../../theme/colors/contrast.ts";
import { white } from "../../theme/colors/grounds.ts";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";
import styles from "./BrandSwatches.module.css";

const colors: readonly Argb[] = [
  0xff0099ff, 0xff2dc100, 0xff00c4b3, 0xff4a6cf7, 0xff8e7bff, 0xffff5e7d, 0xfffa5151, 0xffff9500, 0xffffcc00,
  0xff9acd32, 0xff00a884, 0xff32ade6, 0xff5e5ce6, 0xffaf52de, 0xffff2d55, 0xff8e8e93,
];

/** The second tap of a double click comes within this time, in milliseconds. */
const doubleClick = 500;

/** The colour of the user's own messages and of everything that can be pressed. Another tap takes a choice back. */
export function BrandSwatches() {
  const { l10n } = useL10n();
  const theme = useThemeController();
  const chosen = useTheme((model) => model.brandColor);
  const tappedAt = useRef(Number.NEGATIVE_INFINITY);
  const tap = (color: Argb) => {
    const isDouble = performance.now() - tappedAt.current < doubleClick;
    tappedAt.current = performance.now();
    if (color !== chosen) theme.brandColor = color;
    else if (!isDouble) theme.brandColor = ownBrandColor;
  };
  return (
    <Choices role="radiogroup" aria-label={l10n("appearanceColor")} className={styles.swatches}>
      {colors.map((color, index) => (
        <Pressable
          key={color}
          className={styles.swatch}
          style={{ color: cssColor(color) }}
          role="radio"
          aria-checked={color === chosen}
          label={`${l10n("appearanceColor")} ${index + 1}`}
          onTap={() => tap(color)}
        >
          {color === chosen && <AppIcon icon="check" size={18} color={cssColor(readable(white, color))} />}
        </Pressable>
      ))}
    </Choices>
  );
}
