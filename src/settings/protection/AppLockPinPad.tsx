import { useEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { commandKey } from "../../base/commandKey.ts";
import { plainDigits } from "../../base/plainDigits.ts";
import { useSelector } from "../../base/useSelector.ts";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { SpokenText } from "../../components/labels/SpokenText.tsx";
import { Overlay } from "../../components/overlay/Overlay.ts";
import { OverlayHost } from "../../components/overlay/OverlayHost.tsx";
import { showToastOverlay } from "../../components/overlay/showToast.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { durationText } from "../../l10n/durationText.ts";
import { refusalText } from "../../l10n/refusalText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import { backDispatcher } from "../../navigation/BackDispatcher.ts";
import text from "../../theme/text.module.css";
import styles from "./AppLockPinPad.module.css";
import { DigitPad } from "./DigitPad.tsx";
import { ForgottenPin } from "./ForgottenPin.tsx";
import { PinDots } from "./PinDots.tsx";
import { PinPadState } from "./PinPadState.ts";
import { resetAppLock } from "./resetAppLock.ts";
import { takeKeys } from "./takeKeys.ts";

/**
 * With these the browser closes its window, enlarges it or loads it anew. With others it would save the page, and what
 * lies under the pad too, or open a window without a lock.
 */
const windowKeys = /^(F4|F5|F11|[wqr0+=-])$/;

interface AppLockPinPadProps {
  /** It has closed, and no key is held any more with which the PIN was typed. */
  readonly onKeysFree: () => void;
}

/** Covers the program until the PIN is typed. */
export function AppLockPinPad({ onKeysFree }: AppLockPinPadProps) {
  const models = useModels();
  // What it tells must lie above it, not with the program below.
  const [overlay] = useState(() => new Overlay());
  const [pad] = useState(() => {
    const { appLock: lock } = models;
    return new PinPadState({
      verify: (pin) => lock.verifyPin(pin),
      tries: lock.tries,
      reset: () => resetAppLock(lock, models),
      onWrongPin: () => {
        navigator.vibrate?.(40);
        showToastOverlay(overlay, AppStrings.t("appLockWrongPin"));
      },
      onResetFailed: (error) => showToastOverlay(overlay, refusalText(error)),
    });
  });
  useEffect(() => () => pad.dispose(), [pad]);
  useOnlyInput(pad, onKeysFree);
  const isResetShown = useSelector(pad, (state) => state.isResetShown);
  const isTyping = useSelector(pad, (state) => state.entered !== "");
  // What was told is no longer about what the pad shows.
  useEffect(() => {
    if (isTyping) for (const toast of overlay.toasts) overlay.removeToast(toast);
  }, [overlay, isTyping]);
  return (
    <div className={styles.cover}>
      <OverlayHost overlay={overlay}>
        <FrostedSurface blur="thick" cornerRadius={0} height="100%">
          {isResetShown ? <ForgottenPin pad={pad} /> : <PinEntry pad={pad} />}
        </FrostedSurface>
      </OverlayHost>
    </div>
  );
}

function PinEntry({ pad }: { pad: PinPadState }) {
  const { l10n, t } = useL10n();
  const pause = useSelector(pad, (state) => state.pause);
  const isPaused = pause > 0;
  useEffect(() => {
    if (!isPaused) return;
    const timer = setInterval(() => pad.notifyListeners(), 250);
    return () => clearInterval(timer);
  }, [pad, isPaused]);
  const count = useSelector(pad, (state) => state.entered.length);
  const field = useRef<HTMLInputElement>(null);
  // Takes the keyboard away from what lies below.
  useEffect(() => field.current?.focus(), []);
  const pauseText = (seconds: number) => t("appLockPause", { value1: durationText(seconds) });
  return (
    <div className={styles.entry}>
      <div className={styles.question}>
        <AppIcon icon="lockSolid" size={40} color="var(--brand)" />
        <h1 className={styles.title}>{isPaused ? pauseText(pause) : l10n("appLockEnterPin")}</h1>
        {/* Not each second. */}
        <SpokenText>{isPaused && pauseText(Math.ceil(pause / 10) * 10)}</SpokenText>
        <div className={styles.pin}>
          <PinDots count={count} />
          {/* Elsewhere screen readers take digits as orders. It holds none: `takeKeys` has them before. */}
          <input
            ref={field}
            type="password"
            autoComplete="off"
            inputMode="none"
            aria-label={l10n("appLockEnterPin")}
            value={"•".repeat(count)}
            onChange={() => {}}
          />
        </div>
      </div>
      <div className={styles.help}>
        <Pressable className={classNames(text.body, styles.forgot)} onTap={() => pad.showReset(true)}>
          {l10n("appLockForgotPin")}
        </Pressable>
      </div>
      <DigitPad onDigit={(digit) => pad.append(digit)} onBackspace={() => pad.backspace()} />
    </div>
  );
}

/** The keyboard types the PIN, and neither keys nor Back reach the program below. */
function useOnlyInput(pad: PinPadState, onKeysFree: () => void): void {
  useEffect(() => {
    const back = backDispatcher.add(() => {
      pad.showReset(false);
      return true;
    });
    // Many people end a PIN with Enter, though the program opens at its last digit.
    const lateEnterMs = () => pad.restMs;
    const keys = takeKeys(
      (event) => {
        if (event.ctrlKey || event.altKey || event.metaKey || /^F\d/.test(event.key)) {
          if (windowKeys.test(commandKey(event))) return;
        } else if (event.key.length === 1 && plainDigits(event.key)) {
          // Some people let go of a key late.
          if (!event.repeat) pad.append(plainDigits(event.key));
          // Enter is to end the PIN now, not to press what was reached with Tab.
          if (document.activeElement instanceof HTMLButtonElement) document.activeElement.blur();
        } else if (event.key === "Backspace") pad.backspace();
        // On a button it presses that.
        else if (event.key === "Enter" && document.activeElement?.tagName !== "BUTTON") pad.submit();
        else if (event.key === "Escape") backDispatcher.back();
        else return;
        // By the time the browser would type it, what lay below may have the keyboard again.
        event.preventDefault();
      },
      { lateEnterMs, onFree: onKeysFree },
    );
    const menus = new AbortController();
    // The browser's own can save the page, too.
    window.addEventListener("contextmenu", (event) => event.preventDefault(), { signal: menus.signal });
    return () => {
      menus.abort();
      back.dispose();
      keys.dispose();
    };
  }, [pad, onKeysFree]);
}
