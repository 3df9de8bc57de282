import type { Account } from "../models/Account.ts";

/**
 * Resolves once TDLib has the private chat with a user, which bears the user's own id. TDLib makes it without asking
 * Telegram, so nobody has to wait for it. Fails when there can't be one.
 */
export async function makePrivateChat(
  { td, people }: Pick<Account, "people" | "td">,
  userId: number,
): Promise<void> {
  if (people.chat(userId)) return;
  await td.query({ "@type": "createPrivateChat", user_id: userId, force: true });
}
