import { type ReactNode, useLayoutEffect, useRef, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { AccountScope } from "../../components/AccountScope.tsx";
import { focusTrail, giveFocusTo } from "../../components/overlay/focus.ts";
import { appOverlay, Overlay } from "../../components/overlay/Overlay.ts";
import { OverlayHost } from "../../components/overlay/OverlayHost.tsx";
import { useLayerChange } from "../../components/pressable/useLayerChange.ts";
import { useModels } from "../../models/useModels.ts";
import styles from "./CallLayer.module.css";
import { CallScreen } from "./CallScreen.tsx";

/** Lays a call over everything, the app lock too: who answers sees the call and nothing else. */
export function CallLayer({ children }: { children: ReactNode }) {
  const { calls, openAccounts } = useModels();
  const account = useSelector(calls, ({ call }) => call?.account);
  const isIncoming = useSelector(calls, ({ call }) => call?.isOutgoing === false);
  const hasCall = account !== undefined;
  useLayerChange(hasCall, !isIncoming);
  // What the call asks must lie above it, not with the program below.
  const [overlay] = useState(() => new Overlay());
  const openers = useRef<readonly Element[] | null>(null);
  useLayoutEffect(() => {
    if (!hasCall && openers.current) giveFocusTo(openers.current);
    openers.current = hasCall ? focusTrail(appOverlay) : null;
    // A question that is still open goes with its call, or it would take the next Escape.
    return () => {
      for (const modal of overlay.modals) {
        modal.close();
        overlay.removeModal(modal);
      }
    };
  }, [hasCall, overlay]);
  return (
    <>
      <div className={styles.layer} inert={hasCall}>
        {children}
      </div>
      {account && (
        <div className={styles.layer}>
          <OverlayHost overlay={overlay}>
            {/* A locked program may show another account, or none. */}
            <AccountScope account={openAccounts.of(account)}>
              <CallScreen overlay={overlay} />
            </AccountScope>
          </OverlayHost>
        </div>
      )}
    </>
  );
}
