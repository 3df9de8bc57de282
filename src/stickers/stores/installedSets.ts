import type * as td from "../../../protocol/generated/td.ts";
import { TdClient } from "../../tdlib/TdClient.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";

export interface InstalledSet {
  readonly id: bigint;
  readonly title: string;
  /** TDLib's "stickerSetInfo". */
  readonly info: TdObject;
}

/** The account's sets in the user's order; those without an id or a title are left out. */
export async function installedSets(type: td.StickerType["@type"]): Promise<InstalledSet[]> {
  const reply = await TdClient.shared.query({
    "@type": "getInstalledStickerSets",
    sticker_type: { "@type": type },
  });
  return (TdJson.objects(reply, "sets") ?? []).flatMap((info) => {
    const id = TdJson.int64(info, "id");
    const title = TdJson.str(info, "title");
    return id === undefined || title === undefined ? [] : { id, title, info };
  });
}
