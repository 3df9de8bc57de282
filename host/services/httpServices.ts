import { type BearerService, type BuildSettings, bearerServices } from "../../protocol/BuildSettings.ts";
import type { HostServices, HttpRequest, HttpResponse } from "../../protocol/HostServices.ts";

const defaultTimeoutMs = 30_000;
const defaultMaxBytes = 32 * 1024 * 1024;

export function httpServices(
  settings: BuildSettings,
  bearers: ReadonlyMap<BearerService, string>,
): Pick<HostServices, "http.request"> {
  return {
    "http.request": async (request) => {
      const url = new URL(request.url);
      if (url.protocol !== "https:" && url.protocol !== "http:")
        throw new Error(`Only web addresses can be asked, not ${url.protocol}`);
      const headers = new Headers(request.headers);
      if (request.bearer) headers.set("authorization", `Bearer ${tokenFor(request.bearer, url)}`);
      return fetchWithin(url, request, headers);
    },
  };

  function tokenFor(service: BearerService, url: URL): string {
    const token = bearers.get(service);
    const base = String(settings[bearerServices[service]]).split("|")[0] ?? "";
    if (!token || !base) throw new Error(`This build has no access to the service "${service}"`);
    if (!isBelow(url, new URL(base))) throw new Error(`The secret of "${service}" is not for ${url.origin}`);
    return token;
  }
}

function isBelow(url: URL, base: URL): boolean {
  return url.origin === base.origin && `${url.pathname}/`.startsWith(`${base.pathname.replace(/\/$/, "")}/`);
}

async function fetchWithin(url: URL, request: HttpRequest, headers: Headers): Promise<HttpResponse> {
  const timeoutMs = request.timeoutMs ?? defaultTimeoutMs;
  const maxBytes = request.maxBytes ?? defaultMaxBytes;
  const signal = AbortSignal.timeout(timeoutMs);
  try {
    const response = await fetch(url, {
      method: request.method ?? "GET",
      headers,
      body: request.body,
      signal,
      // A redirect could carry the secret on to another path of the same server.
      redirect: request.bearer ? "error" : "follow",
    });
    const parts: Uint8Array[] = [];
    let size = 0;
    for await (const part of response.body ?? []) {
      size += part.length;
      if (size > maxBytes) throw new Error(`The answer is larger than ${maxBytes} bytes`);
      parts.push(part);
    }
    return {
      status: response.status,
      headers: Object.fromEntries(response.headers),
      bytes: Buffer.concat(parts),
    };
  } catch (error) {
    if (signal.aborted) throw new Error(`No answer from ${url.host} within ${timeoutMs / 1000} s`);
    // "fetch failed" says nothing: the reason is one level down.
    throw error instanceof TypeError && error.cause instanceof Error ? error.cause : error;
  }
}
