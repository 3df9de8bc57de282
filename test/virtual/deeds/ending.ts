import type { Walk } from "../Walk.ts";
import type { Deed } from "./Deed.ts";
import { echo, send } from "./writing.ts";

function cutOrMend(walk: Walk): void {
  const { machine } = walk;
  walk.note(machine.isOffline ? "the line is back" : "the line is cut");
  machine.setOffline(!machine.isOffline);
}

/** The library dies soon after something was said. */
async function loseLibrary(walk: Walk): Promise<void> {
  if (walk.random() < 0.7) {
    echo(walk);
    await walk.time.pass(walk.pick([0, 1, 10, 100]));
  }
  await walk.end("library");
}

/**
 * The machine will stop at one of the next things that happen. Most of what matters happens when something is sent.
 */
function light(walk: Walk): void {
  const things = Math.floor(walk.random() ** 2 * 40);
  walk.note(`the machine stops after ${things} things`);
  walk.machine.run.endAfter(things);
  if (walk.random() < 0.7) send(walk);
}

export const ending: readonly Deed[] = [
  { name: "open", often: 10, act: (walk) => walk.open(walk.pick(walk.places)) },
  { name: "line", often: 5, act: cutOrMend },
  { name: "reload", often: 5, act: (walk) => walk.end("reload") },
  { name: "window", often: 3, act: (walk) => walk.end("window") },
  { name: "library", often: 5, act: loseLibrary },
  { name: "machine", often: 6, act: light },
];
