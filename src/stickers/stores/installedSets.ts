import type * as td from "../../../protocol/generated/td.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdJson } from "../../tdlib/TdJson.ts";

export interface InstalledSet {
  readonly id: bigint;
  readonly title: string;
  readonly info: td.stickerSetInfo;
}

/** The account's sets in the user's order; those without an id or a title are left out. */
export async function installedSets(
  account: Pick<TdAccount, "query">,
  type: td.StickerType["@type"],
): Promise<InstalledSet[]> {
  const reply = await account.query({
    "@type": "getInstalledStickerSets",
    sticker_type: { "@type": type },
  });
  return (TdJson.objects(reply, "sets") ?? []).flatMap((info) => {
    const id = TdJson.int64(info, "id");
    const title = TdJson.str(info, "title");
    return id === undefined || title === undefined ? [] : { id, title, info };
  });
}

/** Whether an update tells nothing new. */
export function lists<T>(told: readonly T[], known: readonly T[]): boolean {
  return told.length === known.length && told.every((id, index) => id === known[index]);
}
