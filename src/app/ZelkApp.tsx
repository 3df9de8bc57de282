/*
 * Nests the program's layers around the content of the current account. `SharedModels` is
 * outermost and chooses which models the views below receive. The call layer lies outside the lock
 * gate, whereas the overlays, the music player, the videos and the pages lie within it. The terms
 * gate is innermost and affects only what the navigator shows.
 */
import { CallLayer } from "../calls/screen/CallLayer.tsx";
import { OverlayHost } from "../components/overlay/OverlayHost.tsx";
import { GlobalMusicPlayerOverlay } from "../media/sound/overlay/GlobalMusicPlayerOverlay.tsx";
import type { AppModels } from "../models/AppModels.ts";
import { useAccount } from "../models/useAccount.ts";
import { appNavigator } from "../navigation/Navigator.ts";
import { NavigatorView } from "../navigation/NavigatorView.tsx";
import { AppLockGate } from "../settings/protection/AppLockGate.tsx";
import { ScaledRoot } from "../theme/root/ScaledRoot.tsx";
import { ContentView } from "./ContentView.tsx";
import { FirstLaunchTermsGate } from "./FirstLaunchTermsGate.tsx";
import { SharedModels } from "./SharedModels.tsx";
import { FloatingVideoWindow } from "./video/FloatingVideoWindow.tsx";
import { VideoSplitHost } from "./video/VideoSplitHost.tsx";

/** The root of all views. */
export function ZelkApp({ models }: { models: AppModels }) {
  // The theme and the preferences are taken from the `models` prop and not from the context, so
  // they stay the same when `SharedModels` gives out a stranger's models.
  return (
    <SharedModels models={models}>
      <ScaledRoot theme={models.theme}>
        <CallLayer>
          <AppLockGate>
            <OverlayHost>
              <GlobalMusicPlayerOverlay>
                <VideoSplitHost>
                  <NavigatorView navigator={appNavigator}>
                    <FirstLaunchTermsGate preferences={models.platform.preferences}>
                      <AccountContent />
                    </FirstLaunchTermsGate>
                  </NavigatorView>
                </VideoSplitHost>
              </GlobalMusicPlayerOverlay>
              <FloatingVideoWindow />
            </OverlayHost>
          </AppLockGate>
        </CallLayer>
      </ScaledRoot>
    </SharedModels>
  );
}

/** Each account begins with views of its own. */
function AccountContent() {
  // Read here and not in `ZelkApp`, which renders above `SharedModels` and so can't see the
  // contexts provided there. The slot as key makes React mount a new `ContentView` for another
  // account instead of carrying over the old state.
  const { td } = useAccount();
  return <ContentView key={td.slot} />;
}
