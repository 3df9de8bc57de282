import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { reportError } from "../../../base/reportError.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { deleteTemporary } from "../../../platform/deleteTemporary.ts";
import { platform } from "../../../platform/Platform.ts";
import { pickFiles, picturesAndVideos } from "../../../platform/pickFiles.ts";
import type { UnfinishedForm } from "../../model/forms/UnfinishedForm.ts";
import { mediaKind } from "../attachments/files/mediaKind.ts";

interface PickedItem {
  readonly file: File;
  /** Under which the page can show it. */
  readonly address: string;
  readonly isVideo: boolean;
  /** The path of a copy that outlives the page. */
  readonly copy?: string;
}

/** Paths of pictures and videos that somebody picked for a post they haven't finished. */
type KeptMedia = Pick<UnfinishedForm<readonly string[]>, "content" | "keep">;

interface PickedMediaOptions {
  readonly onlyPhotos?: boolean;
  readonly most?: number;
  /** Where they wait when the page ends first. */
  readonly kept?: KeptMedia;
}

/** The pictures and videos that go with a post, in their order. */
export class PickedMedia extends ChangeNotifier {
  private picked: readonly PickedItem[] = [];
  private readonly most: number;
  private readonly accept: string;
  private readonly kept: KeptMedia | undefined;
  /** What can be added. */
  readonly label: TextKey;

  constructor({ onlyPhotos = false, most = 9, kept }: PickedMediaOptions = {}) {
    super();
    this.kept = kept;
    if (kept?.content) void this.bringBack(kept.content);
    this.most = most;
    this.accept = onlyPhotos ? "image/*,.heic,.heif" : picturesAndVideos;
    this.label = onlyPhotos ? "composerImage" : "richTextComposerPhotoVideo";
  }

  get items(): readonly PickedItem[] {
    return this.picked;
  }

  get canAdd(): boolean {
    return this.picked.length < this.most;
  }

  async pick(): Promise<void> {
    const files = await pickFiles({ accept: this.accept, isMultiple: true });
    if (this.isDisposed) return;
    const added = files.slice(0, this.most - this.picked.length).map((file) => itemOf(file));
    this.picked = [...this.picked, ...added];
    this.notifyListeners();
    if (this.kept) for (const item of added) await this.keepCopy(item).catch(reportError);
  }

  remove({ address }: PickedItem): void {
    const removed = this.picked.find((item) => item.address === address);
    URL.revokeObjectURL(address);
    if (removed?.copy) void deleteTemporary(removed.copy);
    this.picked = this.picked.filter((item) => item !== removed);
    this.save();
    this.notifyListeners();
  }

  /** Copies them to where they can be sent from. Says so when that fails. */
  async takeIn(): Promise<readonly string[] | undefined> {
    try {
      return await Promise.all(this.picked.map(({ file }) => platform().files.takeIn(file, file.name)));
    } catch {
      const label = AppStrings.t(this.label);
      showToast(AppStrings.t("composerOpenAttachmentFailed", { value1: label }));
      return undefined;
    }
  }

  clear(): void {
    for (const item of this.picked) this.remove(item);
  }

  /** What wasn't removed is there again the next time. */
  override dispose(): void {
    for (const { address } of this.picked) URL.revokeObjectURL(address);
    super.dispose();
  }

  private async keepCopy({ file, address }: PickedItem): Promise<void> {
    const copy = await platform().files.takeIn(file, file.name);
    if (!this.picked.some((item) => item.address === address)) {
      void deleteTemporary(copy);
      return;
    }
    this.picked = this.picked.map((item) => (item.address === address ? { ...item, copy } : item));
    this.save();
  }

  private async bringBack(paths: readonly string[]): Promise<void> {
    for (const path of paths) {
      const bytes = await platform()
        .files.readBytes(path)
        .catch(() => undefined);
      if (!bytes) continue;
      const file = new File([bytes as BlobPart], path.slice(path.lastIndexOf("/") + 1));
      if (this.isDisposed) return;
      this.picked = [...this.picked, itemOf(file, path)];
      this.notifyListeners();
    }
  }

  private save(): void {
    const copies = this.picked.flatMap(({ copy }) => copy ?? []);
    this.kept?.keep(copies.length > 0 ? copies : undefined);
  }
}

function itemOf(file: File, copy?: string): PickedItem {
  const isVideo = mediaKind(file.name) === "video";
  return { file, address: URL.createObjectURL(file), isVideo, copy };
}
