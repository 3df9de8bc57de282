/** As far as the tests need it. */
export function languageOf(text: string): string {
  if (/\p{Script=Han}/u.test(text)) return "zh";
  if (/\p{Script=Arabic}/u.test(text)) return "ar";
  return /\b(der|die|das|und|nicht)\b/i.test(text) ? "de" : "en";
}

/**
 * What the services make of a text: each line is marked, so that anybody can see into which language it went and how it was
 * cut. One that is in that language stays.
 */
export const translated = (text: string, language: string): string =>
  languageOf(text) === language ? text : text.replace(/^.*\S.*$/gm, `${language}«$&»`);
