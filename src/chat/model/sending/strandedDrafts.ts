import type { draftMessage } from "../../../../protocol/generated/td.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { placeOf } from "../placeOf.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { ChatMemory } from "./ChatMemory.ts";
import { draftOf, draftRequest, joined } from "./composedText.ts";
import { presentDraft } from "./presentDraft.ts";

/** The request that couldn't be sent. */
interface StrandedDraft {
  readonly chat_id: number;
  readonly draft_message: draftMessage;
}

const drafts = new ChatMemory<StrandedDraft>("strandedDraft");
/** Texts whose chat's draft wasn't known when they had to be kept: they go behind it. */
const additions = new ChatMemory<StrandedDraft>("strandedText");

/** Keeps a draft that Telegram's library, which is gone, can't keep any more. */
export function strandDraft(td: TdAccount, chatId: number, draft: ComposedText, topicId?: number): void {
  drafts.set(td, chatId, stranded(chatId, draft, topicId), topicId);
}

/** Keeps a text that belongs behind the chat's draft; an empty one takes it back. */
export function strandText(td: TdAccount, chatId: number, text: ComposedText, topicId?: number): void {
  additions.set(td, chatId, stranded(chatId, text, topicId), topicId);
}

function stranded(chatId: number, draft: ComposedText, topicId?: number): StrandedDraft | undefined {
  return draft.text === "" ? undefined : (draftRequest(chatId, draft, topicId) as unknown as StrandedDraft);
}

/** Gives the account the texts that an earlier run couldn't save. */
export async function returnStrandedDrafts(td: TdAccount): Promise<void> {
  const places = [...drafts.placesOf(td), ...additions.placesOf(td)];
  const different = new Map(places.map((place) => [placeOf(place.chatId, place.topicId), place]));
  // One whose topic can't be asked for doesn't hold up the others.
  await Promise.all([...different.values()].map((place) => returnDraft(td, place)));
}

async function returnDraft(
  td: TdAccount,
  { chatId, topicId }: { chatId: number; topicId?: number },
): Promise<void> {
  const present = await presentDraft(td, chatId, topicId);
  const saved = drafts.get(td, chatId, topicId)?.draft_message;
  const addition = additions.get(td, chatId, topicId)?.draft_message;
  let draft = draftOf(present);
  // The older text is mostly the beginning of the other; a newer one was written elsewhere since.
  if (saved) draft = present && present.date > saved.date ? joined(draft, draftOf(saved)) : draftOf(saved);
  if (addition) draft = joined(draft, draftOf(addition));
  await td.query(draftRequest(chatId, draft, topicId));
  drafts.set(td, chatId, undefined, topicId);
  additions.set(td, chatId, undefined, topicId);
}
