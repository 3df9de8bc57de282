import { fetchBytes } from "../../platform/fetchBytes.ts";
import type { HttpOptions, HttpService } from "../../platform/Platform.ts";

const largestFontBytes = 64 * 1024 * 1024;
const longestDownloadMs = 180_000;

/** A font's file, or what leads to one: a catalogue, a style sheet. */
export function fetchFont(url: string, http: HttpService, options?: HttpOptions): Promise<Uint8Array> {
  return fetchBytes(http, { url, maxBytes: largestFontBytes, timeoutMs: longestDownloadMs }, options);
}
