import type { ChatTarget } from "../../navigation/Pages.ts";
import { ChatListSelection } from "../model/ChatListSelection.ts";
import type { ChatStore } from "../store/ChatStore.ts";
import type { SearchHit } from "./SearchHit.ts";

/** The chat that a result leads to; for a person without one it is made. Fails when Telegram refuses that. */
export async function targetOfHit(
  hit: Exclude<SearchHit, { kind: "archive" }>,
  store: ChatStore,
): Promise<ChatTarget | undefined> {
  if (hit.kind === "message") {
    return { chatId: hit.chatId, title: hit.sourceTitle || hit.title, messageId: hit.message.id };
  }
  const chat = hit.kind === "chat" ? hit.chat : await store.openPrivateChat(hit.user.id);
  return chat && ChatListSelection.fromChat(chat);
}
