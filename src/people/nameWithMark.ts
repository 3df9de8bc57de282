import { AppStrings } from "../l10n/AppStrings.ts";
import { isSecretChat } from "../tdlib/isSecretChat.ts";

/** A chat's name among other words. The secret chat with somebody has the same one as the ordinary chat. */
export function nameWithMark(chatId: number, name: string): string {
  return isSecretChat(chatId) ? AppStrings.t("secretChatName", { value1: name }) : name;
}
