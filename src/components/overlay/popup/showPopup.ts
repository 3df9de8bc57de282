import type { PressPoint } from "../../pressable/usePressGestures.ts";
import { type ModalBuilder, type ModalOptions, showModal } from "../Modal.ts";

/** Shows a view beside an element, or where the pointer is; a tap outside closes it. */
export function showPopup<T = void>(
  anchor: Element | PressPoint,
  build: ModalBuilder<T>,
  options?: ModalOptions,
): Promise<T | undefined> {
  return showModal<T>("popup", build, { ...options, anchor });
}
