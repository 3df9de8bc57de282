import type { Walk } from "../Walk.ts";
import { finishEdit } from "./changing.ts";
import { type Deed, nothing } from "./Deed.ts";

function type(walk: Walk): void {
  const { draftText, editing } = walk.model!;
  if (editing) finishEdit(walk);
  else {
    const { text } = walk.words.add(walk.place, walk.time.now);
    walk.words.touch(walk.place, walk.time.now, false);
    walk.note(`types ${text} behind "${draftText}"`);
    walk.model!.setDraft(`${draftText} ${text}`.trim(), []);
  }
}

/** Writes on and on: nobody waits until the program has time to store it. */
async function typeOn(walk: Walk): Promise<void> {
  for (let left = walk.pick([5, 10, 20]); left > 0 && !walk.machine.run.isDead; left--) {
    type(walk);
    await walk.time.pass(300);
  }
}

/** Leaves half a text in each topic of a forum. */
async function typeInTopics(walk: Walk): Promise<void> {
  for (const place of walk.places.filter(({ topic }) => topic !== undefined)) {
    if (walk.machine.run.isDead) return;
    walk.open(place);
    type(walk);
    await walk.time.pass(walk.pick([0, 100, 1000]));
  }
}

export function send(walk: Walk, date?: Date): void {
  const model = walk.model!;
  if (model.editing) {
    finishEdit(walk);
    return;
  }
  if (model.draftText.trim() === "") type(walk);
  const { text, answered } = model.writing;
  walk.note(`${date ? "schedules" : "sends"} "${text.text}"`);
  walk.markSent(text.text, date !== undefined);
  for (const word of walk.words.in(text.text)) word.answers = answered?.id;
  model.sendFormatted(text.text, text.entities, date).catch(nothing);
}

function schedule(walk: Walk): void {
  if (walk.model!.canSchedule) send(walk, new Date(walk.time.now + walk.pick([3_600_000, 86_400_000])));
}

/** Says the same again. */
export function echo(walk: Walk): void {
  const { model, place } = walk;
  if (model!.editing || model!.draftText !== "") return;
  const count = walk.pick([1, 3]);
  walk.note(`says ok ${count} times`);
  walk.say("ok", place, count);
  walk.answers.forget(place);
  for (let said = 0; said < count; said++) {
    model!.setDraft("ok", []);
    model!.sendFormatted("ok", []).catch(nothing);
  }
}

export const writing: readonly Deed[] = [
  { name: "type", often: 20, act: type },
  { name: "typeOn", often: 2, act: typeOn },
  { name: "topics", often: 3, act: typeInTopics },
  { name: "send", often: 20, act: (walk) => send(walk) },
  { name: "schedule", often: 4, act: schedule },
  { name: "echo", often: 8, act: echo },
];
