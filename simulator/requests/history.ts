/*
 * Serves chat history and single messages while keeping apart what exists on the server and what
 * the library already has. `chat.messages` holds everything, and `chat.known` holds the ranges of
 * ids that are in the local database. A request is answered from the known ranges if possible;
 * otherwise it waits for the server, and a loaded history page then extends them. After an answer
 * from the database, older messages are fetched in the background, so that scrolling on finds them
 * there.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { local, mixed, refuse, server } from "../core/requests.ts";
import { needAccess } from "../state/access.ts";
import { type Chat, isPossibleId } from "../state/Chat.ts";

/**
 * Stops right after the last item it needs, so a long history isn't walked to its end. A count of
 * zero or less doesn't touch the source at all.
 */
const first = <T>(from: Iterable<T>, count: number): T[] => {
  const result: T[] = [];
  if (count <= 0) return result;
  for (const item of from) {
    result.push(item);
    if (result.length >= count) break;
  }
  return result;
};

interface Page {
  readonly from_message_id: number;
  readonly offset: number;
  readonly limit: number;
}

/**
 * The offset reaches from the start towards newer messages, so it is zero or negative and can't
 * exceed the limit. With a limit of 20, -20 is accepted and -21 refused; -100 is refused whatever
 * the limit.
 */
export function checkPage({ offset, limit, from_message_id }: Page): void {
  if (limit <= 0) refuse(400, "Parameter limit must be positive");
  if (offset > 0) refuse(400, "Parameter offset must be non-positive");
  if (offset < -limit) refuse(400, "Parameter offset must be greater than or equal to -limit");
  if (offset <= -100) refuse(400, "Parameter offset must be greater than -100");
  if (from_message_id < 0 || !isPossibleId(from_message_id))
    refuse(400, "Invalid value of parameter from_message_id specified");
}

/**
 * The messages of a page among those that `accepts` lets through, the newest first. Newer ones that
 * don't exist aren't replaced by older ones.
 */
export function page(
  chat: Chat,
  request: Page,
  range = { from: 0, to: Number.POSITIVE_INFINITY },
  accepts: (message: td.message) => boolean = () => true,
): td.message[] {
  const { offset } = request;
  const limit = Math.min(request.limit, 100);
  // Zero means from the newest message, so it becomes an id above all others.
  const from = request.from_message_id || Number.MAX_SAFE_INTEGER;
  // The page is made of two walks that meet at `from`. With offset -3 and limit 10, up to 3
  // messages come from the forward walk, turned round to be newest first, and up to 7 from the
  // backward one. If only one newer exists, the page has at most 8.
  const newer = first(within(chat.messages.forwards(from - 1), range, accepts), -offset).reverse();
  const older = first(within(chat.messages.backwards(from), range, accepts), Math.max(0, limit + offset));
  return [...newer, ...older];
}

function* within(
  messages: Iterable<td.message>,
  { from, to }: { from: number; to: number },
  accepts: (message: td.message) => boolean = () => true,
): Generator<td.message> {
  for (const message of messages) {
    // The first message outside the range ends the walk, which works because ids run in one
    // direction and the walk starts inside. Messages that `accepts` rejects are merely skipped.
    if (message.id < from || message.id > to) return;
    if (accepts(message)) yield message;
  }
}

export const messagesOf = (messages: td.message[], total = messages.length): td.messages => ({
  "@type": "messages",
  total_count: total,
  messages,
});

export const messageIn = (chat: Chat, id: number): td.message =>
  chat.messages.get(id) ?? chat.scheduled.get(id) ?? refuse(404, "Not Found");

/** So many older messages the library fetches by itself once it has hardly any below what it gave. */
const ahead = 50;
const hardlyAny = 25;

/** What of a page is in the database. Newer messages are there all or not at all. */
function knownPage(chat: Chat, request: Page): td.message[] {
  const { from_message_id: from, offset } = request;
  const range = chat.known.around(from || Number.MAX_SAFE_INTEGER);
  if (!range) return [];
  // A request from the newest message gets only what is at hand, so the first page of a chat can
  // be short, as `atHand` is reset after it.
  if (from === 0) return page(chat, request, { from: Math.max(range.from, chat.atHand), to: range.to });
  const known = page(chat, request, range);
  const reachesEnd = range.to === Number.POSITIVE_INFINITY;
  // If fewer newer messages are known than asked for, there may be a gap, so the page counts as
  // unknown and the server is asked. A range that reaches the end has no gap.
  return reachesEnd || known.filter(({ id }) => id >= from).length >= -offset ? known : [];
}

