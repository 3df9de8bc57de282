import type { Account } from "../../../models/Account.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { ChatOutbox } from "../outbox/ChatOutbox.ts";
import { mediaKind } from "../sending/mediaKind.ts";
import { type FormContents, formsOfChat } from "./FormContents.ts";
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
  takePictures(td, from, to);
  Writing.of(account, from.chatId, from.topicId).leadTo(Writing.of(account, to.chatId, to.topicId));
}

/** Only topics have posts: elsewhere their pictures go on as picked files. */
function takePictures(td: TdAccount, from: Conversation, to: Conversation): void {
  const pictures = unfinishedForm(td, "pictures", from);
  const media = unfinishedForm(td, "media", to);
  const items = pictures.content?.map((path) => ({ path, size: 0, kind: mediaKind(path, true) }));
  if (!items) return;
  const batch = {
    id: crypto.randomUUID(),
    items,
    caption: "",
    sendAsFile: false,
    quality: "compressed",
  } as const;
  pictures.keep(undefined);
  media.keep([...(media.content ?? []), batch]);
}
