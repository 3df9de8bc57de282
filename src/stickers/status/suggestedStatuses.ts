import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** The custom emoji that Telegram suggests as statuses, each once; empty when there are none to be had. */
export async function suggestedStatuses(td: Pick<TdAccount, "ask">): Promise<readonly bigint[]> {
  const themed = await td.ask({ "@type": "getThemedEmojiStatuses" });
  const ids = themed?.custom_emoji_ids.length
    ? themed.custom_emoji_ids
    : ((await td.ask({ "@type": "getDefaultEmojiStatuses" }))?.custom_emoji_ids ?? []);
  return [...new Set(ids.map(BigInt))].filter((id) => id !== 0n);
}
