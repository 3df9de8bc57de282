import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { Audience, type Owned } from "./Audience.ts";
import type { Modal } from "./Modal.ts";

export interface Toast {
  readonly key: number;
  readonly text: string;
}

/** What lies over all pages: modal layers, and toasts above them. `OverlayHost` draws it. */
export class Overlay extends ChangeNotifier {
  private static nextToast = 1;

  readonly audience = new Audience();
  private modalLayers: readonly Modal[] = [];
  private shownToasts: readonly Toast[] = [];

  /** From the lowest to the one on top; a new list object for each change. */
  get modals(): readonly Modal[] {
    return this.modalLayers;
  }

  get toasts(): readonly Toast[] {
    return this.shownToasts;
  }

  addModal(modal: Modal): void {
    this.modalLayers = [...this.modalLayers, modal];
    this.notifyListeners();
  }

  /** A layer began to close. */
  updateModals(): void {
    this.modalLayers = [...this.modalLayers];
    this.notifyListeners();
  }

  removeModal(modal: Modal): void {
    this.modalLayers = this.modalLayers.filter((other) => other !== modal);
    modal.navigator.dispose();
    this.notifyListeners();
  }

  addToast(text: string): void {
    this.shownToasts = [...this.shownToasts, { key: Overlay.nextToast++, text }];
    this.notifyListeners();
  }

  /** What was told of the account before goes with it. */
  changeAccount(account: Owned): void {
    this.shownToasts = [];
    this.notifyListeners();
    this.audience.show(account);
  }

  removeToast(toast: Toast): void {
    this.shownToasts = this.shownToasts.filter((other) => other !== toast);
    this.notifyListeners();
  }
}

/** The overlay of the program's window. */
export const appOverlay = new Overlay();
