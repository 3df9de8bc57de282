import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { type HostRun, type HostRunOptions, runHost } from "./runHost.ts";

export const settledPreferences = { "zelk.terms.accepted.v2": true, "growthFeatures.promptSeen": true };
const credentials = { ZELK_API_ID: "1", ZELK_API_HASH: "x", ZELK_ALLOW_BUILT_IN_CREDENTIALS: "true" };

/** The program as after its first start: nothing left to agree to or to point out, ready to sign in, with more settings if needed. */
export async function runSetUpHost(
  preferences: Readonly<Record<string, unknown>> = {},
  options: HostRunOptions = {},
): Promise<HostRun> {
  const data = mkdtempSync(join(tmpdir(), "zelk-set-up-"));
  writeFileSync(join(data, "preferences.json"), JSON.stringify({ ...settledPreferences, ...preferences }));
  const environment = { ...credentials, ...options.environment };
  const host = await runHost({ ...options, data, environment });
  return {
    ...host,
    stop: async () => {
      await host.stop();
      rmSync(data, { recursive: true, force: true, maxRetries: 5 });
    },
  };
}
