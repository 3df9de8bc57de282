import type { HttpService } from "../../platform/Platform.ts";

const largestFontBytes = 64 * 1024 * 1024;
const longestDownloadMs = 180_000;

/** The body of a download; any answer that isn't a success is an error. */
export async function fetchBytes(url: string, http: HttpService): Promise<Uint8Array> {
  const response = await http.request({ url, maxBytes: largestFontBytes, timeoutMs: longestDownloadMs });
  if (response.status < 200 || response.status > 299) throw new Error(`HTTP ${response.status}`);
  return response.bytes;
}
