import { ChatMessage } from "../../../src/records/ChatMessage.ts";
import { arrived, isForwarded, textOf } from "../shown.ts";
import type { Walk } from "../Walk.ts";
import { wordsIn } from "../Words.ts";
import { type Deed, nothing } from "./Deed.ts";

/** One of the user's last messages. */
function own(walk: Walk): ChatMessage | undefined {
  const all = arrived(walk.model!).filter(
    (message) => message.isOutgoing && !isForwarded(message) && wordsIn(message.text).length > 0,
  );
  return all.length > 0 ? walk.pick(all.slice(-4)) : undefined;
}

function edit(walk: Walk): void {
  const message = own(walk);
  if (!message || walk.model!.editing) return;
  walk.model!.setEdit(message);
  // What was taken back too late is there again, and the user goes on with it.
  for (const word of walk.words.in(message.text)) word.takenBackAt = undefined;
  walk.answers.forget(walk.place);
  if (walk.random() < 0.8) finishEdit(walk);
}

export function finishEdit(walk: Walk): void {
  const model = walk.model!;
  const { id } = model.editing!;
  const word = walk.words.add(walk.place, walk.time.now, { edited: id });
  const text = `${model.draftText} ${word.text}`;
  walk.note(`edits ${id} to "${text}"`);
  // Who writes over words that they haven't seen yet isn't to blame.
  for (const other of walk.words)
    if (other.edited === id && other !== word && !text.includes(other.text)) other.mayBeGone = true;
  model.setDraft(text, []);
  model.editMessageText(id, text, []).catch(nothing);
}

function deleteOne(walk: Walk): void {
  const message = own(walk);
  if (!message) return;
  walk.note(`deletes "${message.text}"`);
  for (const word of walk.words.of(textOf(message), message.id)) word.mayBeGone = true;
  // It may have been the one that was to be answered.
  walk.answers.forget(walk.place);
  walk.model!.deleteMessage(message.id).catch(nothing);
}

/** Takes back what is on its way. */
function takeBack(walk: Walk): void {
  const last = walk.model!.messages.findLast(
    (message) => message.isSending && !isForwarded(message) && wordsIn(message.text).length > 0,
  );
  if (!last) return;
  walk.note(`takes back "${last.text}"`);
  for (const word of walk.words.sentWith(textOf(last))) word.mayBeGone = true;
  for (const word of walk.words.in(textOf(last))) word.takenBackAt = walk.time.now;
  walk.model!.cancelSendingMessage(last.id).catch(nothing);
}

/** Sends a message again that failed. */
export async function retry(walk: Walk): Promise<void> {
  const model = walk.model!;
  const failed = model.messages.filter(ChatMessage.canRetry);
  if (failed.length === 0) return;
  const { id, text } = walk.pick(failed);
  walk.note(`tries ${id} again: "${text}"`);
  for (const one of model.sentAgainWith(id)) {
    const message = model.message(one);
    const text = message ? textOf(message) : "";
    for (const word of walk.words.sentWith(text)) word.isLate = true;
    // What arrived of an album was paid for.
    for (const word of walk.words.in(text)) word.price = model.paidMessageStarCount;
  }
  model.agreeToPrice(model.paidMessageStarCount);
  await model.retryMessage(id).catch(nothing);
}

export const changing: readonly Deed[] = [
  { name: "edit", often: 8, act: edit },
  { name: "delete", often: 3, act: deleteOne },
  { name: "takeBack", often: 3, act: takeBack },
  { name: "retry", often: 5, act: (walk) => void retry(walk) },
];
