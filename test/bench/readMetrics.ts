import type { CDPSession } from "playwright-core";

/** The browser's own counts for a page, by their names, from the moment on in which the session enabled "Performance". */
export async function readMetrics(session: CDPSession): Promise<(name: string) => number> {
  const { metrics } = await session.send("Performance.getMetrics");
  return (name) => metrics.find((metric) => metric.name === name)!.value;
}
