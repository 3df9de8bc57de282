/** A link to somebody's public name, on one of Telegram's two hosts, anywhere in a text. */
const publicLink = /(?<![\w.-])(?:telegram\.me|t\.me)\/@?([a-z0-9_]+)/i;

/** The public username that a text names or links to, if it can be one. */
export function usernameOf(text: string): string | undefined {
  const trimmed = text.trim();
  const name = (publicLink.exec(trimmed)?.[1] ?? trimmed).replace(/^@/, "");
  return /^\w{3,32}$/.test(name) ? name : undefined;
}
