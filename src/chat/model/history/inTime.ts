import { delay } from "../../../base/timing.ts";

/** How long a chat that opens waits for the server at all: it may be out of reach. */
const openPatience = 1500;

/** The answer, or undefined when it takes too long; it may still come later. */
export function inTime<T>(
  answer: Promise<T> | undefined,
  patience = openPatience,
): Promise<T | undefined> | undefined {
  return answer && Promise.race([answer, delay(patience).then(() => undefined)]);
}
