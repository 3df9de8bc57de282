import type { draftMessage } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { conversationKey } from "../conversationKey.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { ChatMemory } from "./ChatMemory.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";
import { DraftReturns } from "./DraftReturns.ts";
import { presentDraft } from "./presentDraft.ts";

interface StrandedDraft {
  /** None when the user emptied the field. */
  readonly draft_message?: draftMessage;
  /** The text that Telegram had before. */
  readonly base?: string;
}

const drafts = new ChatMemory<StrandedDraft>("strandedDraft");
/** Texts whose chat's draft wasn't known when they had to be kept: they go behind it. */
const additions = new ChatMemory<StrandedDraft>("strandedText");

/** Keeps a draft until Telegram's library has it for certain. */
export function strandDraft(
  td: TdAccount,
  chatId: number,
  draft: ComposedText,
  base: string,
  topicId?: number,
): void {
  drafts.set(td, chatId, { ...stranded(chatId, draft, topicId), base }, topicId);
}

export function releaseDraft(td: TdAccount, chatId: number, topicId?: number): void {
  drafts.set(td, chatId, undefined, topicId);
}

/** Keeps a text that belongs behind the chat's draft; an empty one takes it back. */
export function strandText(td: TdAccount, chatId: number, text: ComposedText, topicId?: number): void {
  additions.set(td, chatId, text.text === "" ? undefined : stranded(chatId, text, topicId), topicId);
}

function stranded(chatId: number, draft: ComposedText, topicId?: number): StrandedDraft {
  const { draft_message } = draftRequest(chatId, draft, topicId);
  return { draft_message: draft_message as draftMessage | undefined };
}

/** The draft as Telegram tells it, with what it refused to keep or hasn't answered yet. */
export function withStranded(
  td: TdAccount,
  chatId: number,
  present: ComposedText,
  topicId?: number,
): ComposedText {
  const own = drafts.get(td, chatId, topicId);
  return own ? merged(present, draftOf(own.draft_message), own.base) : present;
}

/** Gives the account the texts that an earlier run couldn't save. */
export async function returnStrandedDrafts(td: TdAccount): Promise<void> {
  const conversations = [...drafts.conversationsOf(td), ...additions.conversationsOf(td)];
  const different = new Map(
    conversations.map((conversation) => [
      conversationKey(conversation.chatId, conversation.topicId),
      conversation,
    ]),
  );
  await Promise.all(
    [...different.values()].map((conversation) => {
      const work = () => returnDraft(td, conversation);
      // A chat that is opened meanwhile waits for its text, but not for a topic that may never be told.
      return conversation.topicId === undefined ? DraftReturns.of(td, conversation.chatId).run(work) : work();
    }),
  );
}

async function returnDraft(
  td: TdAccount,
  { chatId, topicId }: { chatId: number; topicId?: number },
): Promise<void> {
  const present = await presentDraft(td, chatId, topicId);
  const addition = draftOf(additions.get(td, chatId, topicId)?.draft_message);
  let draft = withStranded(td, chatId, draftOf(present), topicId);
  // The last run may have ended before it heard that the text is there.
  const isThere = `\n${draft.text}`.endsWith(`\n${addition.text}`);
  if (addition.text !== "" && !isThere) draft = joined(draft, addition);
  await td.query(draftRequest(chatId, draft, topicId));
  drafts.set(td, chatId, undefined, topicId);
  additions.set(td, chatId, undefined, topicId);
}

/** Telegram's draft and ours. When it still has what ours was made of, ours is the newer one; clocks may differ. */
function merged(present: ComposedText, own: ComposedText, base: string | undefined): ComposedText {
  if (present.text === base || own.text.includes(present.text)) return own;
  return present.text.includes(own.text) ? present : joined(present, own);
}
