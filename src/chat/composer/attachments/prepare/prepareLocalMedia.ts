import { AppStrings } from "../../../../l10n/AppStrings.ts";
import { ExplainedError } from "../../../../l10n/ExplainedError.ts";
import { fileAddress } from "../../../../platform/fileAddress.ts";
import { platform } from "../../../../platform/Platform.ts";
import type {
  ComposerLocalMediaKind,
  MediaSendItem,
  MediaSendQuality,
} from "../../../model/records/MediaSendResult.ts";
import type { PreparedMedia } from "../../../model/records/PreparedMedia.ts";
import type { PhotoOrder } from "../photos/PhotoOrder.ts";
import { PhotoWorker, UnreadablePicture } from "../photos/PhotoWorker.ts";
import { readVideo } from "./readVideo.ts";

const compressedSide = 1280;
/** Telegram refuses narrower photos. */
const greatestRatio = 20;

/** Makes a picked file ready to be sent. Only photos that are to be compressed fail when they can't be read. */
export async function prepareLocalMedia(
  { path, editedPath, kind }: MediaSendItem,
  quality: MediaSendQuality,
  sendAsFile: boolean,
): Promise<PreparedMedia> {
  const picked = editedPath ?? path;
  if (sendAsFile) return { kind: "document", path: picked, isPlainFile: true };
  return prepareKind[kind](picked, quality).catch((error) => {
    if (error instanceof ExplainedError) throw error;
    return { kind, path: picked };
  });
}

type Prepare = (path: string, quality: MediaSendQuality) => Promise<PreparedMedia>;

const prepareKind: Readonly<Record<ComposerLocalMediaKind, Prepare>> = {
  photo: preparePhoto,

  async video(path) {
    const { picture, ...known } = await readVideo(fileAddress(path)).catch(() => ({ picture: undefined }));
    const thumbnail = picture && {
      path: await platform().files.takeIn(picture.jpeg, "thumbnail.jpg"),
      width: picture.width,
      height: picture.height,
    };
    return { kind: "video", path, ...known, thumbnail };
  },

  async animation(path) {
    const order = { source: fileAddress(path), quality: 1, keepsOriginal: true };
    const size = await PhotoWorker.shared.draw(order).catch(() => undefined);
    return { kind: "animation", path, width: size?.width, height: size?.height };
  },

  document: async (path) => ({ kind: "document", path }),
};

async function preparePhoto(path: string, quality: MediaSendQuality): Promise<PreparedMedia> {
  const isCompressed = quality === "compressed";
  const draw = (order: Omit<PhotoOrder, "source">) =>
    PhotoWorker.shared.draw({ source: fileAddress(path), ...order }).catch((error) => {
      // What is written into it stays here, unless its sender wants otherwise.
      if (isCompressed && error instanceof UnreadablePicture)
        throw new ExplainedError(AppStrings.t("mediaSendCannotCompress"));
      return undefined;
    });
  const takeIn = (jpeg: Blob | undefined) => (jpeg ? platform().files.takeIn(jpeg, "photo.jpg") : path);
  const photo = await draw(
    isCompressed ? { longestSide: compressedSide, quality: 0.8 } : { quality: 0.9, keepsOriginal: true },
  );
  if (!photo) return { kind: "document", path };
  const { jpeg, width, height } = photo;
  // Telegram couldn't show it as a photo either.
  if (Math.max(width, height) > Math.min(width, height) * greatestRatio)
    return {
      kind: "document",
      path: await takeIn((isCompressed && (await draw({ quality: 0.9 }))?.jpeg) || jpeg),
    };
  return { kind: "photo", path: await takeIn(jpeg), width, height };
}
