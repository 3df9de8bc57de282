import type { Message } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

export type FailedMessages = readonly [Message, ...Message[]];

/** What TDLib keeps as failed messages in a chat: the oldest first, those of an album together. */
export async function findFailed(td: TdAccount, chat_id: number): Promise<readonly FailedMessages[]> {
  const filter = { "@type": "searchMessagesFilterFailedToSend" } as const;
  const page = { query: "", from_message_id: 0, offset: 0, limit: 100, filter };
  const found = await td.ask({ "@type": "searchChatMessages", chat_id, ...page });
  const albums = new Map<string, [Message, ...Message[]]>();
  for (const message of found?.messages.toReversed() ?? []) {
    const key = message.media_album_id === "0" ? `message ${message.id}` : message.media_album_id;
    const album = albums.get(key);
    if (album) album.push(message);
    else albums.set(key, [message]);
  }
  return [...albums.values()];
}
