import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { showToast } from "../../../components/overlay/showToast.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { platform } from "../../../platform/Platform.ts";
import { pickFiles } from "../../../platform/pickFiles.ts";

const mostItems = 9;

interface PickedItem {
  readonly file: File;
  /** Under which the page can show it. */
  readonly address: string;
  readonly isVideo: boolean;
}

/** The pictures and videos that go with a post, in their order. */
export class PickedMedia extends ChangeNotifier {
  private picked: readonly PickedItem[] = [];

  get items(): readonly PickedItem[] {
    return this.picked;
  }

  get canAdd(): boolean {
    return this.picked.length < mostItems;
  }

  async pick(): Promise<void> {
    const files = await pickFiles({ accept: "image/*,video/*", isMultiple: true });
    if (this.isDisposed) return;
    const added = files.slice(0, mostItems - this.picked.length).map((file) => ({
      file,
      address: URL.createObjectURL(file),
      isVideo: /\.(mp4|mov|m4v|webm)$/i.test(file.name),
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
      const label = AppStrings.t("richTextComposerPhotoVideo");
      showToast(AppStrings.t("composerOpenAttachmentFailed", { value1: label }));
      return undefined;
    }
  }

  override dispose(): void {
    for (const { address } of this.picked) URL.revokeObjectURL(address);
    super.dispose();
  }
}
