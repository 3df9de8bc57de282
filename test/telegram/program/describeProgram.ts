import { afterAll, afterEach, beforeAll } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { type SmallTown, smallTown } from "../smallTown.ts";
import type { Somebody } from "./Somebody.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

interface Given extends SmallTown {
  /** Who sits before the program. */
  readonly mia: Somebody;
  readonly program: TelegramProgram;
}

/** Tests of the whole program over the real library. It starts before the first one and ends after the last. */
export function describeProgram(name: string, tests: (given: Given) => void): void {
  describeLibrary(name, () => {
    const town = smallTown();
    const program = new TelegramProgram(town.telegram);
    tests({ ...town, program, mia: program.user });
    // After what the tests prepare.
    beforeAll(async () => {
      await program.start();
    });
    // A test that failed in a tunnel doesn't leave the others there.
    afterEach(() => town.telegram.line.recover());
    afterAll(() => program.stop());
  });
}
