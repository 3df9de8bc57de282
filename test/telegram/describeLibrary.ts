import { describe } from "vitest";
import { findNetworkProblem } from "./line/OwnNetwork.ts";

const problem = findNetworkProblem();
if (problem) console.warn(`\n*** THE REAL TDLIB IS NOT TESTED: ${problem} ***\n`);

/** `describe` for tests on the real library; they are left out where it can't be kept off the network. */
export function describeLibrary(name: string, tests: () => void): void {
  describe.skipIf(problem !== null)(name, tests);
}
