import { reportError } from "../../base/reportError.ts";
import type { Preferences } from "../Preferences.ts";

/** Earlier versions kept what Telegram didn't have yet in the browser, by kind, user and conversation. */
const words = /^(refusedMessages|strandedDraft|strandedText|unsentEdits|unsentReplies|unsentPost):\d+:/;

/** Moves it into the preferences under the same keys, where the user's account finds it. */
export function takeOldWords(preferences: Preferences, storage: Storage): void {
  for (const key of Object.keys(storage)) {
    if (!words.test(key)) continue;
    preferences.set(key, storage.getItem(key)!).then(() => storage.removeItem(key), reportError);
  }
}
