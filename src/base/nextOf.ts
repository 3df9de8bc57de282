import type { BroadcastView } from "./Broadcast.ts";

/** Resolves with the next value. */
export function nextOf<T>(broadcast: BroadcastView<T>): Promise<T> {
  return new Promise((resolve) => {
    const listening = broadcast.listen((value) => {
      listening.dispose();
      resolve(value);
    });
  });
}
