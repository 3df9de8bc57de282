/** A language with its optional script and country, each in its canonical form ("zh", "Hant", "TW"). */
export interface Locale {
  readonly language: string;
  readonly script?: string;
  readonly country?: string;
}

/** Reads a tag such as "de", "en_US" or "zh-hant-TW". Absent, blank and "system" give none. */
export function localeFromTag(tag: string | null | undefined): Locale | null {
  const text = (tag ?? "").trim().replaceAll("_", "-");
  if (text === "" || text === "system") return null;
  const [language, ...rest] = text.split("-").filter((part) => part.trim() !== "");
  if (language === undefined) return null;
  const script = rest.find((part) => part.length === 4);
  const country = rest.find((part) => part.length === 2 || part.length === 3);
  return {
    language: canonicalLanguage(language),
    ...(script && { script: script.slice(0, 1).toUpperCase() + script.slice(1).toLowerCase() }),
    ...(country && { country: canonicalCountry(country) }),
  };
}

export function localeToTag(locale: Locale): string {
  return [locale.language, locale.script, locale.country].filter(Boolean).join("-");
}

export function isSameLocale(a: Locale | null, b: Locale | null): boolean {
  return a?.language === b?.language && a?.script === b?.script && a?.country === b?.country;
}

/** The platform knows which old codes mean what today ("iw" is "he", "BU" is "MM"). */
function canonicalLanguage(code: string): string {
  try {
    return new Intl.Locale(code).language;
  } catch {
    return code.toLowerCase();
  }
}

function canonicalCountry(code: string): string {
  try {
    return new Intl.Locale(`und-${code}`).region ?? code.toUpperCase();
  } catch {
    return code.toUpperCase();
  }
}
