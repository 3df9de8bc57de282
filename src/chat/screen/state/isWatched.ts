import { lifecycleState } from "../../../platform/AppLifecycle.ts";
import type { TranscriptView } from "./TranscriptView.ts";

/** Nobody reads what is covered, or in a window that they left. */
export function isWatched(view: Pick<TranscriptView, "isOnScreen"> | null): boolean {
  return !!view?.isOnScreen && lifecycleState() === "resumed";
}
