/** Changes the words of a text; the blanks and line breaks around them are its own. */
export async function keepingBlanks(
  text: string,
  change: (words: string) => Promise<string>,
): Promise<string> {
  const words = text.trim();
  if (words === "") return text;
  const start = text.indexOf(words);
  return text.slice(0, start) + (await change(words)).trim() + text.slice(start + words.length);
}
