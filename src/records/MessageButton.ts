/** A button of an inline keyboard or of a reply keyboard. */
export interface MessageButton {
  /** Never empty. */
  readonly text: string;
  /** TDLib's name, such as "inlineKeyboardButtonTypeUrl"; may be empty. */
  readonly type: string;
  readonly url?: string;
  /** The payload of a callback, in Base64 as TDLib gives and takes it. */
  readonly data?: string;
  readonly userId?: number;
  readonly copyText?: string;
  readonly query?: string;
  readonly isKeyboardButton: boolean;
}

export interface ReplyKeyboardMarkup {
  readonly rows: readonly (readonly MessageButton[])[];
  readonly isOneTime: boolean;
}

const callbackTypes = new Set([
  "inlineKeyboardButtonTypeCallback",
  "inlineKeyboardButtonTypeCallbackWithPassword",
  "inlineKeyboardButtonTypeCallbackGame",
  "inlineKeyboardButtonTypeBuy",
]);

export const MessageButton = {
  /** What it says without numbers: those change with what they count, other words are another state. */
  words: ({ text }: MessageButton): string => text.replace(/[\p{N}\s]+/gu, ""),

  isCallback: (button: MessageButton): boolean => callbackTypes.has(button.type),

  isWebApp: (button: MessageButton): boolean =>
    button.type === "inlineKeyboardButtonTypeWebApp" || button.type === "keyboardButtonTypeWebApp",
};
