import { type FileHandle, open } from "node:fs/promises";
import type { IncomingMessage, ServerResponse } from "node:http";
import type { ReadablePart } from "../../protocol/HostServices.ts";
import { receivedFileHeaders } from "./securityHeaders.ts";
import { streamRange } from "./streamRange.ts";

/** Where the bytes lie from `start` on, once some of them are there; null when none come. */
export type PartSource = (start: number, end: number, signal: AbortSignal) => Promise<ReadablePart | null>;

const pieceSize = 256 * 1024;

/**
 * Sends a part of a file while it is being downloaded, each byte as soon as it is there. The file on the disk has holes,
 * so its length says nothing: only `source` knows what can be read.
 */
export async function sendStream(
  request: IncomingMessage,
  response: ServerResponse,
  size: number,
  source: PartSource,
  /** In one answer. */
  mostBytes?: number,
): Promise<void> {
  const headers = { ...receivedFileHeaders, "accept-ranges": "bytes", "content-type": "video/mp4" };
  if (!(size >= 1)) {
    response.writeHead(404, headers).end();
    return;
  }
  if (request.method === "HEAD") {
    response.writeHead(200, { ...headers, "content-length": size }).end();
    return;
  }
  const { start, end } = streamRange(request.headers.range, size, mostBytes);
  const gone = new AbortController();
  response.once("close", () => gone.abort());
  const file = new GrowingFile(source, gone.signal);
  try {
    for (let position = start; position <= end; ) {
      const piece = await file.read(position, end);
      if (gone.signal.aborted) return;
      if (!piece) {
        if (response.headersSent) response.destroy();
        else response.writeHead(503, headers).end();
        return;
      }
      if (!response.headersSent)
        response.writeHead(206, {
          ...headers,
          "content-length": end - start + 1,
          "content-range": `bytes ${start}-${end}/${size}`,
        });
      position += piece.length;
      if (!response.write(piece)) await drained(response);
    }
    response.end();
  } finally {
    await file.close();
  }
}

/** Reads a file that is loaded meanwhile, and that moves when it is complete. */
class GrowingFile {
  private path = "";
  private handle: FileHandle | null = null;
  /** Up to here the bytes are known to be there. */
  private readable = 0;

  constructor(
    private readonly source: PartSource,
    private readonly signal: AbortSignal,
  ) {}

  /** The next bytes, as many as are there; null when they don't come. */
  async read(start: number, end: number): Promise<Buffer | null> {
    for (let attempt = 0; attempt < 5; attempt++) {
      if (start >= this.readable && !(await this.wait(start, end))) return null;
      const length = Math.min(pieceSize, this.readable - start, end - start + 1);
      const piece = Buffer.allocUnsafe(length);
      const { bytesRead = 0 } = (await this.handle?.read(piece, 0, length, start)) ?? {};
      if (bytesRead > 0) return piece.subarray(0, bytesRead);
      // It moved or was deleted just now.
      await this.close();
    }
    return null;
  }

  async close(): Promise<void> {
    const { handle } = this;
    this.handle = null;
    this.path = "";
    this.readable = 0;
    await handle?.close();
  }

  private async wait(start: number, end: number): Promise<boolean> {
    const part = await this.source(start, end, this.signal);
    if (!part || part.length < 1) return false;
    if (part.path !== this.path) {
      await this.close();
      this.handle = await open(part.path).catch(() => null);
      this.path = part.path;
    }
    this.readable = start + part.length;
    return true;
  }
}

function drained(response: ServerResponse): Promise<void> {
  return new Promise((resolve) => {
    const go = () => {
      response.off("drain", go).off("close", go);
      resolve();
    };
    response.on("drain", go).on("close", go);
  });
}
