import { delay } from "../base/timing.ts";

/** Each with what makes it end early. */
const underWay = new Map<Promise<unknown>, (() => void) | undefined>();
const ask = (event: Event) => event.preventDefault();

/** What would be lost with the page, and can't be stored for the next one. */
export const pageWork = {
  get isUnderWay(): boolean {
    return underWay.size > 0;
  },

  /** Until it ends, the browser asks before it leaves the page. What would last as long as the user wants needs `end`. */
  add(work: Promise<unknown>, end?: () => void): void {
    if (underWay.size === 0) globalThis.addEventListener?.("beforeunload", ask);
    underWay.set(work, end);
    const leave = () => {
      underWay.delete(work);
      if (underWay.size === 0) globalThis.removeEventListener?.("beforeunload", ask);
    };
    work.then(leave, leave);
  },

  async whenDone(): Promise<void> {
    while (underWay.size > 0) {
      for (const end of underWay.values()) end?.();
      await Promise.allSettled(underWay.keys());
      // One thing leads to the next.
      await delay(0);
    }
  },
};
