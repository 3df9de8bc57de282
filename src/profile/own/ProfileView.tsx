import { useEffect } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useIsDecoy } from "../../models/useIsDecoy.ts";
import { useModels } from "../../models/useModels.ts";
import type { PageRef } from "../../navigation/Pages.ts";
import { AccountsCard } from "./AccountsCard.tsx";
import { OwnBanner } from "./OwnBanner.tsx";
import { ProfileFoot } from "./ProfileFoot.tsx";
import styles from "./ProfileView.module.css";
import { ShortcutsCard } from "./ShortcutsCard.tsx";

/** The signed-in user, what is theirs, and the other accounts of this device. */
export function ProfileView({ onOpenPage }: { onOpenPage: (page: PageRef) => void }) {
  const { accounts, drawer } = useModels();
  const isDecoy = useIsDecoy();
  const isOpen = useSelector(drawer, (model) => model.isOpen);
  useEffect(() => {
    if (isOpen) void accounts.refresh();
  }, [isOpen, accounts]);
  return (
    // The glass of the drawer is greyer than others, since it lies over dimmed pages.
    <div className={styles.profile} data-ground="wallpaper">
      <OwnBanner />
      <div className={styles.cards}>
        <ShortcutsCard onOpenPage={onOpenPage} />
        {!isDecoy && <AccountsCard />}
      </div>
      <ProfileFoot />
    </div>
  );
}
