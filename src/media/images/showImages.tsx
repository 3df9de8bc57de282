import { type ComponentProps, useMemo } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { showModal } from "../../components/overlay/Modal.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { FullImageViewer, type ImageViewerOptions } from "./FullImageViewer.tsx";
import { PhotoRow } from "./PhotoRow.ts";

interface ShowOptions extends ImageViewerOptions {
  /** Closes the viewer. */
  readonly end?: AbortSignal;
}

/** Shows pictures over everything, beginning with one of them, which grows out of the view it was tapped in. */
export async function showImages(
  images: readonly TdFileRef[] | PhotoRow,
  index: number,
  from?: Element | null,
  { end, ...options }: ShowOptions = {},
): Promise<void> {
  await showModal<void>(
    "free",
    (close) => {
      end?.addEventListener("abort", () => close());
      const props = { ...options, initialIndex: index, from: from ?? undefined, onClose: () => close() };
      return images instanceof PhotoRow ? (
        <PhotoViewer {...props} row={images} />
      ) : (
        <FullImageViewer {...props} images={images} />
      );
    },
    { label: AppStrings.t("composerImage") },
  );
}

function PhotoViewer({
  row,
  ...props
}: Omit<ComponentProps<typeof FullImageViewer>, "images"> & { row: PhotoRow }) {
  const { photos, before } = useSelector(row, ({ photos, before }) => ({ photos, before }), shallowEqual);
  const images = useMemo(() => photos.map(({ image }) => image!), [photos]);
  return <FullImageViewer {...props} images={images} before={before} onTurn={row.look} />;
}
