import type { Message } from "../../protocol/generated/td.ts";
import { isSecretChat } from "./isSecretChat.ts";
import { messageIdStep } from "./messageIdStep.ts";
import { perAccount } from "./perAccount.ts";
import type { TdAccount } from "./TdAccount.ts";
import type { TdRequest } from "./TdObject.ts";

type HistoryRequest = Required<TdRequest<"getChatHistory">>;

/** Telegram numbers the messages of supergroups and channels one after the other. */
const isNumbered = (chatId: number) => chatId < -1e12 && !isSecretChat(chatId);
/** So many numbers in a row are often missing because their messages were deleted. */
const mostDeleted = 10;
const mostPerRequest = 100;
/** So many that were never sent are shown at one place. */
const mostUnsent = 50;

/** Messages before which nothing is missing, though many numbers are. */
const soundAt = perAccount((_: TdAccount, __: number) => new Set<number>());

/**
 * A page of a chat, the newest message first, in which nothing is missing.
 *
 * TDLib may lose up to a hundred messages of a chat that it heard of by another one before it had it in its list: from
 * its database it later tells what lies before them as if nothing were between. It has them again once they were asked
 * for by their numbers. A page that may only come from the database ends where some may be missing.
 *
 * Where several messages weren't sent, TDLib's history may end among them, from either side. It goes on when asked from
 * the other one.
 */
export async function chatHistory(td: TdAccount, request: HistoryRequest): Promise<Message[]> {
  const page = await wholePage(td, request);
  const beyond = request.only_local ? undefined : beyondUnsent(request, page);
  if (!beyond) return page;
  const all = new Map([...page, ...(await wholePage(td, beyond))].map((message) => [message.id, message]));
  return [...all.values()].sort((a, b) => b.id - a.id);
}

/** What to ask when a page brings nothing but messages that were never sent. */
function beyondUnsent(request: HistoryRequest, page: readonly Message[]): HistoryRequest | undefined {
  const { from_message_id: from, offset } = request;
  const isOlder = offset === 0;
  const next = page.filter(({ id }) => from === 0 || (isOlder ? id < from : id > from));
  if (next.length === 0 || next.some(({ sending_state }) => !sending_state)) return undefined;
  // Their ids follow that of the message after which they were written.
  const before = numberOf(next[0]!.id) * messageIdStep;
  const place = isOlder
    ? { from_message_id: before, offset: -mostUnsent }
    : { from_message_id: before + messageIdStep };
  return { ...request, ...place, limit: mostPerRequest };
}

async function wholePage(td: TdAccount, request: HistoryRequest): Promise<Message[]> {
  const { chat_id, from_message_id: from, only_local } = request;
  const answer = await td.query(request);
  let page = answer.messages.filter((message) => message !== null);
  if (!isNumbered(chat_id)) return page;
  const sound = soundAt(td, chat_id);
  const isHole = (newer: number, older: number, most = mostDeleted) =>
    numberOf(newer) - numberOf(older) > most + 1 && !sound.has(newer);
  if (only_local) return nextTo(from, page, isHole);
  let mostMissing = mostDeleted;
  for (;;) {
    const ids = page.map(({ id }) => id);
    // Only a page of older messages continues the one that it was asked from.
    if (from > 0 && request.offset === 0) ids.unshift(from);
    const above = ids.findIndex(
      (id, index) => index + 1 < ids.length && isHole(id, ids[index + 1]!, mostMissing),
    );
    if (above < 0) return page;
    const found = await missing(td, chat_id, ids[above]!, ids[above + 1]!);
    if (found.length === 0) sound.add(ids[above]!);
    // Next to what was lost, the few that are missing may be lost as well.
    else mostMissing = 0;
    page = [...page, ...found].sort((a, b) => b.id - a.id);
  }
}

const numberOf = (id: number): number => Math.floor(id / messageIdStep);

/** The messages before a hole that exist after all, as far as one request reaches. */
async function missing(td: TdAccount, chat_id: number, newer: number, older: number): Promise<Message[]> {
  const message_ids: number[] = [];
  for (let number = numberOf(newer) - 1; number > numberOf(older); number--) {
    message_ids.push(number * messageIdStep);
    if (message_ids.length === mostPerRequest) break;
  }
  const { messages } = await td.query({ "@type": "getMessages", chat_id, message_ids });
  return messages.filter((message) => message !== null);
}

/** The messages of a page up to the first hole on either side of one; 0 is after all. */
function nextTo(
  from: number,
  page: readonly Message[],
  isHole: (newer: number, older: number) => boolean,
): Message[] {
  const start = from === 0 ? 0 : page.findIndex(({ id }) => id <= from);
  const split = start < 0 ? page.length : start;
  const near = (messages: readonly Message[]) => {
    let last = from || messages[0]?.id;
    const end = messages.findIndex(({ id }) => {
      const isAfterHole = isHole(Math.max(last!, id), Math.min(last!, id));
      last = id;
      return isAfterHole;
    });
    return end < 0 ? messages : messages.slice(0, end);
  };
  return [...near(page.slice(0, split).reverse()).toReversed(), ...near(page.slice(split))];
}
