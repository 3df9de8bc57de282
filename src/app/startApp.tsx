import { createRoot } from "react-dom/client";
import { reportError } from "../base/reportError.ts";
import { currentLocalization } from "../l10n/currentLocalization.ts";
import type { AppModels } from "../models/AppModels.ts";
import { backDispatcher } from "../navigation/BackDispatcher.ts";
import { connectBackRoads } from "../navigation/connectBackRoads.ts";
import { appNavigator } from "../navigation/Navigator.ts";
import { preloadPage } from "../navigation/pageViews.ts";
import { platform } from "../platform/Platform.ts";
import { keepLook } from "../start/LastLook.ts";
import { tellPresence } from "../tdlib/connection/tellPresence.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { preloadFonts } from "../theme/fonts/preloadFonts.ts";
import { createModels } from "./createModels.ts";
import { startCrashReports } from "./startCrashReports.ts";
import { ZelkApp } from "./ZelkApp.tsx";
import "./pageLoaders.ts";
import { fillScreenWithKey } from "./fillScreenWithKey.ts";
import { followPointer } from "./followPointer.ts";
import { keepFieldHistory } from "./keepFieldHistory.ts";
import { keepFieldInSight } from "./keepFieldInSight.ts";
import { keepTabInPage } from "./keepTabInPage.ts";
import { refuseBrowserKeys } from "./refuseBrowserKeys.ts";
import { refuseDrops } from "./refuseDrops.ts";
import { refusePictureMenus } from "./refusePictureMenus.ts";
import { startServices } from "./startServices.ts";

/** Makes the models, starts what runs from the beginning, and draws the program. */
export async function startApp(root: Element, client: TdClient): Promise<AppModels> {
  startCrashReports(platform());
  const models = createModels(platform(), client);
  startServices(models);
  tellPresence(client, models.appLock);
  const followLocale = () => {
    void models.telegramLanguage.syncAppLocale(models.locale.locale).catch(reportError);
    return models.locale.apply();
  };
  // It decides about the forms of Chinese characters, line breaks, and the voice of screen readers.
  const localization = currentLocalization;
  const keep = () => {
    const { mode, brandColor } = models.theme;
    keepLook({ mode, brandColor, language: localization.value.tag });
  };
  localization.addListener(() => {
    document.documentElement.lang = localization.value.tag;
    keep();
  });
  models.theme.addListener(keep);
  models.locale.addListener(() => void followLocale().catch(reportError));

  backDispatcher.add(() => appNavigator.back());
  connectBackRoads(backDispatcher);
  refuseDrops();
  followPointer();
  refuseBrowserKeys();
  fillScreenWithKey();
  keepFieldHistory();
  keepFieldInSight();
  keepTabInPage(root);
  refusePictureMenus();
  await followLocale();
  void preloadPage("search");
  createRoot(root).render(<ZelkApp models={models} />);
  // The page that is opened most, and those where one types at once.
  for (const page of ["chat", "chatSearch", "postSearch", "newPost"] as const)
    requestIdleCallback(() => preloadPage(page));
  requestIdleCallback(() => preloadFonts(models.theme));
  return models;
}
