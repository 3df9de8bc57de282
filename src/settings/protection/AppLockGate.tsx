import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { focusTrail, giveFocusTo } from "../../components/overlay/focus.ts";
import { appOverlay } from "../../components/overlay/Overlay.ts";
import { useModels } from "../../models/useModels.ts";
import { listenToLifecycle } from "../../platform/AppLifecycle.ts";
import styles from "./AppLockGate.module.css";
import { AppLockPinPad } from "./AppLockPinPad.tsx";

/**
 * Stands around everything that the program shows, and covers it while the program is locked. Before it was opened once,
 * there is nothing to cover.
 */
export function AppLockGate({ children }: { children: ReactNode }) {
  const { appLock: lock } = useModels();
  const isLocked = useSelector(lock, ({ enabled, locked }) => enabled && locked);
  const [wasOpened, setOpened] = useState(!isLocked);
  if (!isLocked && !wasOpened) setOpened(true);
  useEffect(() => {
    const lifecycle = listenToLifecycle((state) => lock.onLifecycle(state));
    return () => lifecycle.dispose();
  }, [lock]);
  const openers = useRef<readonly Element[] | null>(null);
  // Whoever comes back goes on where the keyboard was.
  useLayoutEffect(() => {
    if (!isLocked && openers.current) giveFocusTo(openers.current);
    openers.current = isLocked ? focusTrail(appOverlay) : null;
  }, [isLocked]);
  return (
    <>
      <div className={styles.layer} inert={isLocked}>
        {wasOpened && children}
      </div>
      {isLocked && <AppLockPinPad />}
    </>
  );
}
