/** Resolves right after the browser painted. */
export function painted(): Promise<number> {
  return new Promise((resolve) => {
    requestAnimationFrame(() => {
      const { port1, port2 } = new MessageChannel();
      port1.onmessage = () => resolve(performance.now());
      port2.postMessage(null);
    });
  });
}

/** Frames and what they cost, until `isOver`. */
export async function frames(step: () => boolean) {
  const found = { longestFrame: 0, longFrames: 0 };
  for (let last = await painted(); step(); ) {
    const now = await painted();
    found.longestFrame = Math.max(found.longestFrame, now - last);
    if (now - last > 50) found.longFrames++;
    last = now;
  }
  return found;
}
