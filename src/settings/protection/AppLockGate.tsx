import { type ReactNode, useCallback, useEffect, useLayoutEffect, useRef, useState } from "react";
import { Standstill, StandstillContext } from "../../base/Standstill.ts";
import { useSelector } from "../../base/useSelector.ts";
import { focusTrail, giveFocusTo } from "../../components/overlay/focus.ts";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { useModels } from "../../models/useModels.ts";
import { listenToLifecycle } from "../../platform/AppLifecycle.ts";
import { watchWaking } from "../../platform/watchWaking.ts";
import styles from "./AppLockGate.module.css";
import { AppLockPinPad } from "./AppLockPinPad.tsx";
import { LastPicture } from "./LastPicture.tsx";
import { LayerInput } from "./LayerInput.ts";
import { takeOutOfPage } from "./takeOutOfPage.ts";

/**
 * While the browser asks whether to leave the page, that stands still, and hears nothing of a user who goes elsewhere.
 * Nobody thinks longer about it.
 */
const longestQuestionMs = 10_000;

/**
 * Stands around everything that the program shows, and takes it out of the page while the program is locked. Before it was
 * opened once, there is nothing to take.
 */
export function AppLockGate({ children }: { children: ReactNode }) {
  const { appLock: lock } = useModels();
  const isEnabled = useSelector(lock, ({ enabled }) => enabled);
  const isLocked = useSelector(lock, ({ enabled, locked }) => enabled && locked);
  const [wasOpened, setOpened] = useState(!isLocked);
  if (!isLocked && !wasOpened) setOpened(true);
  useEffect(() => {
    const lifecycle = listenToLifecycle((state) => lock.onLifecycle(state));
    const onQuestion = () => {
      const begin = performance.now();
      setTimeout(() => {
        if (performance.now() - begin > longestQuestionMs) lock.lock();
      });
    };
    window.addEventListener("beforeunload", onQuestion);
    return () => {
      lifecycle.dispose();
      window.removeEventListener("beforeunload", onQuestion);
    };
  }, [lock]);
  useEffect(() => {
    if (!isEnabled || isLocked) return;
    const watch = watchWaking(() => lock.lock());
    return () => watch.dispose();
  }, [lock, isEnabled, isLocked]);
  const layer = useRef<HTMLDivElement>(null);
  const input = useRef<LayerInput>(null);
  const openers = useRef<readonly Element[] | null>(null);
  const frame = useRef<HTMLIFrameElement>(null);
  // A mini app would hear how the last key of the PIN is let go, and the digit once more if it is held.
  const returnToFrame = useCallback(() => {
    if (frame.current?.isConnected && !frame.current.closest("[inert]"))
      frame.current.focus({ preventScroll: true });
  }, []);
  // Out of the page nothing has a size or a place: whatever is drawn there would be wrong.
  const [standstill] = useState(() => new Standstill());
  useLayoutEffect(() => {
    input.current ??= new LayerInput(layer.current!);
    // Whoever comes back goes on where the keyboard was.
    if (!isLocked && openers.current) giveFocusTo(openers.current, input.current.isFocusMarked);
    openers.current = null;
    if (!isLocked) return;
    const { focused } = input.current;
    frame.current = focused instanceof HTMLIFrameElement ? focused : null;
    openers.current = focusTrail(appOverlay, focused).filter((opener) => opener !== frame.current);
    input.current.cancelPresses();
    const taken = takeOutOfPage(layer.current!);
    standstill.begin();
    // Before anything is drawn for whoever comes in.
    const listener = lock.addListener(() => {
      if (lock.locked) return;
      listener.dispose();
      taken.dispose();
      standstill.end();
    });
    return () => listener.dispose();
  }, [isLocked, lock, standstill]);
  return (
    <>
      <div className={styles.home}>
        <div ref={layer} className={styles.layer} inert={isLocked}>
          <StandstillContext value={standstill}>{wasOpened && children}</StandstillContext>
        </div>
      </div>
      {isEnabled && <LastPicture isCovered={isLocked} />}
      {isLocked && <AppLockPinPad onKeysFree={returnToFrame} />}
    </>
  );
}
