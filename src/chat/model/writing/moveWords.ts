import type { Account } from "../../../models/Account.ts";
import { ChatOutbox } from "../outbox/ChatOutbox.ts";
import { type FormContents, formsOfChat } from "./FormContents.ts";
import { movePictures } from "./movePictures.ts";
import { unfinishedForm } from "./UnfinishedForm.ts";
import { Writing } from "./Writing.ts";

interface Conversation {
  readonly chatId: number;
  readonly topicId?: number;
}

/** What the user wrote and nobody has goes on where the conversation does. */
export function moveWords(account: Account, from: Conversation, to: Conversation): void {
  const { td } = account;
  if (from.chatId !== to.chatId)
    ChatOutbox.of(account, from.chatId).leadTo(ChatOutbox.of(account, to.chatId));
  for (const kind of formsOfChat)
    void unfinishedForm<keyof FormContents>(td, kind, from).moveTo(unfinishedForm(td, kind, to));
  movePictures(td, from, to);
  Writing.of(account, from.chatId, from.topicId).leadTo(Writing.of(account, to.chatId, to.topicId));
}
