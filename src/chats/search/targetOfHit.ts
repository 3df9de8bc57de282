import type { ChatTarget } from "../../navigation/Pages.ts";
import { ChatListSelection } from "../model/ChatListSelection.ts";
import { chatDisplayTitle } from "../model/chatDisplayTitle.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import type { SearchHit } from "./SearchHit.ts";

/** The chat that a result leads to; for a person without one it is made. Fails when Telegram refuses that. */
export async function targetOfHit(
  hit: Exclude<SearchHit, { kind: "archive" }>,
  store: ChatStore,
): Promise<ChatTarget | undefined> {
  if (hit.kind === "message") {
    const { chatId = 0, id: messageId } = hit.message;
    const source = store.find(chatId);
    return { chatId, title: source ? chatDisplayTitle(source) : "", messageId };
  }
  const chat = hit.kind === "chat" ? hit.chat : await store.openPrivateChat(hit.user.id);
  return chat && ChatListSelection.fromChat(chat);
}
