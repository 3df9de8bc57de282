import type { Message, MessageContent } from "../../../../protocol/generated/td.ts";
import { forumTopicId } from "../../../records/forumTopicId.ts";
import { messageIdStep } from "../../../tdlib/messageIdStep.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { isDue } from "./isDue.ts";
import { isCopy, isSameContent } from "./isSameContent.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

const page = 100;

/**
 * The messages that became of what an earlier run asked for. TDLib can't say what it was asked: its messages are
 * compared with what was sent. `arrived` are those known to be something else.
 */
export async function findSent(
  td: TdAccount,
  chatId: number,
  asked: readonly OutboxEntry[],
  arrived: readonly number[],
): Promise<ReadonlyMap<OutboxPart, Message>> {
  const found = new Map<OutboxPart, Message>();
  if (asked.length === 0) return found;
  const free = (await ownMessages(td, chatId, asked)).filter(({ id }) => !arrived.includes(id));
  // Pictures of one shape are told apart by their files, as long as these lie where they did.
  for (const mayBeMoved of [false, true]) {
    for (const entry of asked) {
      for (const part of entry.parts) {
        if (found.has(part)) continue;
        const source = await sourceOf(td, part);
        const message = free.find((other) => isFrom(other, td, entry, part, source, mayBeMoved));
        if (!message) continue;
        free.splice(free.indexOf(message), 1);
        found.set(part, message);
      }
    }
  }
  return found;
}

/** What a forwarded message says, by which its copy is known. */
async function sourceOf(td: TdAccount, { content }: OutboxPart): Promise<MessageContent | undefined> {
  if (content["@type"] !== "inputMessageForwarded") return undefined;
  const { from_chat_id: chat_id, message_id } = content;
  return (await td.ask({ "@type": "getMessage", chat_id, message_id }))?.content;
}

/** The user's messages that may be among those asked for, the oldest first. */
async function ownMessages(
  td: TdAccount,
  chat_id: number,
  asked: readonly OutboxEntry[],
): Promise<Message[]> {
  const found: Message[] = [];
  await td.query({ "@type": "getChat", chat_id });
  if (asked.some((entry) => isDue(entry, td.clock))) {
    const after = Math.min(...asked.map(serverIdBefore));
    // What arrives while the pages are read gets a newer id, and may be on none of them.
    const idsOf = (messages?: readonly Message[]) => messages?.map(({ id }) => id).join();
    let messages: Message[] | undefined;
    let before: typeof messages;
    do {
      before = messages;
      messages = await messagesAfter(td, chat_id, after);
    } while (idsOf(before) !== idsOf(messages));
    found.push(...messages);
  }
  if (asked.some(({ sendDate }) => sendDate !== undefined)) {
    const scheduled = await td.query({ "@type": "getChatScheduledMessages", chat_id });
    found.push(...scheduled.messages.filter(isThere));
  }
  return found.filter(({ is_outgoing }) => is_outgoing).sort((a, b) => a.id - b.id);
}

/** What the disk has may end before that message: Telegram knows the rest. */
async function messagesAfter(td: TdAccount, chat_id: number, after: number): Promise<Message[]> {
  const found: Message[] = [];
  let from_message_id = 0;
  for (const only_local of [true, false]) {
    for (let isMoreThere = true; isMoreThere; ) {
      const place = { chat_id, from_message_id, offset: 0, limit: page };
      const { messages } = await td.query({ "@type": "getChatHistory", ...place, only_local });
      const older = messages.filter(isThere).filter(({ id }) => id !== from_message_id);
      const newer = older.filter(({ id }) => id > after);
      found.push(...newer);
      if (newer.length < older.length) return found;
      isMoreThere = older.length > 0;
      from_message_id = older.at(-1)?.id ?? from_message_id;
    }
  }
  return found;
}

/** The id of a message that waited counts for nothing: TDLib gives these anew at each start. */
const serverIdBefore = ({ after = 0 }: OutboxEntry) => after - (after % messageIdStep);

const isThere = (message: Message | null): message is Message => message !== null;

function isFrom(
  message: Message,
  { clock }: TdAccount,
  entry: OutboxEntry,
  part: OutboxPart,
  source: MessageContent | undefined,
  mayBeMoved: boolean,
): boolean {
  const { id, topic_id, scheduling_state, content } = message;
  const { topicId, sendDate } = entry;
  return (
    (scheduling_state ? sendDate !== undefined : isDue(entry, clock) && id > serverIdBefore(entry)) &&
    (topicId === undefined || forumTopicId(topic_id) === topicId) &&
    (source ? isCopy(source, content) : isSameContent(part.content, content, mayBeMoved))
  );
}
