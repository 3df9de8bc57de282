import { afterAll, vi } from "vitest";
import { appOverlay } from "../../src/components/overlay/Overlay.ts";
import "./patience.ts";
import { stopHosts } from "./runHost.ts";

// Notes which ones are real, before a test puts others in their place.
vi.useRealTimers();

// The next file runs in the same process.
afterAll(async () => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
  appOverlay.audience.look(true);
  appOverlay.changeAccount({});
  for (const toast of appOverlay.toasts) appOverlay.removeToast(toast);
  await stopHosts();
});
