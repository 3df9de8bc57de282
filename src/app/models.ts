/*
 * Declares the set of long-lived objects that the program's views share, and the React context
 * that hands them down. A provider of `ModelsContext` has to stand above every view that calls
 * `useModels`, which returns the nearest provider's value.
 */
import { createContext, useContext } from "react";
import type { AccountBackupService } from "../auth/AccountBackupService.ts";
import type { AccountStore } from "../auth/AccountStore.ts";
import type { AuthManager } from "../auth/AuthManager.ts";
import type { DrawerController } from "../components/DrawerController.ts";
import type { AppLocaleController } from "../l10n/AppLocaleController.ts";
import type { Platform } from "../platform/Platform.ts";
import type { AppIconController } from "../settings/appIcon/AppIconController.ts";
import type { TranslationController } from "../settings/translation/TranslationController.ts";
import type { DailySummaryScheduler } from "../summary/DailySummaryScheduler.ts";
import type { DailySummaryStore } from "../summary/DailySummaryStore.ts";
import type { SummaryController } from "../summary/SummaryController.ts";
import type { ConnectionStatus } from "../tdlib/ConnectionStatus.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import type { ThemeController } from "../theme/ThemeController.ts";

/** What the whole program shares. It is made once and lives as long as the program. */
export interface AppModels {
  /**
   * `readonly` fixes which object stands here, not what it holds: the models change inside, and
   * the context tells nobody about that.
   */
  readonly platform: Platform;
  readonly client: TdClient;
  readonly connection: ConnectionStatus;
  readonly theme: ThemeController;
  readonly locale: AppLocaleController;
  readonly auth: AuthManager;
  readonly accounts: AccountStore;
  readonly backups: AccountBackupService;
  readonly translation: TranslationController;
  readonly appIcons: AppIconController;
  readonly summaries: SummaryController;
  readonly dailySummaries: DailySummaryStore;
  readonly dailySummaryScheduler: DailySummaryScheduler;
  readonly drawer: DrawerController;
}

/**
 * The default is null, not an empty set of models, so that `useModels` can tell a missing provider
 * from a real one.
 */
export const ModelsContext = createContext<AppModels | null>(null);

/** The models themselves; a view reads them with `useSelector`, so that it follows their changes. */
export function useModels(): AppModels {
  const models = useContext(ModelsContext);
  // Fails at the first read, with a clear message, instead of later at some property of null. It
  // also narrows the type, so callers needn't check for null.
  if (!models) throw new Error("There are no models around this view");
  return models;
}
