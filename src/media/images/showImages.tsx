import { showModal } from "../../components/overlay/Modal.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { FullImageViewer, type ImageViewerOptions } from "./FullImageViewer.tsx";

interface ShowOptions extends ImageViewerOptions {
  /** Closes the viewer. */
  readonly end?: AbortSignal;
}

/** Shows pictures over everything, beginning with one of them, which grows out of the view it was tapped in. */
export async function showImages(
  images: readonly TdFileRef[],
  index: number,
  from?: Element | null,
  { end, ...options }: ShowOptions = {},
): Promise<void> {
  await showModal<void>(
    "free",
    (close) => {
      end?.addEventListener("abort", () => close());
      return (
        <FullImageViewer
          {...options}
          images={images}
          initialIndex={index}
          from={from ?? undefined}
          onClose={() => close()}
        />
      );
    },
    { label: AppStrings.t("composerImage") },
  );
}
