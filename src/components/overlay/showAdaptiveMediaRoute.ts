import { type ModalBuilder, type ModalOptions, showModal } from "./Modal.ts";

/** Covers everything with a page of its own, such as a picture; resolves with its result. */
export function showAdaptiveMediaRoute<T = void>(
  build: ModalBuilder<T>,
  label?: string,
  owner?: ModalOptions["owner"],
): Promise<T | undefined> {
  return showModal<T>("route", build, { label, owner });
}
