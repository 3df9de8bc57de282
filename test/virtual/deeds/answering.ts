import { forwardMessagesWithOptions } from "../../../src/chat/model/actions/forwardMessages.ts";
import { arrived } from "../shown.ts";
import type { Walk } from "../Walk.ts";
import type { Deed } from "./Deed.ts";

/** The next message answers one that is there, or none. */
function answer(walk: Walk): void {
  const model = walk.model!;
  const there = arrived(model);
  if (model.editing || there.length === 0) return;
  const target = walk.random() < 0.8 ? walk.pick(there.slice(-6)) : undefined;
  walk.note(target ? `answers ${target.id} "${target.text}"` : "answers nothing");
  // That is a part of the draft.
  walk.words.touch(walk.place, walk.time.now, false);
  model.setReply(target);
  if (target) walk.answers.choose(walk.place, target.id, walk.time.now);
  else walk.answers.forget(walk.place);
}

async function forward(walk: Walk): Promise<void> {
  const model = walk.model!;
  const there = arrived(model).filter(({ text, poll, checklist }) => text !== "" && !poll && !checklist);
  const to = walk.pick(walk.places.filter(({ user }) => user === walk.place.user));
  if (there.length === 0) return;
  const { id, text } = walk.pick(there.slice(-6));
  walk.note(`forwards ${id} "${text}" to ${to.title}`);
  const from = walk.chatAt(walk.place);
  const said = walk.say("forward", to, 1);
  said.source = () => from.messages.get(id);
  const way = { sendCopy: false, removeCaption: false };
  const account = walk.accountAt(to);
  const chatId = walk.chatAt(to).id;
  try {
    const delivery = await forwardMessagesWithOptions(account, from.id, [id], way, chatId, async () => true);
    await delivery?.arrived;
  } catch {
    // Whoever forwards is told; it may have arrived all the same.
    said.mayBeGone = 1;
  }
}

export const answering: readonly Deed[] = [
  { name: "answer", often: 6, act: answer },
  { name: "forward", often: 5, act: (walk) => void forward(walk) },
];
