import { rmSync } from "node:fs";
import { pathToFileURL } from "node:url";
import { writeFileSafely } from "../writeFileSafely.ts";
import { codeLifeMs } from "./AccessGuard.ts";

/**
 * Leads the window's browser into the program. Every user of the machine can read a browser's command line, so
 * that names only a file, and the file, which nobody else can read, holds the address with its code.
 */
export class EntryPage {
  private timer: NodeJS.Timeout | undefined;

  /** Always the same file: by its path, the browser remembers where the window stood. */
  constructor(private readonly file: string) {}

  /** Gives the address for the command line. */
  async lead(address: string): Promise<string> {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.remove(), codeLifeMs).unref();
    await writeFileSafely(
      this.file,
      `<!doctype html><meta name="color-scheme" content="light dark"><meta http-equiv="refresh" content="0; url=${address}"><title>Zelk</title>`,
    );
    return pathToFileURL(this.file).href;
  }

  remove(): void {
    clearTimeout(this.timer);
    rmSync(this.file, { force: true });
  }
}
