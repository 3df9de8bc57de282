/** Telegram's public host for short links. */
const telegramLinkHost = "https://t.me";

export function telegramLink(username: string): string {
  return `${telegramLinkHost}/${username}`;
}
