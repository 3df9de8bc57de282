import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import type { TextKey } from "../../../l10n/texts/defineTexts.ts";
import { platform } from "../../../platform/Platform.ts";
import { pickFiles, picturesAndVideos } from "../../../platform/pickFiles.ts";
import { mediaKind } from "../attachments/files/mediaKind.ts";

interface PickedItem {
  readonly file: File;
  /** Under which the page can show it. */
  readonly address: string;
  readonly isVideo: boolean;
}

interface PickedMediaOptions {
  readonly onlyPhotos?: boolean;
  readonly most?: number;
}

/** The pictures and videos that go with a post, in their order. */
export class PickedMedia extends ChangeNotifier {
  private picked: readonly PickedItem[] = [];
  private readonly most: number;
  private readonly accept: string;
  /** What can be added. */
  readonly label: TextKey;

  constructor({ onlyPhotos = false, most = 9 }: PickedMediaOptions = {}) {
    super();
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
    const added = files.slice(0, this.most - this.picked.length).map((file) => ({
      file,
      address: URL.createObjectURL(file),
      isVideo: mediaKind(file.name) === "video",
    }));
    this.picked = [...this.picked, ...added];
    this.notifyListeners();
  }

  remove(item: PickedItem): void {
    URL.revokeObjectURL(item.address);
    this.picked = this.picked.filter((other) => other !== item);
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

  override dispose(): void {
    this.clear();
    super.dispose();
  }
}
