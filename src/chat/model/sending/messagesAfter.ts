import type { Message } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

const page = 100;

interface Stretch {
  readonly messages: readonly Message[];
  /** Nothing is missing between them and the message after which they were asked for. */
  readonly isComplete: boolean;
}

/** What stands in a chat after a message, as far as it is on the disk, or as far as Telegram knows. */
export async function messagesAfter(
  td: TdAccount,
  chatId: number,
  after: number,
  onlyLocal: boolean,
): Promise<Stretch> {
  const idsOf = ({ messages }: Stretch) => messages.map(({ id }) => id).join();
  for (let before: Stretch | undefined; ; ) {
    const stretch = await readOnce(td, chatId, after, onlyLocal);
    // What arrives while the pages are read gets a newer id, and may be on none of them.
    if (before && idsOf(before) === idsOf(stretch)) return stretch;
    before = stretch;
  }
}

async function readOnce(
  td: TdAccount,
  chat_id: number,
  after: number,
  only_local: boolean,
): Promise<Stretch> {
  const messages: Message[] = [];
  for (let from_message_id = 0; ; ) {
    const place = { chat_id, from_message_id, offset: 0, limit: page };
    const answer = await td.query({ "@type": "getChatHistory", ...place, only_local });
    const older = answer.messages.filter((one) => one !== null).filter(({ id }) => id !== from_message_id);
    const newer = older.filter(({ id }) => id > after);
    messages.push(...newer);
    if (newer.length < older.length) return { messages, isComplete: true };
    if (older.length === 0) return { messages, isComplete: false };
    from_message_id = older.at(-1)!.id;
  }
}
