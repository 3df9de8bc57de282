import { AccountBackupService } from "../auth/AccountBackupService.ts";
import { AccountStore } from "../auth/AccountStore.ts";
import { AuthManager } from "../auth/AuthManager.ts";
import { ReviewLoginCodeService } from "../auth/ReviewLoginCodeService.ts";
import { ChatModelServices } from "../chat/model/ChatModelServices.ts";
import { ChatStores } from "../chats/model/ChatStores.ts";
import { DrawerController } from "../components/DrawerController.ts";
import { AppLocaleController } from "../l10n/AppLocaleController.ts";
import type { Platform } from "../platform/Platform.ts";
import { ReadLaterStore } from "../readLater/ReadLaterStore.ts";
import { ConnectionStatus } from "../tdlib/ConnectionStatus.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { ThemeController } from "../theme/ThemeController.ts";
import type { AppModels } from "./models.ts";

/** Stores whose content belongs to one account: they forget it when another one becomes active. */
const accountBound: readonly { reset(): void }[] = [];

export function createModels(platform: Platform, client: TdClient): AppModels {
  const { preferences, settings, http } = platform;
  ChatStores.install(client, ChatModelServices.shared.keywordBlocker);
  ReadLaterStore.shared.initialize(preferences);
  const backups = new AccountBackupService(client, platform);
  const auth = new AuthManager({
    client,
    backups,
    reviewCodes: new ReviewLoginCodeService(http, settings),
    hasBuildCredentials: settings.allowBuiltInCredentials && settings.apiId > 0 && settings.apiHash !== "",
  });
  const accounts = new AccountStore({
    client,
    preferences,
    backups,
    resetStores: () => {
      for (const store of accountBound) store.reset();
    },
  });
  const connection = new ConnectionStatus(client);
  const theme = new ThemeController(preferences);
  const locale = new AppLocaleController(preferences);
  return {
    platform,
    client,
    connection,
    theme,
    locale,
    auth,
    accounts,
    backups,
    drawer: new DrawerController(),
  };
}
