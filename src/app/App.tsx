import { useSelector } from "../base/useSelector.ts";
import { OverlayHost } from "../components/overlay/OverlayHost.tsx";
import { appNavigator } from "../navigation/Navigator.ts";
import { NavigatorView } from "../navigation/NavigatorView.tsx";
import { AppLockGate } from "../settings/protection/AppLockGate.tsx";
import { ScaledRoot } from "../theme/ScaledRoot.tsx";
import { ContentView } from "./ContentView.tsx";
import { type AppModels, ModelsContext } from "./models.ts";

/** The root of all views. */
export function App({ models }: { models: AppModels }) {
  const activeSlot = useSelector(models.accounts, (accounts) => accounts.activeSlot);
  return (
    <ModelsContext value={models}>
      <ScaledRoot theme={models.theme}>
        <AppLockGate>
          <OverlayHost>
            <NavigatorView navigator={appNavigator}>
              <ContentView key={activeSlot} />
            </NavigatorView>
          </OverlayHost>
        </AppLockGate>
      </ScaledRoot>
    </ModelsContext>
  );
}
