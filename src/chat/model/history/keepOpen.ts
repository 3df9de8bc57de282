import type { Disposable } from "../../../base/Disposable.ts";
import type { ChatRequests } from "../ChatRequests.ts";

const openChats = new WeakMap<object, Map<string, number>>();

/** Tells TDLib that the chat is on screen. TDLib doesn't count, and two views may show the same chat. */
export function keepOpen(requests: ChatRequests, chatId: number): Disposable {
  const { client, clientId } = requests;
  const counts = openChats.get(client) ?? new Map<string, number>();
  openChats.set(client, counts);
  const key = `${clientId}:${chatId}`;
  const count = counts.get(key) ?? 0;
  counts.set(key, count + 1);
  if (count === 0) void requests.ask({ "@type": "openChat", chat_id: chatId });
  return {
    dispose() {
      const left = (counts.get(key) ?? 1) - 1;
      counts.set(key, left);
      if (left === 0) void requests.ask({ "@type": "closeChat", chat_id: chatId });
    },
  };
}
