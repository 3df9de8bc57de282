import type { SummaryResult } from "./SummaryResult.ts";

/** How models begin to say that they won't, in the languages that they are asked to answer in. */
const refusal = new RegExp(
  `^(?:${[
    "i(?:['’]m| am) (?:sorry|unable|not able)|(?:sorry|unfortunately),? (?:but )?i\\b|i (?:can(?:['’]t|not| not)|won['’]t) |as an ai\\b",
    "(?:es )?tut mir leid|leider kann ich|ich kann (?:das|dies|diese|ihnen|dir|dabei|leider|nicht)|als (?:ki|sprachmodell)\\b",
    "(?:je suis )?désolé|je ne (?:peux|suis)|en tant qu['’]ia\\b",
    "lo siento|no puedo |como (?:ia|modelo de lenguaje)\\b",
    "(?:很|非常)?抱歉|对不起|對不起|我(?:无法|無法|不能)|作为(?:一个|一個)?(?:ai|人工智能)|作為(?:一個)?(?:ai|人工智慧)",
    "申し訳|すみません|ごめんなさい|お手伝いでき",
    "죄송|미안",
  ].join("|")})`,
  "i",
);

/**
 * Of the web, of mail or of somebody, with and without what goes before the name. A sentence may go on right after it.
 * What begins "@8" is a time.
 */
const address =
  /(?:https?:\/\/|www\.|@(?=\D))[\w-]+(?:\.[\w-]+)*|[\w-]+(?:\.[\w-]+)*\.(?:com|net|org|io|ai|dev|app|cn)\b\/?/gi;

/** "Booking.com" is the name of a company, and leads nowhere: who booked a hotel may mean it without saying so. */
const company = /^[A-Z][\w-]*\.\w+$/;

/**
 * Whether a service speaks of itself: it can't help, or sends its user to an address that it wasn't told. What people said
 * in the chat, who can't find their keys either, it may repeat.
 */
export function isOtherAnswer(
  { title, bullets, todo, raw }: SummaryResult,
  told: readonly string[],
): boolean {
  const talk = told.join("\n").toLowerCase();
  const isTold = (words: string) => talk.includes(words.toLowerCase().replace(/[.。!…/]+$/, ""));
  const lines = [title, todo, ...bullets, ...raw.split("\n")].map((line) => line.trim());
  if (lines.some((line) => refusal.test(line) && !isTold(line))) return true;
  const addresses = raw.match(address) ?? [];
  return !addresses.every(
    (one) => company.test(one) || isTold(one.replace(/^(?:https?:\/\/|@)?(?:www\.)?/i, "")),
  );
}
