/*
 * Draws the two check boxes for forwarding and keeps no state itself: each tap hands a whole new
 * pair to onChange, and the parent passes it back as options. Both handlers keep removeCaption
 * from being on without sendCopy.
 */
import { classNames } from "../../base/classNames.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./ForwardOptionSwitches.module.css";

export interface ForwardSwitches {
  readonly removeCaption: boolean;
  readonly sendCopy: boolean;
}

interface ForwardOptionSwitchesProps {
  options: ForwardSwitches;
  onChange: (options: ForwardSwitches) => void;
}

/** Captions can only be left out of a copy, so each switch may take the other with it. */
export function ForwardOptionSwitches({ options, onChange }: ForwardOptionSwitchesProps) {
  const { removeCaption, sendCopy } = options;
  // From both off, a tap on the first box turns both on, and a second tap there leaves only
  // sendCopy on. From both on, a tap on the second box turns both off.
  return (
    <div className={styles.box}>
      <CheckBox
        labelKey="chatForwardRemoveCaption"
        isOn={removeCaption}
        onTap={() => onChange({ removeCaption: !removeCaption, sendCopy: sendCopy || !removeCaption })}
      />
      <CheckBox
        labelKey="chatForwardRemoveSender"
        isOn={sendCopy}
        onTap={() => onChange({ removeCaption: removeCaption && !sendCopy, sendCopy: !sendCopy })}
      />
    </div>
  );
}

/**
 * The box shows only what isOn says, so it changes when the parent has taken the new pair.
 */
function CheckBox({ labelKey, isOn, onTap }: { labelKey: TextKey; isOn: boolean; onTap: () => void }) {
  const { l10n } = useL10n();
  return (
    <Pressable
      role="checkbox"
      aria-checked={isOn}
      className={classNames(styles.choice, text.footnote)}
      onTap={onTap}
    >
      <span className={classNames(styles.mark, isOn && styles.on)}>
        {isOn && <AppIcon icon="check" size={14} />}
      </span>
      {l10n(labelKey)}
    </Pressable>
  );
}
