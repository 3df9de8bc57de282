import type { Walk } from "../Walk.ts";
import type { Deed } from "./Deed.ts";

/** The machine's clock is put right, or wrong. */
function setClock(walk: Walk): void {
  const hours = walk.pick([-24, -1, -1, 0, 0, 1]);
  walk.note(`the machine's clock is ${hours} hours ahead`);
  walk.time.lead = hours * 3_600_000;
}

/** Somebody comes in with the decoy PIN, and the user after them. What is open stays behind the pad. */
async function comeInAsStranger(walk: Walk): Promise<void> {
  const { run } = walk.machine;
  walk.note("somebody comes in with the decoy PIN");
  run.hideAccounts(true);
  if (run.account.td.slot >= 0) walk.fault("The stranger sees an account");
  await walk.time.pass(walk.pick([0, 100, 5000, 60_000]));
  run.hideAccounts(false);
  walk.note("the user is back");
}

export const minding: readonly Deed[] = [
  { name: "clock", often: 2, act: setClock },
  { name: "decoy", often: 2, act: comeInAsStranger },
];
