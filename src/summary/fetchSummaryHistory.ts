import type * as td from "../../protocol/generated/td.ts";
import { Reader } from "../base/Reader.ts";
import { sha256Hex } from "../base/sha256Hex.ts";
import { withTimeout } from "../base/timing.ts";
import type { Account } from "../models/Account.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import { TDParse } from "../records/TDParse.ts";
import { chatHistory } from "../tdlib/chatHistory.ts";
import { messageIdStep } from "../tdlib/messageIdStep.ts";
import { isDailySummary } from "./isDailySummary.ts";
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

/** A part of a chat's history, as it was when it was read. */
export interface SummarySource {
  /** Unix time of its beginning. */
  readonly earliest: number;
  /** The newest message. 0 without any. */
  readonly anchorMessageId: number;
  /** A short name for all that was written there: it is another one once something was corrected or withdrawn. */
  readonly words: string;
}

export const summarySource = {
  earliest: Reader.number,
  anchorMessageId: Reader.number,
  words: Reader.text,
};

interface SummaryHistoryBundle {
  readonly source: SummarySource;
  /** What was written, oldest first, without names and times. */
  readonly lines: readonly string[];
  /** There is little in the range of time. */
  readonly isSparse: boolean;
}

interface SummaryHistoryRequest {
  readonly chatId: number;
  readonly range: SummaryTimeRange;
  /** Unix time; where the range begins when not given. */
  readonly earliest?: number;
  /** A message, after which nothing counts. */
  readonly newest?: number;
}

type Reading = Pick<Account, "td" | "people" | "unwanted">;

/** The latest messages of people in a chat, as far as the user sees them there, as the service gets them. */
export async function fetchSummaryHistory(
  { td, people, unwanted }: Reading,
  {
    chatId,
    range,
    earliest = Math.max(0, td.clock.now - secondsOfRange[range]),
    newest,
  }: SummaryHistoryRequest,
): Promise<SummaryHistoryBundle> {
  const messages = (await latestMessages(td, chatId, earliest, newest))
    .filter(({ date }) => date <= 0 || date >= earliest)
    // Else a quiet group would get summaries of summaries for ever.
    .filter((message) => !isDailySummary(message))
    .map(TDParse.message)
    .filter((message) => message !== undefined)
    .filter((message) => !message.isService && !message.isCall)
    .filter((message) => !unwanted.has(message));
  const all = messages
    .filter(({ senderId = 0 }) => !people.person(senderId)?.isBot)
    .filter((message, index, all) => !isOneOfMany(message, all[index + 1]))
    .map(summaryLine);
  const lines = all.slice(0, mostLines).reverse();
  return {
    lines,
    source: {
      earliest,
      anchorMessageId: messages[0]?.id ?? 0,
      words: sha256Hex(lines.join("\n")).slice(0, 16),
    },
    isSparse: range !== "recent80" && messages.length < fewMessages,
  };
}

/**
 * The part of the history that was summarised before, as long as it still says the same: nobody pays for another summary
 * because the oldest messages have grown older. Else what there is now.
 */
export async function fetchKnownHistory(
  account: Reading,
  request: SummaryHistoryRequest,
  known: (Partial<SummarySource> & Pick<SummaryHistoryRequest, "newest">) | undefined,
): Promise<SummaryHistoryBundle> {
  if (known) {
    const { earliest, newest, anchorMessageId, words } = known;
    const again = await fetchSummaryHistory(account, { ...request, earliest, newest });
    if (again.source.words === words && again.source.anchorMessageId === anchorMessageId) return again;
  }
  return fetchSummaryHistory(account, request);
}

/** Ten pictures that were sent together would push out as many words. */
function isOneOfMany(
  { mediaAlbumId, isPlaceholder }: ChatMessage,
  earlier: ChatMessage | undefined,
): boolean {
  return mediaAlbumId !== 0n && isPlaceholder && earlier?.mediaAlbumId === mediaAlbumId;
}

/** Newest first. */
async function latestMessages(
  account: Account["td"],
  chatId: number,
  earliest: number,
  newest?: number,
): Promise<td.message[]> {
  const found: td.message[] = [];
  const start = newest ? newest + messageIdStep : 0;
  for (let request = 0; request < mostRequests && found.length < mostMessages; request++) {
    const last = found.at(-1);
    if (last && last.date > 0 && last.date < earliest) break;
    const asking = chatHistory(account, {
      "@type": "getChatHistory",
      chat_id: chatId,
      from_message_id: last?.id ?? start,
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
