import type { ComponentProps } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { TDImage } from "../../components/pictures/TDImage.tsx";
import { useModels } from "../../models/useModels.ts";

/** The picture of a message. A photo comes in full only if the user lets photos do so by themselves. */
export function MessagePicture({ image, ...props }: ComponentProps<typeof TDImage>) {
  const isWhole = useSelector(useModels().autoDownload, (model) => model.loadsLargePhotos);
  return (
    <TDImage {...props} image={image?.mediumId && !isWhole ? { ...image, id: image.mediumId } : image} />
  );
}
