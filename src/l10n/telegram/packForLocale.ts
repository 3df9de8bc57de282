import type { Locale } from "../Locale.ts";
import { optionFor } from "../supportedLocales.ts";
import type { TelegramLanguagePackOption } from "./TelegramLanguagePackOption.ts";

/** The offered pack that fits the program's language best; English when none does. */
export function packForLocale(packs: readonly TelegramLanguagePackOption[], locale: Locale): string {
  const candidates = candidatesFor(locale);
  const exact = candidates.find((id) => packs.some((pack) => pack.id === id));
  if (exact) return exact;
  for (const candidate of candidates) {
    const similar = packs.find(
      (pack) => pack.id.toLowerCase() === candidate || pack.pluralCode.toLowerCase() === candidate,
    );
    if (similar) return similar.id;
  }
  return "en";
}

function candidatesFor(locale: Locale): string[] {
  const option = optionFor(locale);
  if (option.key === "zhHant") return ["zh-hant", "zh-tw", "zh-hk", "zh"];
  if (option.key === "zhHans") return ["zh-hans", "zh-cn", "zh"];
  return [option.locale.language];
}
