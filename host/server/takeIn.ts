import { createWriteStream } from "node:fs";
import { rm, statfs } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import { basename, dirname } from "node:path";
import { pipeline } from "node:stream/promises";
import type { DataDirectory } from "../DataDirectory.ts";

const textType = { "content-type": "text/plain; charset=utf-8" };

/** A file that the user picked: the library needs a path, and a page only has the content. */
export async function takeIn(
  data: DataDirectory,
  name: string,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { bavail, bsize } = await statfs(data.temporary);
  // Before gigabytes have come that nobody can keep.
  if (Number(request.headers["content-length"]) > bavail * bsize)
    return refuse(request, response, 507, "No space left on the disk");
  let file: string;
  try {
    file = await data.newUpload(basename(name));
  } catch (error) {
    return refuse(request, response, 400, (error as Error).message);
  }
  try {
    await pipeline(request, createWriteStream(file, { mode: 0o600 }));
    response.once("close", () => {
      // Nobody knows its path.
      if (!response.writableFinished) void rm(dirname(file), { recursive: true, force: true });
    });
    response.writeHead(201, textType).end(file);
  } catch (error) {
    // The page took it back, or the disk is full after all.
    await rm(dirname(file), { recursive: true, force: true });
    response.writeHead(507, textType).end((error as Error).message);
  }
}

/** Doesn't wait for the content. */
function refuse(request: IncomingMessage, response: ServerResponse, status: number, reason: string): void {
  response.writeHead(status, { ...textType, connection: "close" }).end(reason);
  request.resume();
}
