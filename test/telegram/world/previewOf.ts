import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";

/** What Telegram adds to a text with a link. */
export function previewOf(account: TelegramAccount, text: string): Written<"MessageMedia"> | undefined {
  const webpage = [...account.webPages].find(([address]) => text.includes(address))?.[1];
  return webpage && { _: "messageMediaWebPage", webpage };
}
