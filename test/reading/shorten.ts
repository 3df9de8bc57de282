import { ReadingWalk } from "./ReadingWalk.ts";

/** What a fault is about, whichever messages it names. */
const kindOf = (fault = "") => fault.replace(/[^a-z ]|\bm\d+/gi, "").slice(0, 30);

/** Leaves out as many steps of a walk as it can without losing its fault, and gives what is left. */
export async function shorten(seed: number, steps: number): Promise<ReadingWalk> {
  const go = async (without: readonly number[]) => {
    const walk = new ReadingWalk(seed, new Set(without.map(String)));
    await walk.go(steps);
    return walk;
  };
  let shortest = await go([]);
  const kind = kindOf(shortest.faults[0]);
  const hasFault = ({ faults }: ReadingWalk) => kindOf(faults[0]) === kind;
  let left = Array.from({ length: shortest.steps }, (_, index) => index + 1);
  const without: number[] = Array.from({ length: steps - left.length }, (_, index) => steps - index);
  while (kind) {
    const tries = await Promise.all(left.map(async (step) => ({ step, walk: await go([...without, step]) })));
    const [found] = tries.filter(({ walk }) => hasFault(walk));
    if (!found) break;
    const needless = tries.filter(({ walk }) => hasFault(walk)).map(({ step }) => step);
    // Two steps may each do for the other.
    const together = await go([...without, ...needless]);
    const gone = hasFault(together) ? needless : [found.step];
    shortest = hasFault(together) ? together : found.walk;
    without.push(...gone);
    left = left.filter((step) => !gone.includes(step));
  }
  shortest.log.unshift(`WITHOUT=${without.join()}`);
  return shortest;
}
