import { delay, whenAborted } from "../../../base/timing.ts";
import type { ProxyConfig } from "../../../tdlib/connection/ProxyConfig.ts";

export interface PingedProxy {
  readonly proxy: ProxyConfig;
  readonly ms: number;
}

/** Pings disturb each other, so they go one after another; a silent proxy doesn't hold up the next. */
const patienceMs = 2_000;
/** Once one answered, a better one is looked for only so long. */
const choiceMs = 8_000;
const totalMs = 60_000;

/** The proxies that answered, the fastest first. */
export async function pingInTurn(
  proxies: readonly ProxyConfig[],
  ping: (proxy: ProxyConfig) => Promise<number | null>,
  signal: AbortSignal,
): Promise<readonly PingedProxy[]> {
  const found: PingedProxy[] = [];
  const pings: Promise<void>[] = [];
  let end = performance.now() + totalMs;
  for (const proxy of proxies) {
    if (signal.aborted || performance.now() >= end) break;
    const asked = ping(proxy).then((ms) => {
      if (ms === null) return;
      found.push({ proxy, ms });
      end = Math.min(end, performance.now() + choiceMs);
    });
    pings.push(asked);
    await Promise.race([asked, delay(patienceMs)]);
  }
  // Those still silent would be the slowest: they count only when there is nothing else.
  if (found.length === 0) await Promise.race([Promise.all(pings), whenAborted(signal)]);
  return found.sort((a, b) => a.ms - b.ms);
}
