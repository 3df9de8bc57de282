import { availableParallelism, loadavg } from "node:os";

/** For what takes up to so many milliseconds on a machine that has nothing else to do. */
export const patienceFor = (ms: number): number => ms * Math.max(1, loadavg()[0]! / availableParallelism());
