import { expect } from "vitest";
import { chance } from "../../simulator/core/random.ts";
import { Machine } from "./Machine.ts";
import { VirtualTime } from "./VirtualTime.ts";

/** Runs a test on a machine of its own, on which the program runs and no time passes by itself. */
export async function onMachine(test: (machine: Machine) => Promise<void>): Promise<void> {
  const faults: string[] = [];
  let draws = 0;
  const time = new VirtualTime(Date.UTC(2026, 0, 5, 9), () => chance(1, ++draws));
  const machine = new Machine(time, (fault) => faults.push(fault));
  try {
    await machine.start();
    await test(machine);
  } finally {
    machine.run.end();
    time.end();
  }
  expect(faults).toEqual([]);
}
