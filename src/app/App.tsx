/*
 * Puts the program's views together, from the shared models on the outside to the content of the
 * active account on the inside. The models' context encloses everything, so the views below can
 * read it. The lock gate encloses the overlays, the pages, the music player and the floating video
 * alike, while the terms gate concerns only the content within the navigator.
 */
import { useSelector } from "../base/useSelector.ts";
import { GlobalMusicPlayerOverlay } from "../chat/music/GlobalMusicPlayerOverlay.tsx";
import { OverlayHost } from "../components/overlay/OverlayHost.tsx";
import type { AppModels } from "../models/AppModels.ts";
import { ModelsContext } from "../models/useModels.ts";
import { appNavigator } from "../navigation/Navigator.ts";
import { NavigatorView } from "../navigation/NavigatorView.tsx";
import { AppLockGate } from "../settings/protection/AppLockGate.tsx";
import { ScaledRoot } from "../theme/root/ScaledRoot.tsx";
import { ContentView } from "./ContentView.tsx";
import { FirstLaunchTermsGate } from "./FirstLaunchTermsGate.tsx";
import { FloatingVideoWindow } from "./video/FloatingVideoWindow.tsx";

/** The root of all views. */
export function App({ models }: { models: AppModels }) {
  // Used as the key of `ContentView`: when the slot changes, React discards that view with its
  // state and mounts a new one, so nothing kept there passes from one account to the next.
  const activeSlot = useSelector(models.accounts, (accounts) => accounts.activeSlot);
  return (
    <ModelsContext value={models}>
      <ScaledRoot theme={models.theme}>
        <AppLockGate>
          <OverlayHost>
            <NavigatorView navigator={appNavigator}>
              <FirstLaunchTermsGate preferences={models.platform.preferences}>
                <ContentView key={activeSlot} />
              </FirstLaunchTermsGate>
            </NavigatorView>
            <GlobalMusicPlayerOverlay />
            <FloatingVideoWindow />
          </OverlayHost>
        </AppLockGate>
      </ScaledRoot>
    </ModelsContext>
  );
}
