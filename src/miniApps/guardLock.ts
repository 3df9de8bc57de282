import type { Disposable } from "../base/Disposable.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";
import type { MiniApp } from "./MiniApp.ts";

const checkMs = 50;

/**
 * A frame can take the keyboard at any time, also while the PIN pad covers it, and would read the digits. Taking it
 * back isn't enough, since the frame can do it again: such a mini app ends at once.
 */
export function guardLock(lock: Pick<AppLockController, "locked" | "addListener">, app: MiniApp): Disposable {
  let timer: ReturnType<typeof setInterval> | undefined;
  /** The user was typing in the mini app when the program was locked, and goes on there. */
  let wasUsed = false;
  const check = () => {
    if (lock.locked && app.hasKeyboard) app.stop();
  };
  const checkSoon = () => setTimeout(check);
  const follow = () => {
    if (lock.locked === (timer !== undefined)) return;
    if (lock.locked) {
      wasUsed = app.hasKeyboard;
      if (wasUsed) app.leaveKeyboard();
      // A window in the background hears nothing when its frame takes the keyboard for later.
      timer = setInterval(check, checkMs);
    } else {
      clearInterval(timer);
      timer = undefined;
      if (wasUsed) setTimeout(() => app.takeKeyboard());
    }
  };
  const listening = lock.addListener(follow);
  window.addEventListener("blur", checkSoon);
  follow();
  return {
    dispose: () => {
      clearInterval(timer);
      listening.dispose();
      window.removeEventListener("blur", checkSoon);
    },
  };
}
