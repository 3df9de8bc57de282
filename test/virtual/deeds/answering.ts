import { forwardMessagesWithOptions } from "../../../src/chat/model/actions/forwardMessages.ts";
import { arrived } from "../shown.ts";
import type { Walk } from "../Walk.ts";
import type { Deed } from "./Deed.ts";
import { places } from "./places.ts";

/** The next message answers one that is there, or none. */
function answer(walk: Walk): void {
  const model = walk.model!;
  const there = arrived(model);
  if (model.editing || there.length === 0) return;
  const target = walk.random() < 0.8 ? walk.pick(there.slice(-6)) : undefined;
  walk.note(target ? `answers ${target.id} "${target.text}"` : "answers nothing");
  model.setReply(target);
}

async function forward(walk: Walk): Promise<void> {
  const model = walk.model!;
  const there = arrived(model).filter(({ text, poll }) => text !== "" && !poll);
  const { title } = walk.pick(places);
  if (there.length === 0) return;
  const { id, text } = walk.pick(there.slice(-6));
  walk.note(`forwards ${id} "${text}" to ${title}`);
  const said = walk.say(`forwarded to ${title}`, 1);
  const way = { sendCopy: false, removeCaption: false };
  const { account } = walk.machine.run;
  const to = walk.chatAt({ title }).id;
  try {
    const delivery = await forwardMessagesWithOptions(account, model.chatId, [id], way, to, async () => true);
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
