import type { Navigator } from "../navigation/Navigator.ts";
import type { CreatedChat } from "./NewChat.ts";

/** Shows the conversation in place of all pages that led to it. */
export function openNewChat(
  navigator: Navigator,
  { chatId, title }: Pick<CreatedChat, "chatId" | "title">,
): void {
  navigator.popToRoot();
  void navigator.push("chat", { chatId, title });
}
