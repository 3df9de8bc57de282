import { ChangeNotifier } from "../../../../base/ChangeNotifier.ts";
import type { Size } from "../../../../base/logicalPixels.ts";
import { withTimeout } from "../../../../base/timing.ts";
import { AppStrings } from "../../../../l10n/AppStrings.ts";
import { ExplainedError } from "../../../../l10n/ExplainedError.ts";
import { machineReason } from "../../../../l10n/machineReason.ts";
import { type FileFormat, fileFormat } from "../../../../media/files/fileFormat.ts";
import { formatAt } from "../../../../media/files/formatAt.ts";
import { isStill } from "../../../../media/images/isStill.ts";
import { deleteTemporary } from "../../../../platform/deleteTemporary.ts";
import { fileAddress } from "../../../../platform/fileAddress.ts";
import { pageWork } from "../../../../platform/pageWork.ts";
import type { ComposerLocalMediaKind } from "../../../model/records/MediaSendResult.ts";
import { UnreadablePicture } from "../photos/PhotoWorker.ts";
import { isTooLong } from "../photos/photoSize.ts";
import { nameByContent } from "./nameByContent.ts";
import { photoSizeAt, videoSizeAt } from "./pictureSize.ts";
import { takeInLine } from "./takeInLine.ts";

/** Slow disks take seconds to wake. Others may have gone away. */
const patienceMs = 10_000;

/**
 * A file that the user chose, on its way to the host, from where it can be sent. It sets out at once: the user has the
 * rest to look through meanwhile. Its content alone says what it is, to everything that shows or sends it.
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
  /** How it goes out. Until it was looked at, nobody draws what may be anything. */
  kind: ComposerLocalMediaKind = "document";
  private format: FileFormat | undefined;
  /** Nobody needs to be asked whether it may go as a file. */
  private isTakenAsFile = false;
  /** It is a picture, and goes as a file because nobody could read it as a photo. */
  isTooLong = false;
  /** Its kind and its name tell what it is from then on. On a slow disk that takes a while. */
  readonly whenKnown: Promise<void>;
  /** How large its pictures are, if it has any; null for a photo that nobody here can read. */
  readonly pixels: Promise<Size | null | undefined>;

  private constructor(
    public name: string,
    readonly size: number,
    private readonly source: Blob | string,
  ) {
    super();
    if (typeof source === "string") this.copy = source;
    this.address = typeof source === "string" ? fileAddress(source) : URL.createObjectURL(source);
    this.whenKnown = this.look();
    this.pixels = this.whenKnown.then(() => this.measure());
    this.path().catch(() => {});
  }

  static of(file: File): PickedFile {
    return new PickedFile(file.name, file.size, file);
  }

  /** One that its sender took for a file. It may be shown as what it is all the same. */
  static asFile(file: File): PickedFile {
    const picked = PickedFile.of(file);
    picked.isTakenAsFile = true;
    return picked;
  }

  /** One that lies in the host's temporary folder already. */
  static at(path: string, size: number): PickedFile {
    return new PickedFile(path.slice(path.lastIndexOf("/") + 1), size, path);
  }

  /** Its path in the host, once it is there and known. After a failure it sets out again. */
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

  /** Its sender wants it to go out just as it is. */
  sendAsItIs(): void {
    this.kind = "document";
    this.notifyListeners();
  }

  /** Only its first picture goes out. */
  sendStill(): void {
    this.kind = "photo";
    this.notifyListeners();
  }

  /** How large the picture is by now: its sender may have cut it. */
  fit(size: Size): void {
    this.isTooLong = isTooLong(size);
    this.kind = this.isTooLong ? "document" : "photo";
    this.notifyListeners();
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

  private async look(): Promise<void> {
    const { source } = this;
    const looking = typeof source === "string" ? formatAt(source) : fileFormat(source);
    // Why it can't be read is told when it is copied.
    const format = await withTimeout(looking, patienceMs).catch(() => undefined);
    if (typeof source !== "string") this.name = nameByContent(this.name, format);
    this.format = format;
    this.kind = format?.kind ?? "document";
    this.notifyListeners();
  }

  private async measure(): Promise<Size | null | undefined> {
    const { kind, address } = this;
    if (kind === "document" || this.isDisposed) return undefined;
    try {
      const size = await (kind === "video" ? videoSizeAt : photoSizeAt)(address);
      const type = `image/${this.format?.ending}`;
      if (kind === "animation" && (await isStill(address, type).catch(() => false))) this.sendStill();
      if (this.kind === "photo") this.fit(size);
      return size;
    } catch (error) {
      const isUnreadable = error instanceof UnreadablePicture;
      if (isUnreadable && !this.isTakenAsFile) return null;
      // Nobody could watch a film that broke off, or a sound alone.
      if (isUnreadable || kind === "video") this.sendAsItIs();
      return undefined;
    }
  }

  private async makeCopy(): Promise<string> {
    const { source } = this;
    if (typeof source === "string") {
      await this.whenKnown;
      return source;
    }
    const { signal } = this.end;
    const onProgress = (fraction: number) => {
      this.arrived = fraction;
      this.notifyListeners();
    };
    const copying = this.whenKnown.then(() => takeInLine(source, this.name, { onProgress, signal }));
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
