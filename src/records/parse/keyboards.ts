import { emptyList } from "../../base/emptyList.ts";
import { isTdObject, TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import type { MessageButton, ReplyKeyboardMarkup } from "../MessageButton.ts";
import { cleanString, readText, readType } from "./readText.ts";

type ButtonRows = readonly (readonly MessageButton[])[];

export function messageButtonRows(markup: TdObject | undefined): ButtonRows {
  return markup && readType(markup) === "replyMarkupInlineKeyboard" ? buttonRows(markup, false) : emptyList;
}

export function replyKeyboardMarkup(markup: TdObject | undefined): ReplyKeyboardMarkup | undefined {
  if (!markup || readType(markup) !== "replyMarkupShowKeyboard") return undefined;
  const rows = buttonRows(markup, true);
  return rows.length > 0 ? { rows, isOneTime: TdJson.boolean(markup, "one_time") ?? false } : undefined;
}

export function isReplyKeyboardRemove(markup: TdObject | undefined): boolean {
  return readType(markup) === "replyMarkupRemoveKeyboard";
}

function buttonRows(markup: TdObject, isKeyboard: boolean): ButtonRows {
  if (!Array.isArray(markup.rows)) return emptyList;
  return markup.rows
    .filter((row): row is unknown[] => Array.isArray(row))
    .map((row) =>
      row
        .filter(isTdObject)
        .map((button) => messageButton(button, isKeyboard))
        .filter((button) => button !== undefined),
    )
    .filter((row) => row.length > 0);
}

function messageButton(button: TdObject, isKeyboardButton: boolean): MessageButton | undefined {
  const text = cleanString(readText(button, "text"));
  if (text === undefined) return undefined;
  const type = TdJson.obj(button, "type") ?? {};
  return {
    text,
    type: readType(type) ?? "",
    url: readText(type, "url") ?? readText(TdJson.obj(type, "web_app"), "url"),
    data: readText(type, "data"),
    userId: TdJson.integer(type, "user_id"),
    copyText: readText(type, "text") ?? readText(TdJson.obj(type, "copy_text"), "text"),
    query: readText(type, "query"),
    isKeyboardButton,
  };
}
