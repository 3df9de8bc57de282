import type { TdFileProgress } from "../../../tdlib/files/TdFileProgress.ts";

/** How fast a file arrives, in bytes per second: between the last two moments at which it had grown. */
export class DownloadRate {
  value = 0;
  private last: { readonly size: number; readonly at: number } | null = null;

  add({ downloadedSize: size }: TdFileProgress, now = performance.now()): void {
    const seconds = this.last ? Math.floor(now - this.last.at) / 1000 : 0;
    if (this.last && size > this.last.size && seconds > 0) this.value = (size - this.last.size) / seconds;
    this.last = { size, at: now };
  }
}
