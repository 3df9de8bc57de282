import type { draftMessage } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { ChatMemory } from "./ChatMemory.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";

/** The request that couldn't be sent. */
interface StrandedDraft {
  readonly chat_id: number;
  readonly draft_message: draftMessage;
}

const drafts = new ChatMemory<StrandedDraft>("strandedDraft");
/** Texts whose chat's draft wasn't known when they had to be kept: they go behind it. */
const additions = new ChatMemory<StrandedDraft>("strandedText");

/** Keeps a draft that Telegram's library, which is gone, can't keep any more. */
export function strandDraft(userId: number, chatId: number, draft: ComposedText): void {
  drafts.set(userId, chatId, stranded(chatId, draft));
}

/** Keeps a text that belongs behind the chat's draft; an empty one takes it back. */
export function strandText(userId: number, chatId: number, text: ComposedText): void {
  additions.set(userId, chatId, stranded(chatId, text));
}

function stranded(chatId: number, draft: ComposedText): StrandedDraft | undefined {
  return draft.text === "" ? undefined : (draftRequest(chatId, draft) as unknown as StrandedDraft);
}

/** Gives the account the texts that an earlier run couldn't save. */
export async function returnStrandedDrafts(td: TdAccount, userId: number): Promise<void> {
  for (const chatId of new Set([...drafts.chatsOf(userId), ...additions.chatsOf(userId)])) {
    const { draft_message: present } = await td.query({ "@type": "getChat", chat_id: chatId });
    const saved = drafts.get(userId, chatId)?.draft_message;
    const addition = additions.get(userId, chatId)?.draft_message;
    let draft = draftOf(present);
    // The older text is mostly the beginning of the other; a newer one was written elsewhere since.
    if (saved) draft = present && present.date > saved.date ? joined(draft, draftOf(saved)) : draftOf(saved);
    if (addition) draft = joined(draft, draftOf(addition));
    await td.query(draftRequest(chatId, draft));
    drafts.set(userId, chatId, undefined);
    additions.set(userId, chatId, undefined);
  }
}
