/*
 * Offers the brand colours as a group of round-trip choices: a tap sets the theme's colour, and a
 * tap on the marked one returns to ownBrandColor. The mark follows the theme itself, and the time
 * of the last tap keeps a double click from undoing its own choice.
 */
import { useRef } from "react";
import { Choices } from "../../components/controls/Choices.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { ownBrandColor } from "../../theme/appearanceValues.ts";
import { type Argb, cssColor } from "../../theme/colors/argb.ts";
import { readable } from "../../theme/colors/contrast.ts";
import { white } from "../../theme/colors/grounds.ts";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";
import styles from "./BrandSwatches.module.css";

/**
 * Written as alpha, red, green, blue, so the leading ff makes them opaque. The number is also the
 * swatch's React key and must be unique.
 */
const colors: readonly (readonly [Argb, TextKey])[] = [
  [0xff0099ff, "colorBlue"],
  [0xff2dc100, "colorGreen"],
  [0xff00c4b3, "colorTurquoise"],
  [0xff4a6cf7, "colorRoyalBlue"],
  [0xff8e7bff, "colorLavender"],
  [0xffff5e7d, "colorPink"],
  [0xfffa5151, "colorRed"],
  [0xffff9500, "colorOrange"],
  [0xffffcc00, "colorYellow"],
  [0xff9acd32, "colorLime"],
  [0xff00a884, "colorEmerald"],
  [0xff32ade6, "colorSkyBlue"],
  [0xff5e5ce6, "colorIndigo"],
  [0xffaf52de, "colorPurple"],
  [0xffff2d55, "colorCrimson"],
  [0xff8e8e93, "colorGray"],
];

/** The second tap of a double click comes within this time, in milliseconds. */
const doubleClick = 500;

/** The colour of the user's own messages and of everything that can be pressed. Another tap takes a choice back. */
export function BrandSwatches() {
  const { l10n } = useL10n();
  const theme = useThemeController();
  const chosen = useTheme((model) => model.brandColor);
  // Minus infinity makes the first tap infinitely late, so it can't count as the second half of a
  // double click.
  const tappedAt = useRef(Number.NEGATIVE_INFINITY);
  const tap = (color: Argb) => {
    // Must be worked out before the time is overwritten in the next line, or the difference would
    // be about zero and each tap would look double.
    const isDouble = performance.now() - tappedAt.current < doubleClick;
    tappedAt.current = performance.now();
    // Say blue is tapped at 1000 ms and becomes the choice. A second tap at 1200 ms comes 200 ms
    // later and changes nothing; one at 2000 ms comes 800 ms after that and takes blue back.
    if (color !== chosen) theme.brandColor = color;
    else if (!isDouble) theme.brandColor = ownBrandColor;
  };
  return (
    <Choices role="radiogroup" aria-label={l10n("appearanceColor")} className={styles.swatches}>
      {colors.map(([color, name]) => (
        <Pressable
          key={color}
          className={styles.swatch}
          style={{ color: cssColor(color) }}
          role="radio"
          aria-checked={color === chosen}
          label={l10n(name)}
          onTap={() => tap(color)}
        >
          {color === chosen && <AppIcon icon="check" size={18} color={cssColor(readable(white, color))} />}
        </Pressable>
      ))}
    </Choices>
  );
}
