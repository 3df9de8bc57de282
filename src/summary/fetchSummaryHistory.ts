import type * as td from "../../protocol/generated/td.ts";
import { sha256Hex } from "../base/sha256Hex.ts";
import { withTimeout } from "../base/timing.ts";
import type { Account } from "../models/Account.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import { TDParse } from "../records/TDParse.ts";
import { chatHistory } from "../tdlib/chatHistory.ts";
import { isDailyCaption } from "./dailyCaption.ts";
import { mostLines } from "./SummaryApi.ts";
import type { SummaryTimeRange } from "./SummaryTimeRange.ts";
import { summaryLine } from "./summaryLine.ts";

const pageSize = 100;
const mostMessages = 160;
/** TDLib answers with few messages as long as it knows little of a chat. */
const mostRequests = 6;
const timeLimitMs = 20_000;
const fewMessages = 8;

const secondsOfRange: Readonly<Record<SummaryTimeRange, number>> = {
  hours24: 24 * 3600,
  days7: 7 * 24 * 3600,
  recent80: Number.POSITIVE_INFINITY,
};

interface SummaryHistoryBundle {
  /** What was written, oldest first, without names and times. */
  readonly lines: readonly string[];
  /** The newest message: another one makes another summary. 0 without any. */
  readonly anchorMessageId: number;
  /** A short name for all lines: what is corrected or deleted makes another summary, too. */
  readonly words: string;
  /** There is little in the range of time. */
  readonly isSparse: boolean;
}

interface SummaryHistoryRequest {
  readonly chatId: number;
  readonly range: SummaryTimeRange;
  /** Unix time; where the range begins when not given. */
  readonly earliest?: number;
}

/** The latest messages of people in a chat, as far as the user sees them there, as the service gets them. */
export async function fetchSummaryHistory(
  { td, people, unwanted }: Pick<Account, "td" | "people" | "unwanted">,
  { chatId, range, earliest = td.clock.now - secondsOfRange[range] }: SummaryHistoryRequest,
): Promise<SummaryHistoryBundle> {
  const messages = (await latestMessages(td, chatId, earliest))
    .filter(({ date }) => date <= 0 || date >= earliest)
    .map(TDParse.message)
    .filter((message) => message !== undefined)
    .filter((message) => !message.isService && !message.isCall && !isDailySummary(message))
    .filter((message) => !unwanted.has(message));
  const all = messages
    .filter(({ senderId = 0 }) => !people.person(senderId)?.isBot)
    .filter((message, index, all) => !isOneOfMany(message, all[index + 1]))
    .map(summaryLine);
  const lines = all.slice(0, mostLines).reverse();
  return {
    lines,
    anchorMessageId: messages[0]?.id ?? 0,
    words: sha256Hex(lines.join("\n")).slice(0, 16),
    isSparse: range !== "recent80" && messages.length < fewMessages,
  };
}

/** Ten pictures that were sent together would push out as many words. */
function isOneOfMany(
  { mediaAlbumId, isPlaceholder }: ChatMessage,
  earlier: ChatMessage | undefined,
): boolean {
  return mediaAlbumId !== 0n && isPlaceholder && earlier?.mediaAlbumId === mediaAlbumId;
}

/** Else a quiet group would get summaries of summaries for ever. */
function isDailySummary({ contentType, text }: ChatMessage): boolean {
  return contentType === "messagePhoto" && isDailyCaption(text);
}

/** Newest first. */
async function latestMessages(
  account: Account["td"],
  chatId: number,
  earliest: number,
): Promise<td.message[]> {
  const found: td.message[] = [];
  for (let request = 0; request < mostRequests && found.length < mostMessages; request++) {
    const last = found.at(-1);
    if (last && last.date > 0 && last.date < earliest) break;
    const asking = chatHistory(account, {
      "@type": "getChatHistory",
      chat_id: chatId,
      from_message_id: last?.id ?? 0,
      offset: 0,
      limit: pageSize,
      only_local: false,
    });
    const older = (await withTimeout(asking, timeLimitMs)).filter(({ id }) => !last || id < last.id);
    if (older.length === 0) break;
    found.push(...older);
  }
  return found.slice(0, mostMessages);
}
