import type { Disposable } from "../base/Disposable.ts";
import { perAccount } from "./perAccount.ts";
import type { TdAccount } from "./TdAccount.ts";

/** How many views show each chat. */
const openChats = perAccount((_: TdAccount) => new Map<number, number>());

/** Tells TDLib that the chat is on screen. TDLib doesn't count, and two views may show the same chat. */
export function keepOpen(td: TdAccount, chatId: number): Disposable {
  const counts = openChats(td);
  counts.set(chatId, (counts.get(chatId) ?? 0) + 1);
  const open = async () => {
    // Without a line TDLib sets out to ask what was missed there. If it ends before it knows, it never hears of deletions.
    if (!td.hasLine) {
      // It forgets the messages of a closed chat after a minute, and tells nothing of them any more.
      const value = { "@type": "optionValueInteger", value: "1800" } as const;
      void td.ask({ "@type": "setOption", name: "message_unload_delay", value });
      await td.whenOnline();
    }
    if (counts.get(chatId)) await td.ask({ "@type": "openChat", chat_id: chatId });
  };
  void open();
  return {
    dispose() {
      const left = (counts.get(chatId) ?? 1) - 1;
      counts.set(chatId, left);
      if (left === 0) void td.ask({ "@type": "closeChat", chat_id: chatId });
    },
  };
}
