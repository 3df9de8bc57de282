import { platform } from "../platform/Platform.ts";
import { type Locale, localeFromTag } from "./Locale.ts";
import { english } from "./supportedLocales.ts";

/** The language of the machine; the browser's when the host doesn't know it. */
export function deviceLocale(): Locale {
  // A host may add the character set, as in "zh_TW.UTF-8".
  const name = platform().device.localeName.replace(/[.@].*$/, "");
  return localeFromTag(name) ?? localeFromTag(globalThis.navigator?.language) ?? english.locale;
}
