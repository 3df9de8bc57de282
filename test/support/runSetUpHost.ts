import { type HostRun, type HostRunOptions, runHost } from "./runHost.ts";

export const settledPreferences = { "zelk.terms.accepted.v2": true, "growthFeatures.promptSeen": true };
const credentials = { ZELK_API_ID: "1", ZELK_API_HASH: "x", ZELK_ALLOW_BUILT_IN_CREDENTIALS: "true" };

/** The program as after its first start: nothing left to agree to or to point out, ready to sign in, with more settings if needed. */
export function runSetUpHost(
  preferences: Readonly<Record<string, unknown>> = {},
  options: HostRunOptions = {},
): Promise<HostRun> {
  return runHost({
    ...options,
    environment: { ...credentials, ...options.environment },
    preferences: { ...settledPreferences, ...preferences },
  });
}
