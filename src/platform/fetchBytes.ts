import type { HttpOptions, HttpRequest, HttpService } from "./Platform.ts";

/** The body of the answer; any answer that isn't a success is an error. */
export async function fetchBytes(
  http: HttpService,
  request: HttpRequest,
  options?: HttpOptions,
): Promise<Uint8Array> {
  const { status, bytes } = await http.request(request, options);
  if (status < 200 || status > 299) throw new Error(`HTTP ${status}`, { cause: request.url });
  return bytes;
}
