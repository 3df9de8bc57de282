import { type BearerService, type BuildSettings, bearerServices } from "../../protocol/BuildSettings.ts";
import type { HostServices, HttpOptions, HttpRequest, HttpResponse } from "../../protocol/HostServices.ts";
import { KeptAnswers } from "./KeptAnswers.ts";

const defaultTimeoutMs = 30_000;
const progressStep = 0.02;

export function httpServices(
  settings: BuildSettings,
  bearers: ReadonlyMap<BearerService, string>,
): Pick<HostServices, "http.request"> {
  const answers = new KeptAnswers();
  return {
    "http.request": async (request, options) => {
      const url = new URL(request.url);
      if (url.protocol !== "https:" && url.protocol !== "http:")
        throw new Error(`Only web addresses can be asked, not ${url.protocol}`);
      const headers = new Headers(request.headers);
      if (request.bearer) headers.set("authorization", `Bearer ${tokenFor(request.bearer, url)}`);
      if (request.keepAs) return answers.get(request.keepAs, () => fetchWithin(url, request, headers));
      return fetchWithin(url, request, headers, options);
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

async function fetchWithin(
  url: URL,
  request: HttpRequest,
  headers: Headers,
  { signal, onProgress }: HttpOptions = {},
): Promise<HttpResponse> {
  const timeoutMs = request.timeoutMs ?? defaultTimeoutMs;
  const tooLate = new AbortController();
  const giveUp = () => tooLate.abort(new Error(`No answer from ${url.host} within ${timeoutMs / 1000} s`));
  let limit = setTimeout(giveUp, timeoutMs);
  try {
    const response = await fetch(url, {
      method: request.method ?? "GET",
      headers,
      body: request.body,
      signal: signal ? AbortSignal.any([tooLate.signal, signal]) : tooLate.signal,
      // A redirect could carry the secret on to another path of the same server.
      redirect: headers.has("authorization") ? "error" : "follow",
    });
    if (request.isLimitedByPhase) {
      clearTimeout(limit);
      limit = setTimeout(giveUp, timeoutMs);
    }
    const parts: Uint8Array[] = [];
    const length = wholeLength(response.headers);
    let size = 0;
    let told = 0;
    for await (const part of response.body ?? []) {
      size += part.length;
      if (size > request.maxBytes) throw new Error(`The answer is larger than ${request.maxBytes} bytes`);
      parts.push(part);
      const fraction = size / length;
      if (fraction - told < progressStep) continue;
      told = fraction;
      onProgress?.(fraction);
    }
    return { status: response.status, bytes: Buffer.concat(parts) };
  } catch (error) {
    if (tooLate.signal.aborted) throw tooLate.signal.reason;
    // "fetch failed" says nothing: the reason is one level down.
    throw error instanceof TypeError && error.cause instanceof Error ? error.cause : error;
  } finally {
    clearTimeout(limit);
  }
}

/** In bytes as they are read; endless when the server doesn't say, or says it of a compressed answer. */
function wholeLength(headers: Headers): number {
  return (
    (!headers.has("content-encoding") && Number(headers.get("content-length"))) || Number.POSITIVE_INFINITY
  );
}
