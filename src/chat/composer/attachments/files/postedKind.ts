import type { PostedKind } from "../../../model/header/PostingRights.ts";
import type { ComposerLocalMediaKind } from "../../../model/records/MediaSendResult.ts";

/** What a file is to those who say what a chat takes. */
export function postedKind(kind: ComposerLocalMediaKind, sendAsFile = false): PostedKind {
  if (sendAsFile) return "document";
  return kind === "animation" ? "sticker" : kind;
}
