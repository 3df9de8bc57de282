import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { showFailure } from "../../../components/overlay/showFailure.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { platform } from "../../../platform/Platform.ts";
import { pickFiles, pictures, picturesAndVideos } from "../../../platform/pickFiles.ts";
import { shortFileName } from "../../../records/parse/text/shortFileName.ts";
import type { MediaSendItem } from "../../model/records/MediaSendResult.ts";
import type { UnfinishedForm } from "../../model/writing/UnfinishedForm.ts";
import { PickedFile } from "../attachments/files/PickedFile.ts";
import { withoutEmpty } from "../attachments/files/withoutEmpty.ts";

interface PickedMediaOptions {
  readonly onlyPhotos?: boolean;
  readonly most?: number;
  /** Where the paths of their copies wait when the page ends first. */
  readonly kept?: Pick<UnfinishedForm<readonly string[]>, "content" | "keep">;
}

/** The pictures and videos that go with a post, in their order. */
export class PickedMedia extends ChangeNotifier {
  private picked: readonly PickedFile[] = [];
  private readonly onlyPhotos: boolean;
  private readonly most: number;
  private readonly accept: string;
  private readonly kept: PickedMediaOptions["kept"];
  /** What can be added. */
  readonly label: TextKey;

  constructor({ onlyPhotos = false, most = 9, kept }: PickedMediaOptions = {}) {
    super();
    this.kept = kept;
    this.onlyPhotos = onlyPhotos;
    this.most = most;
    this.accept = onlyPhotos ? pictures : picturesAndVideos;
    this.label = onlyPhotos ? "composerImage" : "richTextComposerPhotoVideo";
    if (kept?.content) void this.bringBack(kept.content);
  }

  get items(): readonly PickedFile[] {
    return this.picked;
  }

  get canAdd(): boolean {
    return this.picked.length < this.most;
  }

  async pick(): Promise<void> {
    const picked = await pickFiles({ accept: this.accept, isMultiple: true });
    const files = withoutEmpty(picked.map(PickedFile.of));
    if (this.isDisposed) for (const file of files) file.dispose();
    else this.take(files);
    for (const file of files) void file.pixels.then((size) => this.tellOf(file, size !== null));
  }

  remove(file: PickedFile): void {
    file.dispose();
    this.picked = this.picked.filter((other) => other !== file);
    this.save();
    this.notifyListeners();
  }

  /** All of them once they are known and where they can be sent from. Undefined when one can't be, which its user was told. */
  async copies(): Promise<readonly MediaSendItem[] | undefined> {
    const { picked } = this;
    try {
      const items = picked.map(async (file) => {
        const [path] = await Promise.all([file.path(), file.pixels]);
        return { path, kind: file.kind };
      });
      const copies = await Promise.all(items);
      return picked === this.picked ? copies : undefined;
    } catch (error) {
      showFailure(error);
      return undefined;
    }
  }

  /** The copies belong to messages from now on. */
  handOver(): void {
    for (const file of this.picked) file.handOver();
    this.clear();
  }

  clear(): void {
    for (const file of this.picked) this.remove(file);
  }

  /** What wasn't removed is there again the next time. */
  override dispose(): void {
    for (const file of this.picked) {
      if (this.kept) file.handOver();
      file.dispose();
    }
    super.dispose();
  }

  private take(files: readonly PickedFile[]): void {
    const room = this.most - this.picked.length;
    this.picked = [...this.picked, ...files.slice(0, room)];
    for (const file of files.slice(room)) file.dispose();
    for (const file of files)
      file.path().then(
        () => this.save(),
        () => {},
      );
    this.notifyListeners();
  }

  /** What it turned out to be may not be what its user expects. */
  private tellOf(file: PickedFile, isReadable: boolean): void {
    if (!this.picked.includes(file) || this.isDisposed) return;
    const name = { value1: shortFileName(file.name) };
    if (file.isTooLong) showToast(AppStrings.t("mediaSendTooLong", name));
    else if (this.onlyPhotos && (!isReadable || file.kind === "video" || file.kind === "document")) {
      this.remove(file);
      showToast(AppStrings.t("composerOpenAttachmentFailed", name));
    }
  }

  /** Takes in what had left already, as far as it is still there. */
  async bringBack(paths: readonly string[]): Promise<void> {
    const { files } = platform();
    const areThere = await Promise.all(paths.map((path) => files.exists(path)));
    if (!this.isDisposed)
      this.take(paths.filter((_, index) => areThere[index]).map((path) => PickedFile.at(path, 0)));
  }

  private save(): void {
    const copies = this.picked.flatMap(({ copy }) => copy ?? []);
    this.kept?.keep(copies.length > 0 ? copies : undefined);
  }
}
