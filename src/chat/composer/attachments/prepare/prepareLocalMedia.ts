import { fileAddress } from "../../../../platform/fileAddress.ts";
import { platform } from "../../../../platform/Platform.ts";
import type {
  ComposerLocalMediaKind,
  MediaSendItem,
  MediaSendQuality,
} from "../../../model/records/MediaSendResult.ts";
import type { PreparedMedia } from "../../../model/records/PreparedMedia.ts";
import { PhotoWorker } from "../photos/PhotoWorker.ts";
import { readVideo } from "./readVideo.ts";

const compressedSide = 1280;
/** Telegram refuses narrower photos. */
const greatestRatio = 20;

/** Makes a picked file ready to be sent. Never fails: what can't be read goes out as it is. */
export async function prepareLocalMedia(
  { path, editedPath, kind }: MediaSendItem,
  quality: MediaSendQuality,
  sendAsFile: boolean,
): Promise<PreparedMedia> {
  const picked = editedPath ?? path;
  if (sendAsFile) return { kind: "document", path: picked, isPlainFile: true };
  return prepareKind[kind](picked, quality).catch(() => ({ kind, path: picked }));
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
  const order =
    quality === "compressed"
      ? { longestSide: compressedSide, quality: 0.8 }
      : { quality: 0.9, keepsOriginal: true };
  const photo = await PhotoWorker.shared.draw({ source: fileAddress(path), ...order }).catch(() => undefined);
  // Telegram couldn't show it as a photo either.
  if (!photo || Math.max(photo.width, photo.height) > Math.min(photo.width, photo.height) * greatestRatio)
    return { kind: "document", path };
  const { jpeg, width, height } = photo;
  const sent = jpeg ? await platform().files.takeIn(jpeg, "photo.jpg") : path;
  return { kind: "photo", path: sent, width, height };
}
