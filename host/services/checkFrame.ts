import type { FrameAnswer } from "../../protocol/NativeChannels.ts";

const patienceMs = 10_000;

/**
 * Whether a page can be shown within the program: there, a browser's refusal looks like any page that has loaded.
 * `source` is what the program's own policy lets in: a scheme or an origin.
 */
export async function checkFrame(address: string, source: string): Promise<FrameAnswer> {
  const url = new URL(address);
  if (url.protocol !== source && url.origin !== source) return "refused";
  // It holds the user's signed data, which browsers don't send either.
  url.hash = "";
  const signal = AbortSignal.timeout(patienceMs);
  try {
    const { headers, body } = await fetch(url, { signal });
    await body?.cancel();
    return mayBeFramed(headers) ? "shown" : "refused";
  } catch {
    // A slow page may still come.
    return signal.aborted ? "shown" : "unreachable";
  }
}

export function mayBeFramed(headers: Headers): boolean {
  const policies = headers.get("content-security-policy")?.toLowerCase().split(/[;,]/) ?? [];
  const ancestors = policies
    .map((rule) => rule.trim().split(/\s+/))
    .filter(([name]) => name === "frame-ancestors");
  if (ancestors.length > 0) return ancestors.every((rule) => rule.some((one) => ownSources.has(one)));
  const options = headers.get("x-frame-options")?.toLowerCase().split(",") ?? [];
  return !options.some((option) => ["deny", "sameorigin"].includes(option.trim()));
}

/** How other pages can name the program, whose port they don't know. */
const ownSources = new Set(["*", "http:", "http://127.0.0.1:*"]);
