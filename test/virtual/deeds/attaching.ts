import type { Walk } from "../Walk.ts";
import { type Deed, nothing } from "./Deed.ts";

/** Sends pictures with a caption, or files that bear words as their names. */
export async function attach(walk: Walk): Promise<void> {
  const { machine, model, place, time, words } = walk;
  const isFile = walk.random() < 0.5;
  const count = walk.pick([1, 2, 3]);
  const caption = words.add(place, time.now).text;
  const items = Array.from({ length: count }, (_, index) => {
    const name = isFile ? `${words.add(place, time.now).text}pdf` : `${caption}${index}.jpg`;
    return { path: `/${name}`, kind: isFile ? ("document" as const) : ("photo" as const) };
  });
  for (const { path } of items) await machine.files.write(path, new Uint8Array([1]));
  const all = [caption, ...(isFile ? items.map(({ path }) => path) : [])].join(" ");
  walk.note(`sends ${count} ${isFile ? "files" : "pictures"}: ${all}`);
  walk.markSent(all);
  model!.sendMediaBundle({ items, caption, sendAsFile: isFile, quality: "compressed" }).catch(nothing);
}

function speak(walk: Walk): void {
  const { text } = walk.words.add(walk.place, walk.time.now);
  walk.note(`says ${text} aloud`);
  walk.markSent(text);
  walk.model!.sendRecording(new TextEncoder().encode(text), walk.words.count, btoa(text));
}

async function ask(walk: Walk): Promise<void> {
  if (!walk.model!.isInitialLoadDone || !walk.model!.allows("poll")) return;
  const word = walk.words.add(walk.place, walk.time.now);
  walk.note(`asks ${word.text}`);
  // Once refused, it shows no words by which it would be known when it is sent again.
  walk.markSent(word.text, true);
  // The form is still open then, with the question in it.
  await walk.model!.sendPoll(word.text, ["Yes", "No"]).catch(() => {
    word.mayBeGone = true;
  });
}

export const attaching: readonly Deed[] = [
  { name: "attach", often: 8, act: attach },
  { name: "speak", often: 4, act: speak },
  { name: "ask", often: 4, act: (walk) => void ask(walk) },
];
