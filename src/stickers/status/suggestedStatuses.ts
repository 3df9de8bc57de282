import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** The custom emoji that Telegram suggests as statuses, each once. Fails when it couldn't be asked. */
export async function suggestedStatuses(td: Pick<TdAccount, "query">): Promise<readonly bigint[]> {
  const themed = await td.query({ "@type": "getThemedEmojiStatuses" }).catch(() => undefined);
  const { custom_emoji_ids: ids } = themed?.custom_emoji_ids.length
    ? themed
    : await td.query({ "@type": "getDefaultEmojiStatuses" });
  return [...new Set(ids.map(BigInt))].filter((id) => id !== 0n);
}
