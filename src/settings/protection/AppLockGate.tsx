import { type ReactNode, useEffect } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useModels } from "../../models/useModels.ts";
import { listenToLifecycle } from "../../platform/AppLifecycle.ts";
import styles from "./AppLockGate.module.css";
import { AppLockPinPad } from "./AppLockPinPad.tsx";

/** Stands around everything that the program shows, and covers it while the program is locked. */
export function AppLockGate({ children }: { children: ReactNode }) {
  const { appLock: lock } = useModels();
  const isLocked = useSelector(lock, ({ enabled, locked }) => enabled && locked);
  useEffect(() => {
    const lifecycle = listenToLifecycle((state) => lock.onLifecycle(state));
    return () => lifecycle.dispose();
  }, [lock]);
  return (
    <>
      <div className={styles.layer} inert={isLocked}>
        {children}
      </div>
      {isLocked && <AppLockPinPad />}
    </>
  );
}
