/*
 * Turns a title into a chat's id: it looks through at most 100 chats in turn, takes the first
 * exact match and throws without one.
 */
import type { TdClient } from "../../../src/tdlib/TdClient.ts";

export async function findChat(client: TdClient, title: string): Promise<number> {
  const { chat_ids } = await client.query({ "@type": "getChats", limit: 100 });
  for (const chat_id of chat_ids as number[]) {
    if ((await client.query({ "@type": "getChat", chat_id })).title === title) return chat_id;
  }
  throw new Error("The chat is missing");
}
