/*
 * Draws a slider for one of two scales of the theme, with a title, the current percentage and a
 * small and a large sign at its ends. The slider is controlled by the theme: a movement writes the
 * new scale there, and the subscription brings it back as the value. Since the scale can resize
 * the slider under the pointer, a SteadyElement is gripped on press, surrounds each change and is
 * released when the pointer goes up.
 */
import { useEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { RowGlyph } from "../../components/settings/RowGlyph.tsx";
import { formatNumber } from "../../l10n/formats.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { useTheme, useThemeController } from "../../theme/useTheme.ts";
import styles from "./ScaleSlider.module.css";
import { SteadyElement } from "./SteadyElement.ts";

/**
 * The keys are also the names of the theme's properties that are read and written. Each range is
 * spread onto the input: 0.8 to 1.4 in steps of 0.025 gives 24 steps.
 */
const sliders = {
  fontScale: {
    title: "appearanceFontSize",
    icon: "textSize",
    range: { min: 0.8, max: 1.4, step: 0.025 },
    small: <span className={styles.smallLetter}>A</span>,
    large: <span className={styles.largeLetter}>A</span>,
  },
  interfaceScale: {
    title: "appearanceInterfaceSize",
    icon: "devices",
    range: { min: 0.66, max: 1.5, step: 0.01 },
    small: <AppIcon icon="devices" size={15} color="var(--color-secondary-label)" />,
    large: <AppIcon icon="devices" size={25} />,
  },
} as const;

/** How large texts or the whole interface are; every movement shows at once. */
export function ScaleSlider({ setting }: { setting: keyof typeof sliders }) {
  const { l10n } = useL10n();
  const theme = useThemeController();
  const scale = useTheme((model) => model[setting]);
  const { title, icon, range, small, large } = sliders[setting];
  const input = useRef<HTMLInputElement>(null);
  const steady = useRef<SteadyElement>(null);
  useEffect(() => {
    // Effects run after the input has been mounted, so the ref is filled by now.
    const keeper = new SteadyElement(input.current!);
    steady.current = keeper;
    // Wherever the finger leaves the screen.
    window.addEventListener("pointerup", keeper.release);
    // Takes the same function that was added; otherwise the window would hold on to the keeper of
    // a slider long gone.
    return () => window.removeEventListener("pointerup", keeper.release);
  }, []);
  // Serves as the visible value and as the spoken one, since a screen reader would otherwise read
  // the bare scale, such as 1.2.
  const percentage = formatNumber(scale, { style: "percent" });
  return (
    <div className={styles.slider}>
      <div className={classNames(styles.title, text.bodyLarge)}>
        <RowGlyph icon={icon} />
        <span className={styles.name}>{l10n(title)}</span>
        <span className={styles.value}>{percentage}</span>
      </div>
      <div className={styles.track}>
        {small}
        <input
          ref={input}
          type="range"
          {...range}
          value={scale}
          aria-label={l10n(title)}
          aria-valuetext={percentage}
          onPointerDown={() => steady.current?.grip()}
          onChange={(event) => {
            // Read before the callback, because React clears currentTarget once the handler is
            // over.
            const chosen = event.currentTarget.valueAsNumber;
            steady.current?.keepDuring(() => {
              theme[setting] = chosen;
            });
          }}
        />
        {large}
      </div>
    </div>
  );
}
