import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import styles from "./DigitPad.module.css";

interface DigitPadProps {
  onDigit: (digit: string) => void;
  onBackspace: () => void;
}

/**
 * A finger presses a key as soon as it touches it. The browser's own clicks come when it is lifted, and not at all while
 * another finger is down, as when somebody types with two thumbs.
 */
function pressOnTouch(pad: HTMLElement | null): void {
  pad?.addEventListener("touchstart", ({ changedTouches }) => {
    for (const { target } of changedTouches) (target as Element).closest("button")?.click();
  });
  // Its click would press what lies below, once the pad is gone.
  pad?.addEventListener("touchend", (event) => event.cancelable && event.preventDefault());
  // A key that had the keyboard would be pressed again by Enter.
  pad?.addEventListener("mousedown", (event) => event.preventDefault());
}

export function DigitPad({ onDigit, onBackspace }: DigitPadProps) {
  const { l10n } = useL10n();
  return (
    <div ref={pressOnTouch} className={styles.pad}>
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
