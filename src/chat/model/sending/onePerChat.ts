import type { TdAccount } from "../../../tdlib/TdAccount.ts";

/** Gives the same object for a chat of an account each time: it outlives the screen that asked for it first. */
export function onePerChat<T>(create: (td: TdAccount, chatId: number) => T) {
  const all = new WeakMap<TdAccount, Map<number, T>>();
  return (td: TdAccount, chatId: number): T => {
    const ofAccount = all.get(td) ?? new Map<number, T>();
    all.set(td, ofAccount);
    const one = ofAccount.get(chatId) ?? create(td, chatId);
    ofAccount.set(chatId, one);
    return one;
  };
}
