import { copyText } from "../../../components/copyText.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import {
  type ComposedText,
  plainFormats,
  type TextEntityInput,
} from "../../model/records/TextEntityInput.ts";
import type { EntityType } from "../text/ComposerEntity.ts";

const mimeType = "application/x-zelk-text";

export function writeFormatted(data: DataTransfer, { text, entities }: ComposedText): void {
  data.setData("text/plain", text);
  if (entities.length === 0) return;
  data.setData(mimeType, TdJson.encode({ text, entities }));
}

/** Copies at a click: only an event of the browser can take formatting along. */
export function copyFormatted(composed: ComposedText): void {
  const write = (event: ClipboardEvent) => {
    event.preventDefault();
    event.stopImmediatePropagation();
    writeFormatted(event.clipboardData!, composed);
  };
  addEventListener("copy", write, true);
  // Some seconds after the click, the browser only takes a plain text.
  if (!document.execCommand("copy")) void copyText(composed.text);
  removeEventListener("copy", write, true);
}

/** Anybody can put something there: only formatting that the program knows comes in. */
export function readFormatted(data: DataTransfer): ComposedText | undefined {
  const json = data.getData(mimeType);
  if (json === "") return undefined;
  try {
    const { text } = JSON.parse(json) as { text: unknown };
    return typeof text === "string" ? { text, entities: readEntities(json) } : undefined;
  } catch {
    return undefined;
  }
}

/** Those in a JSON object with "entities". */
export function readEntities(json: string): TextEntityInput[] {
  const { entities } = JSON.parse(json) as { entities: unknown };
  return Array.isArray(entities) ? entities.flatMap(readEntity) : [];
}

function readEntity({ offset, length, type }: Record<string, unknown>): TextEntityInput[] {
  const known = readType((type ?? {}) as Record<string, unknown>);
  if (!Number.isInteger(offset) || !Number.isInteger(length) || !known) return [];
  return [{ "@type": "textEntity", offset: offset as number, length: length as number, type: known }];
}

function readType(type: Record<string, unknown>): EntityType | undefined {
  const { "@type": name, url, user_id, language, custom_emoji_id } = type;
  if (plainFormats.has(name)) return { "@type": name } as EntityType;
  if (name === "textEntityTypeTextUrl" && typeof url === "string") return { "@type": name, url };
  if (name === "textEntityTypeMentionName" && Number.isInteger(user_id))
    return { "@type": name, user_id: user_id as number };
  if (name === "textEntityTypePreCode" && typeof language === "string") return { "@type": name, language };
  if (name === "textEntityTypeCustomEmoji" && /^\d+$/.test(String(custom_emoji_id)))
    return { "@type": name, custom_emoji_id: BigInt(String(custom_emoji_id)) };
  return undefined;
}
