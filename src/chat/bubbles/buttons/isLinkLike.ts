import { MessageButton } from "../../../records/MessageButton.ts";

const linkTypes = new Set([
  "inlineKeyboardButtonTypeUrl",
  "inlineKeyboardButtonTypeLoginUrl",
  "inlineKeyboardButtonTypeSwitchInline",
  "inlineKeyboardButtonTypeCopyText",
  "inlineKeyboardButtonTypeUser",
]);

/** Whether the button leads somewhere or takes something along, instead of telling the bot. */
export function isLinkLike(button: MessageButton): boolean {
  const { url, copyText, query, type } = button;
  return MessageButton.isWebApp(button) || Boolean(url || copyText || query) || linkTypes.has(type);
}
