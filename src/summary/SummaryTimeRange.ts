/** Which of a chat's messages a summary covers: the last 24 hours, the last 7 days, or the latest 80. */
export type SummaryTimeRange = "hours24" | "days7" | "recent80";
