import { useEffect, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import type { KeptSettings } from "./KeptSettings.ts";

/** Settings for as long as a view is shown, and what they are now. */
export function useKeptSettings<T extends object>(make: () => KeptSettings<T>) {
  const [settings] = useState(make);
  useEffect(() => () => settings.dispose(), [settings]);
  const shown = useSelector(settings, (kept) => kept.shown, shallowEqual);
  // Whoever draws `UnknownSettings` is drawn again when loading fails.
  useSelector(settings, (kept) => kept.state);
  return { settings, shown };
}
