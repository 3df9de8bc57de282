import type * as td from "../../../../protocol/generated/td.ts";
import { isTdObject } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import { maxDepth, readText } from "../readText.ts";
import { richMessageText } from "../rich/richMessageText.ts";
import { isRichText, richTextText } from "../rich/richText.ts";

const textKeys = ["text", "caption", "title", "description"];

/** Fields whose texts are meant for machines. */
const machineKey =
  /^(id|data|code|secret|hash|currency|cryptocurrency.*|.*payload|.*_(id|ids|hash|codes?|amount|type|parameter|date|path|url)|url|path|type|language|credentials|value)$/;

/** Objects whose texts name a file, a pattern or a person's private details, never what the message says. */
const machineTypes = new Set([
  "animation",
  "audio",
  "background",
  "chatPhoto",
  "chatPhotoInfo",
  "document",
  "encryptedCredentials",
  "encryptedPassportElement",
  "file",
  "minithumbnail",
  "orderInfo",
  "photo",
  "sticker",
  "thumbnail",
  "video",
  "videoNote",
  "voiceNote",
]);

/** A number, a currency, or one long run of characters such as an id or Base64. */
const machineText = /^([-+]?[\d.,:]+|[A-Z]{3}|[\w+/=.-]{20,})$/;

/** The first text for people inside a content that the program doesn't know; empty when there is none. */
export function nestedFormattedText(value: unknown, depth = 0): string {
  if (depth > maxDepth) return "";
  if (typeof value === "string") {
    const text = value.trim();
    return text.startsWith("message") ? "" : text;
  }
  if (Array.isArray(value))
    return firstText(value, (element) =>
      isMachineText(element) ? "" : nestedFormattedText(element, depth + 1),
    );
  return isTdObject(value) ? textOfObject(value, depth) : "";
}

function textOfObject(object: TdObject, depth: number): string {
  if (machineTypes.has(readText(object, "@type") ?? "")) return "";
  return (
    textOfKnownClass(object) ||
    firstText(textKeys, (key) => nestedFormattedText(object[key], depth + 1)) ||
    firstText(Object.keys(object), (key) => {
      if (key === "@type" || textKeys.includes(key)) return "";
      const value = object[key];
      const isForMachines = (!isTdObject(value) && machineKey.test(key)) || isMachineText(value);
      return isForMachines ? "" : nestedFormattedText(value, depth + 1);
    })
  );
}

function isMachineText(value: unknown): boolean {
  return typeof value === "string" && machineText.test(value.trim());
}

function textOfKnownClass(object: TdObject): string {
  if (object["@type"] === "formattedText") return readText(object, "text")?.trim() ?? "";
  if (isRichMessage(object)) return richMessageText(object)?.text.trim() ?? "";
  return isRichText(object) ? richTextText(object).trim() : "";
}

function isRichMessage(object: TdObject): object is td.richMessage {
  return object["@type"] === "richMessage";
}

function firstText<T>(candidates: readonly T[], read: (candidate: T) => string): string {
  for (const candidate of candidates) {
    const text = read(candidate);
    if (text !== "") return text;
  }
  return "";
}
