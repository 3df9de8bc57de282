import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";
import { labelled } from "../l10n/labelled.ts";
import { appNavigator } from "../navigation/Navigator.ts";
import type { DailySummaryFailure } from "./DailySummaryScheduler.ts";

/** Says why a chat got no summary, and leads to the service's settings if the reason lies there. */
export async function tellDailySummaryFailure(failure: DailySummaryFailure): Promise<void> {
  const { owner, chatTitle, reason, isOfService } = failure;
  const opensSettings = await confirmDialog({
    title: labelled(AppStrings.t("dailySummarySection"), chatTitle),
    message: reason,
    owner,
    confirmText: isOfService ? "summaryOpenSettings" : "confirmOk",
    showCancel: isOfService,
    asker: "program",
  });
  if (isOfService && opensSettings) void appNavigator.push("summarySettings", {});
}
