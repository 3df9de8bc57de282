import { useContext, useEffect, useLayoutEffect, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { openChatMemory } from "../../chat/screen/state/OpenChatMemory.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { layoutChange } from "../../navigation/layoutChange.ts";
import { useBackHandler } from "../../navigation/usePage.ts";
import { LogicalScreenContext, useLogicalSize } from "../../theme/root/LogicalScreen.ts";
import { usesTabletSplit } from "../../theme/root/usesTabletSplit.ts";
import { TabletSplit } from "../split/TabletSplit.tsx";
import { Drawer } from "./Drawer.tsx";
import styles from "./MainTabView.module.css";
import { MainViewState } from "./MainViewState.ts";
import { PhoneTabs } from "./PhoneTabs.tsx";
import { Rehearsal } from "./Rehearsal.tsx";

/** What a signed-in user sees. */
export function MainTabView() {
  const models = useModels();
  const screen = useContext(LogicalScreenContext)!;
  const { td, chatDeepLinks, chats, contacts } = useAccount();
  const [state] = useState(
    () => new MainViewState({ ...models, chatDeepLinks, screen, openChats: openChatMemory(td) }),
  );
  useEffect(() => {
    state.connect();
    models.reviewPrompt.start(models.client, models.platform);
    models.featuresPrompt.start(models.platform.preferences);
    void models.upgrader.start(models.platform);
    return () => {
      state.dispose();
      // Their files belong to the account that is left.
      models.video.close();
    };
  }, [state, models]);
  // TDLib tells thousands of them one by one, and answers nothing else meanwhile: best while the user still looks
  // through the first chats.
  const hasChats = useSelector(chats, () => !chats.isOpening("main"));
  useEffect(() => {
    if (hasChats) void contacts.load();
  }, [hasChats, contacts]);
  useBackHandler(() => state.back());
  const isSplit = useLogicalSize(usesTabletSplit);
  // The old layout goes before the new one comes, so that open pages can be handed over.
  const [isShownSplit, setShownSplit] = useState(isSplit);
  useLayoutEffect(() => {
    if (isShownSplit === isSplit) layoutChange.isRunning = false;
    else setShownSplit(isSplit);
  }, [isSplit, isShownSplit]);
  const Layout = isSplit ? TabletSplit : PhoneTabs;
  const isDrawerOpen = useSelector(models.drawer, (drawer) => drawer.isOpen);
  return (
    <div className={styles.root}>
      <div className={styles.tabs} inert={isDrawerOpen}>
        {isShownSplit === isSplit && <Layout state={state} />}
      </div>
      {hasChats && <Rehearsal state={state} />}
      <Drawer isOpen={isDrawerOpen} onOpenPage={(page) => state.openFromDrawer(page)} />
    </div>
  );
}
