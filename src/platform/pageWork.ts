const underWay = new Set<Promise<unknown>>();
const ask = (event: Event) => event.preventDefault();

/** What would be lost with the page, and can't be stored for the next one. */
export const pageWork = {
  /** Until it ends, the browser asks before it leaves the page. */
  add(work: Promise<unknown>): void {
    if (underWay.size === 0) globalThis.addEventListener?.("beforeunload", ask);
    underWay.add(work);
    const end = () => {
      underWay.delete(work);
      if (underWay.size === 0) globalThis.removeEventListener?.("beforeunload", ask);
    };
    work.then(end, end);
  },

  async whenDone(): Promise<void> {
    while (underWay.size > 0) await Promise.allSettled(underWay);
  },
};
