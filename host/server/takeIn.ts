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
  if (Number(request.headers["content-length"]) > bavail * bsize) {
    // Before gigabytes have come that nobody can keep.
    response.writeHead(507, { ...textType, connection: "close" }).end("No space left on the disk");
    request.resume();
    return;
  }
  const file = await data.newUpload(basename(name));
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
