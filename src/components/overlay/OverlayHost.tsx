import { type ReactNode, useLayoutEffect, useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import "../controls/pasteSeenText.ts";
import "../pressable/keepForeignPresses.ts";
import { useIsInSight } from "../useIsInSight.ts";
import "./keepFocus.ts";
import { ModalLayer } from "./ModalLayer.tsx";
import { appOverlay, type Overlay } from "./Overlay.ts";
import styles from "./OverlayHost.module.css";
import { ToastView } from "./ToastView.tsx";

/** Draws the program, and over it what was opened: it stands once, inside the scaled root. */
export function OverlayHost({ children, overlay = appOverlay }: { children: ReactNode; overlay?: Overlay }) {
  const modals = useSelector(overlay, (model) => model.modals);
  const toasts = useSelector(overlay, (model) => model.toasts);
  const host = useRef<HTMLDivElement>(null);
  const isInSight = useIsInSight(host);
  useLayoutEffect(() => overlay.audience.look(isInSight), [overlay, isInSight]);
  const openModal = modals.findLast((modal) => !modal.isClosing);
  return (
    <div ref={host} className={styles.host}>
      <div className={styles.content} inert={openModal !== undefined}>
        {children}
      </div>
      {modals.map((modal) => (
        <ModalLayer
          key={modal.key}
          modal={modal}
          isClosing={modal.isClosing}
          isOnTop={modal === openModal}
          onGone={() => overlay.removeModal(modal)}
        />
      ))}
      <div className={styles.toasts} role="status" aria-live="polite">
        {toasts.map((toast) => (
          <ToastView key={toast.key} text={toast.text} onGone={() => overlay.removeToast(toast)} />
        ))}
      </div>
    </div>
  );
}
