import type { ReactNode } from "react";
import type { Disposable, DisposableStore } from "../../base/Disposable.ts";
import { backDispatcher } from "../../navigation/BackDispatcher.ts";
import { Navigator } from "../../navigation/Navigator.ts";
import type { PressPoint } from "../pressable/usePressGestures.ts";
import { focusTrail } from "./focus.ts";
import { appOverlay, type Overlay } from "./Overlay.ts";

/** In the middle, at the lower edge, over everything, beside its anchor, or where its content puts itself. */
type ModalKind = "dialog" | "sheet" | "route" | "popup" | "free";

export interface ModalOptions {
  /** A tap outside, Back and Escape close it, unless its content takes care of them. */
  isDismissible?: boolean;
  /** A sheet can be pulled down with a finger. */
  isDraggable?: boolean;
  /** A sheet may take the whole height instead of little more than half of it. */
  isTall?: boolean;
  /** What it is, for screen readers. */
  label?: string;
  role?: "dialog" | "alertdialog" | "menu";
  /** The program comes up with it by itself, whatever the user has just done. */
  isUnasked?: boolean;
  /** What a popup belongs to. */
  anchor?: Element | PressPoint;
  overlay?: Overlay;
  /** It closes with these, such as those of the chat that it is for. */
  owner?: DisposableStore;
}

/** Draws a layer's content; `close` ends the layer with its result. */
export type ModalBuilder<T> = (close: (result?: T) => void) => ReactNode;

/** One layer over the pages that takes all input until it is closed. */
export class Modal implements Disposable {
  private static nextKey = 1;

  readonly key = Modal.nextKey++;
  /** Pages that its content opens lie over it, and leave it as it was. */
  readonly navigator = new Navigator();
  readonly content: ReactNode;
  /** What had the keyboard before, the latest first: the first that is still there gets it back. */
  readonly openers: readonly Element[];
  private readonly registration: Disposable;
  private closing = false;

  constructor(
    readonly kind: ModalKind,
    build: ModalBuilder<unknown>,
    readonly options: ModalOptions,
    private readonly overlay: Overlay,
    private readonly onClose: (result: unknown) => void,
  ) {
    this.openers = focusTrail(overlay);
    // Under a call or the lock it isn't what the user sees, even when it opened later.
    this.registration = backDispatcher.add(() => overlay.audience.isThere && this.back());
    this.content = build((result) => this.close(result));
    options.owner?.add(this);
  }

  /** True from the moment it has its result: it is only drawn still while it goes away. */
  get isClosing(): boolean {
    return this.closing;
  }

  close(result?: unknown): void {
    if (this.closing) return;
    this.closing = true;
    this.registration.dispose();
    this.options.owner?.forget(this);
    this.overlay.updateModals();
    this.onClose(result);
  }

  dispose(): void {
    this.close();
  }

  dismiss(): void {
    if (this.options.isDismissible ?? true) this.close();
  }

  /** As the user asks for it: its content may have something to say first. */
  back(): boolean {
    if (!this.navigator.back()) this.dismiss();
    return true;
  }
}

/** Opens a layer; resolves with its result when it closes, undefined when it was dismissed. */
export function showModal<T>(
  kind: ModalKind,
  build: ModalBuilder<T>,
  options: ModalOptions = {},
): Promise<T | undefined> {
  const { overlay = appOverlay } = options;
  return new Promise((resolve) => {
    const done = (result: unknown) => resolve(result as T | undefined);
    overlay.addModal(new Modal(kind, build as ModalBuilder<unknown>, options, overlay, done));
  });
}
