import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { TextEntityInput } from "../records/TextEntityInput.ts";

/** Links, mentions, hashtags and the like, as TDLib finds them in a text. */
export async function foundEntities(td: TdAccount, text: string): Promise<TextEntityInput[]> {
  const reply = await td.execute({ "@type": "getTextEntities", text }).catch(() => null);
  return (reply?.entities ?? []) as TextEntityInput[];
}
