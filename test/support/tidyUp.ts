import { afterAll, vi } from "vitest";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import "./patience.ts";
import { stopLeftHosts } from "./runHost.ts";

// The next file runs in the same process.
afterAll(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  for (const toast of appOverlay.toasts) appOverlay.removeToast(toast);
  await stopLeftHosts();
});
