import type { Disposable } from "../base/Disposable.ts";
import type { TdAccount } from "./TdAccount.ts";

/** Tells TDLib that a view shows the chat. It counts them, so each has to end what it began. */
export function keepOpen(td: TdAccount, chat_id: number): Disposable {
  let isShown = true;
  let isOpen = false;
  const open = async () => {
    // Without a line TDLib sets out to ask what was missed there. If it ends before it knows, it never hears of deletions.
    if (!td.hasLine) {
      // It forgets the messages of a closed chat after a minute, and tells nothing of them any more.
      const value = { "@type": "optionValueInteger", value: "1800" } as const;
      void td.ask({ "@type": "setOption", name: "message_unload_delay", value });
      await td.whenOnline();
    }
    if (!isShown) return;
    isOpen = true;
    // What TDLib refused it doesn't count: to close it would end another view.
    if (!(await td.ask({ "@type": "openChat", chat_id }))) isOpen = false;
  };
  void open();
  return {
    dispose() {
      isShown = false;
      if (isOpen) void td.ask({ "@type": "closeChat", chat_id });
      isOpen = false;
    },
  };
}
