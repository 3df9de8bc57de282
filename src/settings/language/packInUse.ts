import type { TelegramLanguageController } from "../../l10n/telegram/TelegramLanguageController.ts";

/** The name of the pack whose texts are shown; that of the program's language when it isn't listed. */
export function packInUse(
  { packs, activePackId }: Pick<TelegramLanguageController, "packs" | "activePackId">,
  programLanguage: string,
): string | undefined {
  if (activePackId === null) return undefined;
  return packs.find(({ id }) => id === activePackId)?.displayName ?? programLanguage;
}
