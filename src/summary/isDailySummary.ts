import type { message } from "../../protocol/generated/td.ts";

/** How `dailyCaption` begins in each language: others, and other machines of the user's, may have another one. */
const beginning =
  /^(?:Daily summary|Chat summary|Tageszusammenfassung|Überblick|Resumen(?: diario)?|Résumé(?: du jour)?|今日の要約|チャットの要約|일일 요약|채팅 요약|每日摘要|聊天摘要) · /;

export const isDailySummary = ({ content }: Pick<message, "content">): boolean =>
  content["@type"] === "messagePhoto" && beginning.test(content.caption.text);
