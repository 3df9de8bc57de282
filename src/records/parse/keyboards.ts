/*
 * Turns TDLib reply markups into rows of buttons, both for inline keyboards and for reply
 * keyboards. The two share buttonRows, which drops malformed entries and then rows with nothing
 * left, so callers never get an empty row.
 */
import type * as td from "../../../protocol/generated/td.ts";
import { emptyList } from "../../base/emptyList.ts";
import { isTdObject, TdJson } from "../../tdlib/TdJson.ts";
import type { MessageButton, ReplyKeyboardMarkup } from "../MessageButton.ts";
import { cleanString, readText, readType } from "./readText.ts";

type ButtonRows = readonly (readonly MessageButton[])[];
type TdButton = td.inlineKeyboardButton | td.keyboardButton;

export function messageButtonRows(markup: td.ReplyMarkup | undefined): ButtonRows {
  return markup?.["@type"] === "replyMarkupInlineKeyboard" ? buttonRows(markup.rows, false) : emptyList;
}

/** None if the keyboard isn't for the user, which TDLib also says once a one-time keyboard has been used. */
export function replyKeyboardMarkup(markup: td.ReplyMarkup | undefined): ReplyKeyboardMarkup | undefined {
  if (markup?.["@type"] !== "replyMarkupShowKeyboard" || !markup.is_personal) return undefined;
  const rows = buttonRows(markup.rows, true);
  // A keyboard that lost all its buttons counts as none, so a result has at least one row.
  return rows.length > 0 ? { rows, isOneTime: TdJson.boolean(markup, "one_time") ?? false } : undefined;
}

export function isReplyKeyboardRemove(markup: td.ReplyMarkup | undefined): boolean {
  return markup?.["@type"] === "replyMarkupRemoveKeyboard";
}

function buttonRows(rows: TdButton[][], isKeyboard: boolean): ButtonRows {
  // The rows are taken straight from the markup and not through TdJson, so their shape is checked
  // here.
  if (!Array.isArray(rows)) return emptyList;
  // Rows are filtered again at the end, because dropping buttons can empty them: a row with one
  // good and one textless button keeps the good one, a row with just a textless one disappears.
  return rows
    .filter((row) => Array.isArray(row))
    .map((row) =>
      row
        .filter((button) => isTdObject(button))
        .map((button) => messageButton(button, isKeyboard))
        .filter((button) => button !== undefined),
    )
    .filter((row) => row.length > 0);
}

function messageButton(button: TdButton, isKeyboardButton: boolean): MessageButton | undefined {
  const text = cleanString(readText(button, "text"));
  if (text === undefined) return undefined;
  const type = TdJson.obj(button, "type");
  // Which of these fields are filled depends on the button type. The copied text is the type's own
  // field, not the label above.
  return {
    text,
    type: readType(type) ?? "",
    url: readText(type, "url"),
    data: readText(type, "data"),
    userId: TdJson.integer(type, "user_id"),
    copyText: readText(type, "text"),
    query: readText(type, "query"),
    isKeyboardButton,
  };
}
