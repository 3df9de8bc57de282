import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { unfinishedForm } from "./UnfinishedForm.ts";

interface Conversation {
  readonly chatId: number;
  readonly topicId?: number;
}

/** Pictures of a post or a comment. Only topics have posts: elsewhere they go on as picked files. */
export function movePictures(
  td: TdAccount,
  from: Conversation & { readonly messageId?: number },
  to: Conversation,
): void {
  const pictures = unfinishedForm(td, "pictures", from);
  if (to.topicId !== undefined) {
    void pictures.moveTo(unfinishedForm(td, "pictures", to));
    return;
  }
  const media = unfinishedForm(td, "media", to);
  // What each of them is comes out when they are shown again.
  const items = pictures.content?.map((path) => ({ path, size: 0, kind: "document" as const }));
  if (!items) return;
  const batch = {
    id: crypto.randomUUID(),
    items,
    caption: "",
    sendAsFile: false,
    quality: "compressed",
  } as const;
  pictures.keep(undefined);
  media.keep([...(media.content ?? []), batch]);
}
