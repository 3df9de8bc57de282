/*
 * Lets the user choose one colour from a group of swatches that behaves as radio buttons. A tap
 * only moves the pending choice, and the header action finishes the page with it. Title,
 * description and the offer of a default come from the caller, so the same page can serve more
 * than one kind of colour.
 */
import type { CSSProperties } from "react";
import { classNames } from "../../base/classNames.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { HeaderAction } from "../../components/HeaderAction.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { SettingsCard } from "../../components/settings/SettingsCard.tsx";
import { SettingsPage } from "../../components/settings/SettingsPage.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useUnfinished } from "../../navigation/useUnfinished.ts";
import { type Argb, cssColor } from "../../theme/colors/argb.ts";
import { accentColors } from "../../theme/colors/nameColor.ts";
import text from "../../theme/text.module.css";
import styles from "./AccentColorPickerView.module.css";

/**
 * Can't clash with a colour, as those are numbered by their place in accentColors, from 0 up.
 */
const noColor = -1;

export function AccentColorPickerView(props: Pages["accentColorPicker"]["input"]) {
  const { title, description, allowDefault } = props;
  const { l10n } = useL10n();
  // The choice is held here until it is finished. An id that belongs to no swatch leaves all of
  // them unchecked, and saving without a tap passes that id on as it came.
  const {
    value: selected,
    change,
    finish,
  } = useUnfinished({ initial: props.selectedId, kept: props.kept, question: "discardChangesQuestion" });
  // Without a colour the swatch shows the prohibit icon, but the check takes its place once it is
  // selected. The cast is needed because CSSProperties doesn't know custom properties such as
  // --swatch.
  const swatch = (id: number, name: TextKey, color?: Argb) => (
    <Pressable
      key={id}
      className={classNames(styles.swatch, !color && styles.none)}
      style={{ "--swatch": color && cssColor(color) } as CSSProperties}
      role="radio"
      aria-checked={id === selected}
      label={l10n(name)}
      onTap={() => change(id)}
    >
      {id === selected ? <AppIcon icon="check" size={20} /> : !color && <AppIcon icon="prohibit" size={20} />}
    </Pressable>
  );
  return (
    <SettingsPage
      title={title}
      trailing={<HeaderAction label="accentColorPickerSave" onTap={() => finish(selected)} />}
    >
      <SettingsCard>
        <Choices className={styles.swatches} role="radiogroup" aria-label={l10n(title)}>
          {allowDefault && swatch(noColor, "editProfileDefault")}
          {accentColors.map(({ name, color }, id) => swatch(id, name, color))}
        </Choices>
      </SettingsCard>
      <p className={classNames(styles.description, text.footnote)}>{l10n(description)}</p>
    </SettingsPage>
  );
}
