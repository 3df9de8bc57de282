import type { ThemeController } from "../theme/ThemeController.ts";
import type { DailySummaryStore } from "./DailySummaryStore.ts";
import type { SummaryController } from "./SummaryController.ts";

/** Posts the daily summaries when they are due. Not built yet: it starts, and posts nothing. */
export class DailySummaryScheduler {
  constructor(
    readonly store: DailySummaryStore,
    readonly summaries: SummaryController,
    readonly theme: ThemeController,
  ) {}

  start(): void {}

  stop(): void {}
}
