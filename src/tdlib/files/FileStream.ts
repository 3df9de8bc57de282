import type { file } from "../../../protocol/generated/td.ts";
import type { ReadablePart } from "../../../protocol/HostServices.ts";
import type { StreamedFile } from "../../platform/FileStreams.ts";
import type { TdAccount } from "../TdAccount.ts";

/** First and last byte. */
interface Part {
  readonly start: number;
  readonly end: number;
}

/** TDLib tells of every step, but a lost race must not stop a player. */
const stepMs = 180;
const patienceMs = 45_000;
/** Another request may have taken the file's only download over. */
const repeatMs = 1000;
const firstPart = 2 * 1024 * 1024;

/** One file that players read while TDLib downloads it: always the part that is wanted now. */
export class FileStream implements StreamedFile {
  /** What is waited for. */
  private readonly wanted = new Set<Part>();
  /** What TDLib was asked for last. */
  private loading: Part | null = null;
  private askedAt = 0;
  private latest: file | undefined;
  private wake: () => void = () => {};
  private step = this.nextStep();

  constructor(
    private readonly td: Pick<TdAccount, "ask">,
    private readonly fileId: number,
  ) {}

  /** Of the whole file; 0 when even TDLib doesn't know it. */
  async size(): Promise<number> {
    const known = await this.td.ask({ "@type": "getFile", file_id: this.fileId });
    if (known) this.follow(known);
    if (this.total === 0) await this.load({ start: 0, end: firstPart - 1 });
    return this.total;
  }

  /** Takes the file's newest state. */
  follow(file: file): void {
    this.latest = file;
    this.wake();
    this.step = this.nextStep();
  }

  async read(start: number, end: number, signal: AbortSignal): Promise<ReadablePart | null> {
    const part: Part = { start, end };
    const deadline = performance.now() + patienceMs;
    const left = new Promise<void>((resolve) =>
      signal.addEventListener("abort", () => resolve(), { once: true }),
    );
    this.wanted.add(part);
    try {
      while (!signal.aborted && performance.now() < deadline) {
        const { step } = this;
        const there = await this.td.ask({
          "@type": "getFileDownloadedPrefixSize",
          file_id: this.fileId,
          offset: start,
        });
        const length = Number(there?.size ?? 0);
        const path = this.latest?.local.path;
        if (length > 0 && path) return { path, length };
        if (signal.aborted) return null;
        await this.loadFor(part);
        await Promise.race([step, left, new Promise((resolve) => setTimeout(resolve, stepMs))]);
      }
      return null;
    } finally {
      this.wanted.delete(part);
    }
  }

  private get total(): number {
    return Number(this.latest?.expected_size || this.latest?.size || 0);
  }

  /** TDLib loads one part of a file at a time: it goes on with it while somebody waits there. */
  private async loadFor(part: Part): Promise<void> {
    if (this.isLoading(part)) {
      const isActive = this.latest?.local.is_downloading_active;
      if (performance.now() - this.askedAt < (isActive ? repeatMs : stepMs)) return;
    } else if ([...this.wanted].some((other) => this.isLoading(other))) return;
    await this.load(part);
  }

  private isLoading({ start }: Part): boolean {
    return this.loading !== null && start >= this.loading.start && start <= this.loading.end;
  }

  private async load(part: Part): Promise<void> {
    const { start, end } = part;
    this.loading = part;
    this.askedAt = performance.now();
    const file = await this.td.ask({
      "@type": "downloadFile",
      file_id: this.fileId,
      priority: 32,
      offset: start,
      limit: end - start + 1,
      synchronous: false,
    });
    if (file) this.follow(file);
  }

  private nextStep(): Promise<void> {
    return new Promise((resolve) => {
      this.wake = resolve;
    });
  }
}
