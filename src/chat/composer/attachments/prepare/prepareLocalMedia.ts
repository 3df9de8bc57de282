import { AppStrings } from "../../../../l10n/AppStrings.ts";
import { ExplainedError } from "../../../../l10n/ExplainedError.ts";
import { formatAt } from "../../../../media/files/formatAt.ts";
import { fileAddress } from "../../../../platform/fileAddress.ts";
import { platform } from "../../../../platform/Platform.ts";
import type {
  ComposerLocalMediaKind,
  MediaSendItem,
  MediaSendQuality,
} from "../../../model/records/MediaSendResult.ts";
import type { PreparedMedia } from "../../../model/records/PreparedMedia.ts";
import { photoSizeAt } from "../files/pictureSize.ts";
import { PhotoWorker, UnreadablePicture } from "../photos/PhotoWorker.ts";
import { compressedSide, isTooLong } from "../photos/photoSize.ts";
import { readVideo } from "./readVideo.ts";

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
  async photo(path, quality) {
    const isCompressed = quality === "compressed";
    const order = isCompressed
      ? { longestSide: compressedSide, quality: 0.8 }
      : { quality: 0.9, keepsOriginal: true };
    const photo = await PhotoWorker.shared.draw({ source: fileAddress(path), ...order }).catch((error) => {
      // What is written into it stays here, unless its sender wants otherwise.
      if (isCompressed && error instanceof UnreadablePicture)
        throw new ExplainedError(AppStrings.t("mediaSendCannotCompress"));
      return undefined;
    });
    if (!photo || isTooLong(photo.whole)) return prepareKind.document(path, quality);
    const { drawn, width, height } = photo;
    return { kind: "photo", path: drawn ? await takeIn(drawn, "photo.jpg") : path, width, height };
  },

  async video(path, quality) {
    const facts = await readVideo(fileAddress(path)).catch(() => undefined);
    // Broken off, or a sound alone: nobody could watch it.
    if (!facts?.width) return prepareKind.document(path, quality);
    const { picture, ...known } = facts;
    const thumbnail = picture
      ? { ...picture.size, path: await takeIn(picture.jpeg, "thumbnail.jpg") }
      : await pictureByHost(path);
    return { kind: "video", path, ...known, thumbnail };
  },

  async animation(path, quality) {
    const { ending } = (await formatAt(path)) ?? {};
    try {
      if (ending === "gif") return { kind: "animation", path, ...(await photoSizeAt(fileAddress(path))) };
      // Telegram would keep only the first picture of others.
      const { makeFilm } = await import("../../../../media/video/makeFilm.ts");
      const film = await makeFilm(fileAddress(path), `image/${ending}`);
      if (!film) return prepareKind.photo(path, quality);
      const made = await takeIn(film, "animation.mp4");
      return { ...(await prepareKind.video(made, quality)), kind: "animation" };
    } catch {
      // It still moves when it is opened.
      return prepareKind.document(path, quality);
    }
  },

  async document(path, quality) {
    const format = await formatAt(path);
    // Nobody may make of it again what it can't be. Sounds that are built like films can be heard.
    const isPlainFile = format !== undefined && !/\.(?:m4[ab]|mka|weba)$/i.test(path);
    const file = { kind: "document", isPlainFile } as const;
    if (format?.kind !== "photo" || quality === "original") return { ...file, path };
    // Its sender chose a photo, which doesn't tell where it was taken.
    const order = { source: fileAddress(path), quality: 0.9, isFile: true };
    const { drawn } = await PhotoWorker.shared.draw(order).catch(() => ({ drawn: undefined }));
    if (!drawn) return { ...file, path };
    const ending = drawn.type === "image/png" ? ".png" : ".jpg";
    const name = path.slice(path.lastIndexOf("/") + 1).replace(/(?:\.[^.]*)?$/, ending);
    return { ...file, path: await takeIn(drawn, name) };
  },
};

const takeIn = (content: Blob, name: string) => platform().files.takeIn(content, name);

/** Of films that the browser can't show, such as most that phones make. */
async function pictureByHost(film: string): Promise<PreparedMedia["thumbnail"]> {
  const path = await platform()
    .channels["zelk/films"].picture(film)
    .catch(() => null);
  return path === null ? undefined : { path, ...(await photoSizeAt(fileAddress(path))) };
}
