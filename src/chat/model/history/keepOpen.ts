import type { Disposable } from "../../../base/Disposable.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";

const openChats = new WeakMap<TdAccount, Map<number, number>>();

/** Tells TDLib that the chat is on screen. TDLib doesn't count, and two views may show the same chat. */
export function keepOpen(td: TdAccount, chatId: number): Disposable {
  const counts = openChats.get(td) ?? new Map<number, number>();
  openChats.set(td, counts);
  const count = counts.get(chatId) ?? 0;
  counts.set(chatId, count + 1);
  if (count === 0) void td.ask({ "@type": "openChat", chat_id: chatId });
  return {
    dispose() {
      const left = (counts.get(chatId) ?? 1) - 1;
      counts.set(chatId, left);
      if (left === 0) void td.ask({ "@type": "closeChat", chat_id: chatId });
    },
  };
}