async function fetchAhead(account: Account, chat: Chat, below: number): Promise<void> {
  const range = chat.known.around(below);
  if (!range || first(within(chat.messages.backwards(below), range), hardlyAny).length === hardlyAny) return;
  await account.askServer("getChatHistory");
  // Looked up again, because other requests may have extended the range during the wait.
  const { from } = chat.known.around(below) ?? range;
  learn(chat, first(chat.messages.backwards(from), ahead), from);
}

/** The library has these from now on, and what they continue. */
function learn(chat: Chat, loaded: readonly td.message[], from: number): void {
  // The loaded messages are newest first, so the last is the oldest. An empty load leaves only the
  // starting point.
  const oldest = loaded.at(-1)?.id ?? from;
  // With nothing below, the range goes down to 0; with nothing above, it becomes endless, so later
  // messages count as known too.
  const reachesTop = chat.messages.idsBelow(oldest).next().done;
  const newest = Math.max(loaded[0]?.id ?? 0, from);
  const reachesEnd = newest >= (chat.messages.newest?.id ?? 0);
  chat.known.add(reachesTop ? 0 : oldest, reachesEnd ? Number.POSITIVE_INFINITY : newest);
}

export const historyRequests = {
  ...local({
    getMessageLocally(account, { chat_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      if (!chat.known.around(message_id)) refuse(404, "Not Found");
      return messageIn(chat, message_id);
    },
  }),

  ...mixed({
    async getChatHistory(account, request) {
      const chat = account.world.chats.get(request.chat_id);
      checkPage(request);
      needAccess(account.world, chat);
      // Must come before `atHand` is reset, since it still needs the old value.
      const known = knownPage(chat, request);
      const oldest = known.at(-1);
      chat.atHand = 0;
      // Runs in the background. Its failure is dropped, because the answer doesn't depend on it.
      if (oldest) void fetchAhead(account, chat, oldest.id).catch(() => {});
      if (oldest || request.only_local) return messagesOf(known);
      await account.askServer("getChatHistory");
      // Read after the wait, so it includes what has arrived meanwhile.
      const loaded = page(chat, request);
      learn(chat, loaded, request.from_message_id);
      return messagesOf(loaded);
    },

    async getMessage(account, { chat_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      needAccess(account.world, chat);
      if (!chat.known.around(message_id)) await account.askServer("getMessage");
      return messageIn(chat, message_id);
    },

    async getMessages(account, { chat_id, message_ids }) {
      const chat = account.world.chats.get(chat_id);
      if (message_ids.some((id) => !chat.known.around(id))) await account.askServer("getMessages");
      // A missing message becomes null in its place, so the answer lines up with the ids asked
      // for.
      const found = message_ids.map((id) => chat.messages.get(id) ?? null);
      return messagesOf(found as td.message[], message_ids.length);
    },

    async getRepliedMessage(account, { chat_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      const message = messageIn(chat, message_id);
      const { reply_to, content } = message;
      if (content["@type"] === "messagePinMessage") return messageIn(chat, content.message_id);
      if (reply_to?.["@type"] !== "messageReplyToMessage") return refuse(404, "Not Found");
      // A reply with chat id 0 is to a message in the same chat.
      const target = account.world.chats.get(reply_to.chat_id || chat_id);
      if (!target.known.around(reply_to.message_id)) await account.askServer("getRepliedMessage");
      return messageIn(target, reply_to.message_id);
    },
  }),

  ...server({
    getChatMessageByDate(account, { chat_id, date }) {
      const chat = account.world.chats.get(chat_id);
      return chat.messages.notAfter(date) ?? refuse(404, "Not Found");
    },

    getChatPinnedMessage(account, { chat_id }) {
      const chat = account.world.chats.get(chat_id);
      const newest = chat.pinnedMessages.at(-1);
      return newest === undefined ? refuse(404, "Not Found") : messageIn(chat, newest);
    },
  }),
};
