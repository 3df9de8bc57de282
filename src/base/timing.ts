/** The error of a wait that took longer than its limit. */
export class TimeoutError extends Error {
  override readonly name = "TimeoutError";
}

export function delay(ms: number): Promise<void> {
  return new Promise((resolve) => setTimeout(resolve, ms));
}

const retryPausesMs = [2_000, 6_000, 20_000, 60_000];

/** How long to wait before something that didn't come is asked for again; undefined when that was often enough. */
export function retryPause(attempt: number): number | undefined {
  return retryPausesMs[attempt];
}

/** The promise's own result, or a `TimeoutError` once `ms` have passed. The work behind it goes on. */
export function withTimeout<T>(promise: Promise<T>, ms: number, message = "Timed out"): Promise<T> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new TimeoutError(message)), ms);
    promise.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

export function whenAborted(signal: AbortSignal): Promise<void> {
  return new Promise((resolve) => {
    if (signal.aborted) resolve();
    signal.addEventListener("abort", () => resolve(), { once: true });
  });
}
