/*
 * Turns the entities of a TDLib text into flat records, in the order in which they came, and picks
 * the custom emoji out of such records. Malformed entities are dropped, and so are addresses that
 * are really file names.
 */
import type * as td from "../../../../protocol/generated/td.ts";
import { emptyList } from "../../../base/emptyList.ts";
import { isTdObject, TdJson } from "../../../tdlib/TdJson.ts";
import type { CustomEmojiEntity, MessageTextEntity } from "../../MessageTextEntity.ts";
import { readText, readType } from "../readText.ts";
import { isFileName } from "./isFileName.ts";

export function textEntities(formattedText: td.formattedText | undefined): readonly MessageTextEntity[] {
  const list = formattedText?.entities;
  // Plain texts share one empty list, so they need no array of their own.
  if (!Array.isArray(list) || list.length === 0) return emptyList;
  const entities: MessageTextEntity[] = [];
  for (const element of list) {
    const entity = isTdObject(element) ? textEntity(element) : undefined;
    if (entity && !isNamedFile(formattedText, entity)) entities.push(entity);
  }
  return entities;
}

/** Telegram takes the names of some files for addresses. */
function isNamedFile(
  formattedText: td.formattedText | undefined,
  { type, offset, length }: MessageTextEntity,
): boolean {
  if (type !== "textEntityTypeUrl") return false;
  // Offset and length count UTF-16 units, as slice does, so they cut out the right words even
  // after emoji.
  return isFileName((readText(formattedText, "text") ?? "").slice(offset, offset + length));
}

function textEntity(entity: td.textEntity): MessageTextEntity | undefined {
  const typeObject = TdJson.obj(entity, "type");
  const type = readType(typeObject);
  const offset = TdJson.integer(entity, "offset");
  const length = TdJson.integer(entity, "length");
  // An offset of 0 is valid and therefore compared with undefined, while a length of 0 covers
  // nothing and is dropped like a missing one.
  if (!typeObject || type === undefined || offset === undefined || !length || length < 0) return undefined;
  return {
    offset,
    length,
    type,
    url: readText(typeObject, "url"),
    userId: TdJson.integer(typeObject, "user_id"),
    customEmojiId: TdJson.int64(typeObject, "custom_emoji_id"),
    language: readText(typeObject, "language"),
    time: typeObject["@type"] === "textEntityTypeDateTime" ? typeObject : undefined,
  };
}

/** In the order of the text, repeats kept. */
export function customEmojiEntitiesFrom(
  entities: readonly MessageTextEntity[],
): readonly CustomEmojiEntity[] {
  const result: CustomEmojiEntity[] = [];
  for (const { customEmojiId } of entities) {
    if (customEmojiId !== undefined) result.push({ customEmojiId });
  }
  // Again the shared empty list when no entity has an id.
  return result.length > 0 ? result : emptyList;
}
