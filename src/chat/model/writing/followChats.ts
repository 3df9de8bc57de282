import type { Account } from "../../../models/Account.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { ChatOutbox } from "../outbox/ChatOutbox.ts";
import { formsOfChat } from "./FormContents.ts";
import { moveWords } from "./moveWords.ts";
import { UnfinishedComments } from "./UnfinishedComments.ts";
import { unfinishedForm, unfinishedPlaces } from "./UnfinishedForm.ts";
import { Writing } from "./Writing.ts";

/**
 * What was written in a group that became another one goes on there, also when nobody has it open; what was written in a
 * topic that was deleted, in its forum; a comment on a message that was deleted, in its chat. What was written in a secret
 * chat goes with it.
 */
export function followChats(account: Account): void {
  const { td } = account;
  td.updates.listen((update) => {
    if (update["@type"] === "updateBasicGroup") {
      const { id, upgraded_to_supergroup_id: supergroup_id } = update.basic_group;
      if (supergroup_id) void moveOn(account, -id, supergroup_id);
    } else if (update["@type"] === "zelkSecretChatDeleted") {
      Writing.of(account, update.chat_id).forget();
      for (const form of formsIn(td, update.chat_id)) form.keep(undefined);
    } else if (update["@type"] === "updateDeleteMessages" && update.is_permanent && !update.from_cache)
      new UnfinishedComments(account, update.chat_id).release(update.message_ids);
  });
  account.topics.deletions.listen(({ chatId, topicId }) => {
    // Whoever is in the middle of a text takes it along when they are done.
    if (!Writing.of(account, chatId, topicId).isHeld) moveWords(account, { chatId, topicId }, { chatId });
  });
}

async function moveOn(account: Account, chatId: number, supergroup_id: number): Promise<void> {
  const next = await account.td.ask({ "@type": "createSupergroupChat", supergroup_id, force: false });
  if (!next) return;
  if (formsIn(account.td, chatId).length > 0) moveWords(account, { chatId }, { chatId: next.id });
  else ChatOutbox.of(account, chatId).leadTo(ChatOutbox.of(account, next.id));
}

const formsIn = (td: TdAccount, chatId: number) =>
  (["message", "answer", "edit", ...formsOfChat] as const).flatMap((kind) =>
    unfinishedPlaces(td, kind)
      .filter((place) => place.chatId === chatId)
      .map((place) => unfinishedForm(td, kind, place)),
  );
