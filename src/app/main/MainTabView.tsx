import { useContext, useEffect, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { VideoPiPController, VideoSplitController } from "../../chat/video/VideoController.ts";
import { TabBarVisibilityContext } from "../../components/TabBarVisibilityContext.ts";
import { useModels } from "../../models/useModels.ts";
import { useBackHandler } from "../../navigation/NavigatorView.tsx";
import { LogicalScreenContext, useLogicalSize } from "../../theme/root/LogicalScreen.ts";
import { AppUpgrader } from "../../update/AppUpgrader.ts";
import { AppReviewPrompt } from "../prompts/AppReviewPrompt.ts";
import { GrowthFeaturesPrompt } from "../prompts/GrowthFeaturesPrompt.tsx";
import { TabletSplit } from "../split/TabletSplit.tsx";
import { usesTabletSplit } from "../split/usesTabletSplit.ts";
import { VideoSplitHost } from "../video/VideoSplitHost.tsx";
import { Drawer } from "./Drawer.tsx";
import styles from "./MainTabView.module.css";
import { MainViewState } from "./MainViewState.ts";
import { PhoneTabs } from "./PhoneTabs.tsx";

/** What a signed-in user sees. */
export function MainTabView() {
  const models = useModels();
  const screen = useContext(LogicalScreenContext)!;
  const [state] = useState(() => new MainViewState({ ...models, screen }));
  useEffect(() => {
    state.connect();
    AppReviewPrompt.instance.start(models.client, models.platform);
    GrowthFeaturesPrompt.instance.start(models.platform.preferences);
    void AppUpgrader.instance.start(models.platform);
    return () => {
      state.dispose();
      // Their files belong to the account that is left.
      VideoPiPController.instance.close();
      VideoSplitController.instance.close();
    };
  }, [state, models]);
  useBackHandler(() => state.back());
  const isSplit = useLogicalSize(usesTabletSplit);
  const isDrawerOpen = useSelector(models.drawer, (drawer) => drawer.isOpen);
  return (
    <TabBarVisibilityContext value={state.tabBar}>
      <VideoSplitHost>
        <div className={styles.root}>
          <div className={styles.tabs} inert={isDrawerOpen}>
            {isSplit ? <TabletSplit state={state} /> : <PhoneTabs state={state} />}
          </div>
          <Drawer isOpen={isDrawerOpen} onOpenPage={(page) => state.openFromDrawer(page)} />
        </div>
      </VideoSplitHost>
    </TabBarVisibilityContext>
  );
}
