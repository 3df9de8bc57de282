/*
 * Builds three actions around `walk.night`: a breakdown stores its handle there, and mending ends
 * that handle and clears it, so no second breakdown can begin in between.
 */
import type { Telegram } from "../Telegram.ts";
import type { Action } from "./Action.ts";

interface Connected {
  readonly telegram: Telegram;
  night: { end: () => void } | null;
}

/** What happens to the line between the program and Telegram. `onAnew` hears when a new connection begins. */
export function lineTroubles<Walk extends Connected>(onAnew?: (walk: Walk) => void): Action<Walk>[] {
  return [
    {
      name: "the line is cut",
      act: (walk) => {
        walk.telegram.line.cut();
        // A cut leaves no handle behind, so it counts as a new connection at once. A breakdown
        // does so only when it ends.
        onAnew?.(walk);
        return undefined;
      },
    },
    {
      name: "the line breaks down",
      when: ({ night }) => !night,
      act: (walk) => {
        walk.night = walk.telegram.line.breakDown();
        return undefined;
      },
    },
    {
      name: "the line is there again",
      often: 10,
      when: ({ night }) => night !== null,
      act: (walk) => {
        walk.night!.end();
        walk.night = null;
        onAnew?.(walk);
        return undefined;
      },
    },
  ];
}
