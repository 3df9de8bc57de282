/*
 * Leads from a tap to one of two sheets, a summary of the chat now or the settings for a daily
 * one, after asking administrators which they want.
 */
import { showActionSheet } from "../../../components/overlay/showActionSheet.tsx";
import { pageRef } from "../../../navigation/Pages.ts";
import { showPageSheet } from "../../../navigation/showPageSheet.tsx";
import { isAdministrator } from "../../../people/Group.ts";
import type { People } from "../../../people/People.ts";

/** Administrators choose between a summary now and one each day; everybody else gets one now. */
export async function showSummaryEntryMenu(chatId: number, title: string, people: People): Promise<void> {
  // The group may be unknown, in which case its status is undefined.
  const choice = isAdministrator(people.group(chatId)?.status)
    ? await showActionSheet([
        { value: "now", label: "summaryMenuGenerate" },
        { value: "daily", label: "summaryMenuSchedule" },
      ])
    : "now";
  // Any other outcome of the action sheet matches neither line and opens nothing.
  if (choice === "now") await showPageSheet(pageRef("chatSummary", { chatId, title }), "summarySheetTitle");
  if (choice === "daily") await showPageSheet(pageRef("dailySummary", { chatId }), "dailySummarySection");
}
