import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import styles from "./DigitPad.module.css";

interface DigitPadProps {
  onDigit: (digit: string) => void;
  onBackspace: () => void;
}

export function DigitPad({ onDigit, onBackspace }: DigitPadProps) {
  const { l10n } = useL10n();
  return (
    <div className={styles.pad}>
      {[..."1234567890"].map((digit) => (
        <Pressable
          key={digit}
          className={styles.key}
          onTap={() => {
            navigator.vibrate?.(5);
            onDigit(digit);
          }}
        >
          {digit}
        </Pressable>
      ))}
      <Pressable className={styles.key} label={l10n("chatDelete")} onTap={onBackspace}>
        <AppIcon icon="backspace" size={26} />
      </Pressable>
    </div>
  );
}
