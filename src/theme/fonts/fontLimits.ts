/** What a font's file may weigh and take. */
export const fontLimits = { maxBytes: 64 * 1024 * 1024, timeoutMs: 180_000 };
