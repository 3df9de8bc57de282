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
/** In a row; the pause grows from one to the next, to some seconds in all. */
const mostRefusals = 6;

/** One file that players read while TDLib downloads it: always the part that is wanted now. */
export class FileStream implements StreamedFile {
  /** What is waited for. */
  private readonly wanted = new Set<Part>();
  /** What TDLib was asked for last. */
  private loading: Part | null = null;
  private askedAt = 0;
  /** How often the present part ended without the bytes that somebody waits for. */
  private refusals = 0;
  private latest: file | undefined;
  private wake: () => void = () => {};
  private step = this.nextStep();

  constructor(
    private readonly td: Pick<TdAccount, "ask">,
    private readonly fileId: number,
    /** Nobody waits for a part any more. */
    private readonly onRest: () => void,
  ) {}

  get isWaitedFor(): boolean {
    return this.wanted.size > 0;
  }

  /** Whether the file's latest download was one for a player. */
  get hasDownload(): boolean {
    return this.loading !== null;
  }

  /** Another download takes the place of this one's, until a player waits again. */
  giveWay(): void {
    this.loading = null;
  }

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
        if (length > 0 && path) {
          this.refusals = 0;
          return { path, length };
        }
        if (signal.aborted) return null;
        if (this.refusals > mostRefusals) {
          // The next one who asks may have more luck.
          this.refusals = 0;
          return null;
        }
        await this.loadFor(part);
        await Promise.race([step, left, new Promise((resolve) => setTimeout(resolve, stepMs))]);
      }
      return null;
    } finally {
      this.wanted.delete(part);
      if (!this.isWaitedFor) this.onRest();
    }
  }

  private get total(): number {
    return Number(this.latest?.expected_size || this.latest?.size || 0);
  }

  /** TDLib loads one part of a file at a time: it goes on with it while somebody waits there. */
  private async loadFor(part: Part): Promise<void> {
    if (this.isLoading(part)) {
      const isActive = this.latest?.local.is_downloading_active;
      const pause = isActive ? repeatMs : stepMs * (1 + this.refusals);
      if (performance.now() - this.askedAt < pause) return;
      if (!isActive) this.refusals += 1;
    } else if ([...this.wanted].some((other) => this.isLoading(other))) return;
    else this.refusals = 0;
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
