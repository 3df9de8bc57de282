/*
 * Renders its children right away and opens the terms sheet on top from an effect, so what holds
 * the user back is a sheet that can't be dismissed, not missing content.
 */
import { type ReactNode, useEffect } from "react";
import { showTelegramTermsSheet } from "../auth/terms/showTelegramTermsSheet.tsx";
import type { Preferences } from "../platform/Preferences.ts";
import { PrefsMigration } from "../platform/PrefsMigration.ts";

const acceptedKey = "zelk.terms.accepted.v2";

/** Nobody uses the program before they agreed to the terms, once. */
export function FirstLaunchTermsGate(props: { preferences: Preferences; children: ReactNode }) {
  const { preferences, children } = props;
  useEffect(() => {
    if (PrefsMigration.getBool(preferences, acceptedKey)) return;
    void showTelegramTermsSheet({
      isDismissible: false,
      enableDrag: false,
      // Stored only on acceptance: whoever quits before that is asked again at the next start.
      onAccept: () => preferences.set(acceptedKey, true),
    });
  }, [preferences]);
  return children;
}
