import { debugLog } from "../base/debugLog.ts";
import { setErrorReporter } from "../base/reportError.ts";
import { AppVersion } from "../platform/AppVersion.ts";
import type { Platform } from "../platform/Platform.ts";

/** Sends errors that nobody handles to the build's telemetry address, if it has one: each once in a run. */
export function startCrashReports(
  { http, settings }: Pick<Platform, "http" | "settings">,
  page: Pick<Window, "addEventListener"> = window,
): void {
  const url = settings.telemetryUrl;
  if (url === "") return;
  const sent = new Set<string>();
  const send = (error: unknown) => {
    const text = error instanceof Error ? (error.stack ?? `${error}`) : String(error);
    if (sent.has(text)) return;
    sent.add(text);
    http
      .bytes({
        door: "errorReports",
        url,
        maxBytes: 64 * 1024,
        method: "POST",
        headers: { "content-type": "application/json" },
        body: JSON.stringify({
          error: text,
          environment: "production",
          release: settings.releaseId,
          tags: versionTags(AppVersion.current),
        }),
      })
      // Reporting this one too would never end.
      .catch((failure) => debugLog(`crash report failed: ${failure}`));
  };
  setErrorReporter((error) => {
    console.error(error);
    send(error);
  });
  page.addEventListener("error", ({ error, message }) => send(error ?? message));
  page.addEventListener("unhandledrejection", ({ reason }) => send(reason));
}

function versionTags({ name, buildNumber, commit }: AppVersion): Record<string, string> {
  return {
    "app.version": name,
    "app.build_number": buildNumber,
    "git.commit": commit,
    "store.channel": "global",
  };
}
