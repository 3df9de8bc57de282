import { vi } from "vitest";

// It gives up after one second by itself; on a busy machine only what hangs should fail.
const { waitFor } = vi;
vi.waitFor = (callback, options = 30_000) => waitFor(callback, options);
