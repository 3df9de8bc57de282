import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import type { MessageDocument } from "../../records/MessageMedia.ts";
import type { TdFileCenter } from "../../tdlib/files/TdFileCenter.ts";
import { TdFileProgress } from "../../tdlib/files/TdFileProgress.ts";
import { openDocument } from "./openDocument.ts";

/** A document's file as one row shows it: whether it is here, or how much of it. */
export class DocumentFile extends ChangeNotifier {
  phase: "idle" | "downloading" | "done";
  /** Bytes. */
  received = 0;
  total: number;
  readonly id: number;
  private subscription: Disposable | undefined;
  /** This row's own download; null again as soon as somebody cancels it. */
  private download: object | null = null;
  /** Nothing was heard of the own download yet. */
  private isStarting = false;
  private opening: Promise<void> | undefined;
  /** What still comes of a cancelled download doesn't bring it back. */
  private isCancelled = false;
  private readonly name: string;

  constructor(
    { fileName, file, size, isDownloaded }: MessageDocument,
    private readonly files: Pick<TdFileCenter, "cachedPath" | "cancelDownload" | "path" | "progress">,
  ) {
    super();
    this.name = fileName;
    this.id = file?.id ?? 0;
    this.total = size;
    this.phase = this.id && (isDownloaded || files.cachedPath(this.id) !== undefined) ? "done" : "idle";
  }

  /** Follows the file for as long as its row is there; downloads go on without it. */
  connect(): Disposable {
    const subscription = this.files.progress(this.id).listen((progress) => this.follow(progress));
    this.subscription = subscription;
    return {
      dispose: () => {
        subscription.dispose();
        this.subscription = undefined;
      },
    };
  }

  /** Does what a tap on the row asks for. */
  async activate(): Promise<void> {
    if (this.phase === "done") {
      // The second click of a double click isn't meant to open it twice.
      this.opening ??= this.open().finally(() => {
        this.opening = undefined;
      });
      await this.opening;
    } else if (this.phase === "idle" && this.id) await this.fetch();
  }

  cancel(): void {
    this.isCancelled = true;
    this.become("idle");
    this.files.cancelDownload(this.id);
  }

  private async fetch(): Promise<void> {
    const download = {};
    this.download = download;
    this.isCancelled = false;
    this.received = 0;
    this.become("downloading");
    this.isStarting = true;
    const path = await this.files.path(this.id);
    if (!this.subscription || this.download !== download) return;
    this.become(path === undefined ? "idle" : "done");
    if (path === undefined) showToast("fileDetailDownloadFailed");
  }

  private async open(): Promise<void> {
    const path = await this.files.path(this.id);
    if (!this.subscription) return;
    if (path !== undefined) return openDocument({ path, name: this.name });
    this.become("idle");
    showToast("fileDetailDownloadFailed");
  }

  private follow(progress: TdFileProgress): void {
    if (progress === TdFileProgress.inactive) {
      this.download = null;
      if (this.phase === "downloading") this.become("idle");
      return;
    }
    if (progress.totalSize > 0) this.total = progress.totalSize;
    if (progress.isCompleted) this.become("done");
    else if (progress.isActive) {
      if (this.isCancelled) return;
      this.received = progress.downloadedSize;
      this.become("downloading");
    } else if (this.phase !== "idle" && !this.isStarting) this.become("idle");
  }

  private become(phase: DocumentFile["phase"]): void {
    this.phase = phase;
    this.isStarting = false;
    this.notifyListeners();
  }
}
