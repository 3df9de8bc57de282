/*
 * Answers a request for one file on the disk, whole or as a single byte range, and streams it
 * instead of loading it into memory. The size is read first, because it decides the range, the
 * status and the length, which all go out before the content. The caller's headers are put in last
 * and replace equal ones set here.
 */
import { createReadStream } from "node:fs";
import { stat } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import { extname } from "node:path";
import { pipeline } from "node:stream/promises";

/**
 * Keys need the dot and lower case, since "A.JPG" is looked up as ".jpg".
 */
const mediaTypes: Readonly<Record<string, string>> = {
  ".html": "text/html; charset=utf-8",
  ".js": "text/javascript; charset=utf-8",
  ".css": "text/css; charset=utf-8",
  ".json": "application/json",
  ".wasm": "application/wasm",
  ".svg": "image/svg+xml",
  ".png": "image/png",
  ".jpg": "image/jpeg",
  ".jpeg": "image/jpeg",
  ".gif": "image/gif",
  ".webp": "image/webp",
  ".avif": "image/avif",
  ".ico": "image/x-icon",
  ".mp4": "video/mp4",
  ".mov": "video/mp4",
  ".webm": "video/webm",
  ".mkv": "video/webm",
  ".m3u8": "application/vnd.apple.mpegurl",
  ".ts": "video/mp2t",
  ".mp3": "audio/mpeg",
  ".m4a": "audio/mp4",
  ".aac": "audio/aac",
  ".ogg": "audio/ogg",
  ".oga": "audio/ogg",
  ".opus": "audio/ogg",
  ".wav": "audio/wav",
  ".flac": "audio/flac",
  ".woff": "font/woff",
  ".woff2": "font/woff2",
  ".ttf": "font/ttf",
  ".otf": "font/otf",
  ".txt": "text/plain; charset=utf-8",
};

function mediaTypeOf(path: string): string {
  return mediaTypes[extname(path).toLowerCase()] ?? "application/octet-stream";
}

/** Sends a file, or the part of it that the request's "Range" asks for. 404 when there is none. */
export async function sendFile(
  request: IncomingMessage,
  response: ServerResponse,
  path: string,
  headers: Record<string, string>,
): Promise<void> {
  // A missing file becomes null, and a folder fails isFile, so both give 404.
  const info = await stat(path).catch(() => null);
  if (!info?.isFile()) {
    response.writeHead(404).end();
    return;
  }
  const range = parseRange(request.headers.range, info.size);
  if (range === "unsatisfiable") {
    response.writeHead(416, { "content-range": `bytes */${info.size}` }).end();
    return;
  }
  // end is inclusive, so 2 to 4 is 3 bytes. An empty file gets end -1 and thus length 0.
  const { start, end } = range ?? { start: 0, end: info.size - 1 };
  response.writeHead(range ? 206 : 200, {
    "content-type": mediaTypeOf(path),
    "accept-ranges": "bytes",
    "content-length": end - start + 1,
    ...(range && { "content-range": `bytes ${start}-${end}/${info.size}` }),
    ...headers,
  });
  // createReadStream would reject the -1 of an empty file.
  if (request.method === "HEAD" || info.size === 0) {
    response.end();
    return;
  }
  // A view that goes away while its picture loads breaks the pipe: nobody is left to tell.
  await pipeline(createReadStream(path, { start, end }), response).catch(() => response.destroy());
}

/** A single range; several at once are answered with the whole file, as the standard allows. */
function parseRange(
  header: string | undefined,
  size: number,
): { start: number; end: number } | "unsatisfiable" | null {
  const match = /^bytes=(\d*)-(\d*)$/.exec(header ?? "");
  if (!match || (match[1] === "" && match[2] === "")) return null;
  const [first, last] = [match[1] ?? "", match[2] ?? ""];
  // "-2" of 10 bytes starts at 8; "-50" would start at -40 and is raised to 0.
  const start = first === "" ? Math.max(0, size - Number(last)) : Number(first);
  const end = first === "" || last === "" ? size - 1 : Math.min(Number(last), size - 1);
  // Also catches "5-3" and any range of an empty file.
  return start > end || start >= size ? "unsatisfiable" : { start, end };
}
