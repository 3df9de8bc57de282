/*
 * Builds the models, starts the client, waits until it is signed in and then renders the navigator
 * into a new element of the body. The platform must be installed before, as the models are made
 * from it. React may draw after this resolves, so callers wait for the elements they need.
 */
import { createRoot } from "react-dom/client";
import { createModels } from "../../../src/app/createModels.ts";
import { SharedModels } from "../../../src/app/SharedModels.tsx";
import { OverlayHost } from "../../../src/components/overlay/OverlayHost.tsx";
import type { Navigator } from "../../../src/navigation/Navigator.ts";
import { NavigatorView } from "../../../src/navigation/NavigatorView.tsx";
import { platform } from "../../../src/platform/Platform.ts";
import type { TdClient } from "../../../src/tdlib/TdClient.ts";
import { ScaledRoot } from "../../../src/theme/root/ScaledRoot.tsx";

/** Signs in and draws the navigator's pages, without the rest of the program. */
export async function showPages(client: TdClient, navigator: Navigator): Promise<void> {
  const root = document.createElement("div");
  document.body.append(root);
  // Made before the client starts, so the models exist when its first updates come.
  const models = createModels(platform(), client);
  await client.start();
  // Asks every 20 ms, without an end, until the account is ready; pages drawn earlier could ask
  // for data too soon.
  while ((await client.query({ "@type": "getAuthorizationState" }))["@type"] !== "authorizationStateReady") {
    await new Promise((resolve) => setTimeout(resolve, 20));
  }
  createRoot(root).render(
    <SharedModels models={models}>
      <ScaledRoot theme={models.theme}>
        <OverlayHost>
          <NavigatorView navigator={navigator}>
            <span />
          </NavigatorView>
        </OverlayHost>
      </ScaledRoot>
    </SharedModels>,
  );
}
