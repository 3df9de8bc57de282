import type * as td from "../../protocol/generated/td.ts";
import { local, mixed, refuse, server } from "../core/requests.ts";
import { needAccess } from "../state/access.ts";
import type { Chat } from "../state/Chat.ts";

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

export function checkPage({ offset, limit, from_message_id }: Page): void {
  if (limit <= 0) refuse(400, "Parameter limit must be positive");
  if (offset > 0) refuse(400, "Parameter offset must be non-positive");
  if (offset < -limit) refuse(400, "Parameter offset must be greater than or equal to -limit");
  if (offset <= -100) refuse(400, "Parameter offset must be greater than -100");
  if (from_message_id < 0) refuse(400, "Invalid value of parameter from_message_id specified");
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
  const from = request.from_message_id || Number.MAX_SAFE_INTEGER;
  function* within(messages: Iterable<td.message>) {
    for (const message of messages) {
      if (message.id < range.from || message.id > range.to) return;
      if (accepts(message)) yield message;
    }
  }
  const newer = first(within(chat.messages.forwards(from - 1)), -offset).reverse();
  const older = first(within(chat.messages.backwards(from)), Math.max(0, limit + offset));
  return [...newer, ...older];
}

export const messagesOf = (messages: td.message[], total = messages.length): td.messages => ({
  "@type": "messages",
  total_count: total,
  messages,
});

export const messageIn = (chat: Chat, id: number): td.message =>
  chat.messages.get(id) ?? chat.scheduled.get(id) ?? refuse(404, "Not Found");

/** The locally known stretch that a page would come from; an unknown message has none. */
function localRange(chat: Chat, from: number) {
  return chat.known.around(from || Number.MAX_SAFE_INTEGER);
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
      const range = localRange(chat, request.from_message_id);
      const known = range ? page(chat, request, range) : [];
      if (request.only_local || known.length > 0) return messagesOf(known);
      await account.askServer("getChatHistory");
      const loaded = page(chat, request);
      const oldest = loaded.at(-1);
      const newest = loaded[0];
      if (oldest && newest) {
        const reachesTop = chat.messages.idsBelow(oldest.id).next().done;
        const reachesEnd = newest.id === chat.messages.newest?.id;
        const to = request.from_message_id || Number.POSITIVE_INFINITY;
        chat.known.add(
          reachesTop ? 0 : oldest.id,
          reachesEnd ? Number.POSITIVE_INFINITY : Math.max(newest.id, to),
        );
      }
      return messagesOf(loaded);
    },

    async getMessage(account, { chat_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      if (!chat.known.around(message_id)) await account.askServer("getMessage");
      return messageIn(chat, message_id);
    },

    async getMessages(account, { chat_id, message_ids }) {
      const chat = account.world.chats.get(chat_id);
      if (message_ids.some((id) => !chat.known.around(id))) await account.askServer("getMessages");
      const found = message_ids.map((id) => chat.messages.get(id) ?? null);
      return messagesOf(found as td.message[], message_ids.length);
    },

    async getRepliedMessage(account, { chat_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      const message = messageIn(chat, message_id);
      const { reply_to, content } = message;
      if (content["@type"] === "messagePinMessage") return messageIn(chat, content.message_id);
      if (reply_to?.["@type"] !== "messageReplyToMessage") return refuse(404, "Not Found");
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
