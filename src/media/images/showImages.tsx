import type { ReactNode } from "react";
import { showModal } from "../../components/overlay/Modal.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { FullImageViewer, type ViewedImage } from "./FullImageViewer.tsx";

/** Shows pictures over everything, beginning with one of them, which grows out of the view it was tapped in. */
export async function showImages(
  images: readonly TdFileRef[],
  index: number,
  from?: Element | null,
  options: Pick<ViewedImage, "mayBeSaved"> = {},
): Promise<void> {
  const shown = images.map((image, key) => ({ key, image, ...options }));
  const first = shown[Math.min(Math.max(0, index), shown.length - 1)];
  await showViewer((onClose) => (
    <FullImageViewer images={shown} firstKey={first?.key} from={from ?? undefined} onClose={onClose} />
  ));
}

export async function showViewer(build: (onClose: () => void) => ReactNode): Promise<void> {
  const label = AppStrings.t("composerImage");
  await showModal<void>("free", (close) => build(() => close()), { label });
}
