import { useEffect, useRef } from "react";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { giveFocusTo, isFocusLost } from "../../components/overlay/focus.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import type { PageRef } from "../../navigation/Pages.ts";
import { ProfileView } from "../../profile/own/ProfileView.tsx";

import styles from "./Drawer.module.css";

/** Slides in from the side, over the tabs. */
export function Drawer({ isOpen, onOpenPage }: { isOpen: boolean; onOpenPage: (page: PageRef) => void }) {
  const { l10n } = useL10n();
  const { drawer } = useModels();
  const panel = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (!isOpen) return;
    const opener = document.activeElement;
    panel.current?.focus({ preventScroll: true });
    // The tabs can take the keyboard again only once they are drawn without the drawer. Those of another account are
    // new. A chat that was opened from here has it already.
    const giveBack = () => {
      if (isFocusLost()) giveFocusTo(opener ? [opener] : []);
    };
    return () => void requestAnimationFrame(giveBack);
  }, [isOpen]);
  return (
    <div className={styles.drawer} data-open={isOpen || undefined} inert={!isOpen}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions: Escape does the same */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: Escape does the same */}
      <div className={styles.scrim} onClick={() => drawer.close()} />
      <div
        ref={panel}
        className={styles.panel}
        role="dialog"
        aria-label={l10n("topicChatMyProfile")}
        tabIndex={-1}
      >
        <FrostedSurface blur="thick" cornerRadius={28} border shadow className={styles.surface}>
          <ProfileView onOpenPage={onOpenPage} />
        </FrostedSurface>
      </div>
    </div>
  );
}
