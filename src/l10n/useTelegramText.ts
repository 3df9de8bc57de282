import { useMemo } from "react";
import { useSelector } from "../base/useSelector.ts";
import { packTexts } from "./telegram/packTexts.ts";
import { telegramText } from "./telegramText.ts";
import { useL10n } from "./useL10n.ts";

/** `telegramText` for a view, which draws itself again when a language or a pack's text changes. */
export function useTelegramText(): typeof telegramText {
  const { localizations } = useL10n();
  const texts = useSelector(packTexts, (current) => current.value);
  return useMemo<typeof telegramText>(
    () => (key, params) => telegramText(key, params),
    [localizations, texts],
  );
}
