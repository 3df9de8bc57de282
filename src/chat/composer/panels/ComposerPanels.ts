import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";

export type ComposerPanel = "none" | "emoji" | "sticker" | "function" | "voice";

/** What is open below the input field, and which of its tabs. */
export class ComposerPanels extends ChangeNotifier {
  open: ComposerPanel = "none";
  /** A set of custom emoji; the standard ones without it. */
  emojiTab: bigint | undefined = undefined;
  /** A sticker set; the first one without it. */
  stickerTab: bigint | undefined = undefined;

  show(panel: ComposerPanel): void {
    if (panel === this.open) return;
    this.open = panel;
    this.notifyListeners();
  }

  close(): void {
    this.show("none");
  }

  showEmoji(setId: bigint | undefined): void {
    this.emojiTab = setId;
    this.notifyListeners();
  }

  showStickers(setId: bigint | undefined): void {
    this.stickerTab = setId;
    this.notifyListeners();
  }
}
