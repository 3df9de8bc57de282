import { TdJson } from "../../../tdlib/TdJson.ts";
import type { ChatRequests } from "../ChatRequests.ts";
import type { TextEntityInput } from "../records/TextEntityInput.ts";

/** Links, mentions, hashtags and the like, as TDLib finds them in a text. */
export async function foundEntities({ client }: ChatRequests, text: string): Promise<TextEntityInput[]> {
  const reply = await client.execute({ "@type": "getTextEntities", text }).catch(() => null);
  return ((reply && TdJson.objects(reply, "entities")) ?? []) as unknown as TextEntityInput[];
}
