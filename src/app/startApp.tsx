import { createRoot } from "react-dom/client";
import { reportError } from "../base/reportError.ts";
import { backDispatcher } from "../navigation/BackDispatcher.ts";
import { connectBackRoads } from "../navigation/connectBackRoads.ts";
import { appNavigator } from "../navigation/Navigator.ts";
import { platform } from "../platform/Platform.ts";
import { ProxyAutoSwitch } from "../settings/proxy/ProxyAutoSwitch.ts";
import { TdClient } from "../tdlib/TdClient.ts";
import { App } from "./App.tsx";
import { createModels } from "./createModels.ts";
import "./pageLoaders.ts";

/** Makes the models, starts what runs from the beginning, and draws the program. */
export async function startApp(root: Element): Promise<void> {
  const models = createModels(platform(), TdClient.shared);
  models.auth.start().catch(reportError);
  models.accounts.recoverPendingAddOnStartup(models.auth).catch(reportError);
  models.appIcons.initialize().catch(reportError);
  ProxyAutoSwitch.shared.ensureStarted().catch(reportError);
  models.dailySummaryScheduler.start();

  backDispatcher.add(() => appNavigator.back());
  connectBackRoads(backDispatcher);
  await models.locale.apply();
  createRoot(root).render(<App models={models} />);
}
