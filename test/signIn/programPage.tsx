import { createRoot } from "react-dom/client";
import type { SimulatorOptions } from "../../simulator/SimulatorOptions.ts";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import { storeOnFiles } from "../../simulator/testing/storeOnFiles.ts";
import { App } from "../../src/app/App.tsx";
import { createModels } from "../../src/app/createModels.ts";
import "../../src/app/pageLoaders.ts";
import { backDispatcher } from "../../src/navigation/BackDispatcher.ts";
import { connectBackRoads } from "../../src/navigation/connectBackRoads.ts";
import { appNavigator } from "../../src/navigation/Navigator.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";

/** The whole program in one page, on a library and a machine that live in the page too. */
const options: SimulatorOptions & { apiId?: number } = JSON.parse(
  decodeURIComponent(location.search.slice(1)) || "{}",
);
const { apiId = 1, ...simulator } = options;
const platform = createTestPlatform({ settings: { apiId, allowBuiltInCredentials: true } });
const library = new SimulatedBindings({
  files: storeOnFiles(platform.files),
  ...simulator,
});
installPlatform(platform);
const client = new TdClient(library, platform);
TdClient.install(client);
const models = createModels(platform, client);
void models.auth.start();
backDispatcher.add(() => appNavigator.back());
connectBackRoads(backDispatcher);
await models.locale.apply();
createRoot(document.getElementById("root")!).render(<App models={models} />);

const program = { library, models, navigator: appNavigator };
Object.assign(window, { program });

export type Program = typeof program;
