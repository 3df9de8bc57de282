import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import { composedText } from "../../model/sending/composedText.ts";

/** For `data-format`: what a piece of text on the screen is, so that a copy of it can be the same. */
export function formatMark(entities: readonly MessageTextEntity[]): string | undefined {
  const kept = composedText({ text: "", entities }).entities;
  return kept.length > 0 ? TdJson.encode({ "@type": "textEntities", entities: kept }) : undefined;
}
