import { afterAll, vi } from "vitest";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";

// The next file runs in the same process.
afterAll(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  for (const toast of appOverlay.toasts) appOverlay.removeToast(toast);
});
