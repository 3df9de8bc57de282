import { useEffect } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import type { KeptSettings } from "../../tdlib/choices/KeptSettings.ts";

/** Opens settings for a view, and gives what they are now. */
export function useKeptSettings<T extends object>(settings: KeptSettings<T>) {
  useEffect(() => void settings.load(), [settings]);
  const shown = useSelector(settings, (kept) => kept.shown, shallowEqual);
  // Whoever draws `UnknownSettings` is drawn again when loading fails.
  useSelector(settings, (kept) => kept.state);
  /** Telegram doesn't have yet what is shown. */
  const isWaiting = useSelector(settings, (kept) => kept.isWaiting);
  return { settings, shown, isWaiting };
}
