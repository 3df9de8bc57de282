import { ChangeNotifier } from "../../../../base/ChangeNotifier.ts";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import { ExplainedError } from "../../../../l10n/ExplainedError.ts";
import { machineReason } from "../../../../l10n/machineReason.ts";
import { deleteTemporary } from "../../../../platform/deleteTemporary.ts";
import { fileAddress } from "../../../../platform/fileAddress.ts";
import { platform } from "../../../../platform/Platform.ts";
import { pageWork } from "../../../../platform/pageWork.ts";
import { nameByContent } from "./nameByContent.ts";

/** The browser has few connections to the host, and views need them too. */
let line: Promise<unknown> = Promise.resolve();

/**
 * A file that the user chose, on its way to the host, from where it can be sent. It sets out at once: the user has the
 * rest to look through meanwhile.
 */
export class PickedFile extends ChangeNotifier {
  private static nextKey = 1;

  readonly key = PickedFile.nextKey++;
  /** Where views find it. */
  readonly address: string;
  /** How much of it has arrived, from 0 to 1. */
  arrived = 0;
  private readonly end = new AbortController();
  /** Where its copy lies, once it is whole. */
  copy: string | undefined;
  private copying: Promise<string> | undefined;
  private isHandedOver = false;
  /** Its name tells what it is from then on. Until it was looked at, which takes a while on a slow disk, it is the one given. */
  readonly whenNamed: Promise<void>;

  private constructor(
    public name: string,
    readonly size: number,
    private readonly source: Blob | string,
  ) {
    super();
    this.whenNamed = typeof source === "string" ? Promise.resolve() : this.findName(source);
    this.address = typeof source === "string" ? fileAddress(source) : URL.createObjectURL(source);
    this.path().catch(() => {});
  }

  static of(file: File): PickedFile {
    return new PickedFile(file.name, file.size, file);
  }

  /** One that lies in the host's temporary folder already. */
  static at(path: string, size: number): PickedFile {
    return new PickedFile(path.slice(path.lastIndexOf("/") + 1), size, path);
  }

  /** Its path in the host, once it is there. After a failure it sets out again. */
  path(): Promise<string> {
    this.copying ??= this.makeCopy().then(
      (path) => {
        this.copy = path;
        this.notifyListeners();
        return path;
      },
      (error) => {
        this.copying = undefined;
        throw error;
      },
    );
    return this.copying;
  }

  /** The copy belongs to a message from now on. */
  handOver(): void {
    this.isHandedOver = true;
  }

  /** Nobody looks at it any more. A copy that wasn't handed over goes too. */
  override dispose(): void {
    if (this.isDisposed) return;
    super.dispose();
    if (typeof this.source !== "string") URL.revokeObjectURL(this.address);
    if (this.isHandedOver) return;
    this.end.abort();
    this.copying?.then(deleteTemporary, () => {});
  }

  private async findName(source: Blob): Promise<void> {
    this.name = await nameByContent(
      this.name,
      async (length) => new Uint8Array(await source.slice(0, length).arrayBuffer()),
    );
    this.notifyListeners();
  }

  private async makeCopy(): Promise<string> {
    const { source } = this;
    if (typeof source === "string") return source;
    const { signal } = this.end;
    const onProgress = (fraction: number) => {
      this.arrived = fraction;
      this.notifyListeners();
    };
    const copying = Promise.all([line, this.whenNamed]).then(() => {
      signal.throwIfAborted();
      return platform().files.takeIn(source, this.name, { onProgress, signal });
    });
    line = copying.catch(() => {});
    pageWork.add(copying);
    try {
      return await copying;
    } catch (error) {
      if (machineReason(String(error))) throw error;
      // Deleted or changed since it was chosen, for example.
      throw new ExplainedError(AppStrings.t("composerOpenAttachmentFailed", { value1: this.name }));
    }
  }
}
