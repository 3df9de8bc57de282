/** Seconds since 1970. */
export const now = (): number => Math.floor(Date.now() / 1000);

/** When groups were made, for example. */
export const longAgo = now() - 1_000_000;
