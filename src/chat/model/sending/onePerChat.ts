import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { placeOf } from "../placeOf.ts";

/**
 * Gives the same object for a chat of an account each time, or for one topic of a forum: it outlives the screen that
 * asked for it first.
 */
export function onePerChat<T>(create: (td: TdAccount, chatId: number, topicId?: number) => T) {
  const all = new WeakMap<TdAccount, Map<string, T>>();
  return (td: TdAccount, chatId: number, topicId?: number): T => {
    const ofAccount = all.get(td) ?? new Map<string, T>();
    all.set(td, ofAccount);
    const place = placeOf(chatId, topicId);
    const one = ofAccount.get(place) ?? create(td, chatId, topicId);
    ofAccount.set(place, one);
    return one;
  };
}
