import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { seedOf } from "../core/random.ts";
import { pictureVariants } from "../media/pictureVariants.ts";
import { sample } from "../media/sample.ts";
import type { Files } from "../state/Files.ts";
import { sampleFile } from "../state/sampleFile.ts";

/** What a view shows until the picture or the film is there. */
export const miniature = (path: string): td.minithumbnail | undefined => {
  const { miniature } = sample(path);
  return miniature && { "@type": "minithumbnail", ...miniature };
};

export const small = (path: string) => path.replace(".jpg", "-small.jpg");

/** A picture in the sizes that the samples have of it, the smallest first. */
function sizesOf(
  files: Files,
  path: string,
  types: readonly [string, string],
  /** Makes files of their own from the same samples. */
  name?: string,
): td.photoSize[] {
  return [small(path), path].map((each, index) => {
    const { width = 0, height = 0 } = sample(each);
    return {
      "@type": "photoSize",
      type: types[index] as string,
      photo: sampleFile(files, each, name ? { name: `${name}-${types[index]}.jpg` } : {}),
      width,
      height,
      progressive_sizes: [],
    };
  });
}

const telegramSizes = { m: 320, x: 800, y: 1280 };

/** A version of the same picture whose longer side has no more than so many pixels. */
function scaled(files: Files, size: td.photoSize, type: keyof typeof telegramSizes): td.photoSize {
  const scale = Math.min(1, telegramSizes[type] / Math.max(size.width, size.height, 1));
  const [width, height] = [size.width, size.height].map((side) => Math.round(side * scale)) as [
    number,
    number,
  ];
  return { ...size, type, photo: files.version(size.photo.id, type), width, height };
}

/** A photo that was sent: beside Telegram's versions stands the file that it was sent from. */
export function sentPhoto(files: Files, photo: td.photo): td.photo {
  const [sent] = photo.sizes;
  if (sent?.type !== "i") return photo;
  sent.photo.local = { ...sent.photo.local, can_be_downloaded: false };
  const types = ["m", "x", "y"] as const;
  return { ...photo, sizes: [...types.map((type) => scaled(files, sent, type)), sent] };
}

/** The seed chooses the light, the details and, for some, that the photo stands upright. */
export const photoPath = (scene: string, seed = 0) => `photos/${scene}-${seed % pictureVariants.photo}.jpg`;

export function photoOf(files: Files, scene: string, seed?: number, name?: string): td.photo {
  const path = photoPath(scene, seed);
  const [preview, whole] = sizesOf(files, path, ["m", "y"], name) as [td.photoSize, td.photoSize];
  return {
    "@type": "photo",
    has_stickers: false,
    minithumbnail: miniature(path),
    sizes: [preview, scaled(files, whole, "x"), whole],
  };
}

/** Square pictures, for profiles and chats. */
export const square = (scene: string, seed = 0) =>
  `profile_photos/${scene}-${seed % pictureVariants.square}.jpg`;

const face = (seed: number) => `profile_photos/face-${seed % pictureVariants.face}.jpg`;

export function chatPhotoInfo(files: Files, path: string): td.chatPhotoInfo {
  return {
    "@type": "chatPhotoInfo",
    small: sampleFile(files, small(path)),
    big: sampleFile(files, path),
    minithumbnail: miniature(path),
    has_animation: false,
    is_personal: false,
  };
}

const photoId = (path: string) => String(seedOf(path) * 1_000_003 + 17);

/** A user's face, and all pictures that their profile shows. */
export function profilePhotos(files: Files, seed: number, others: readonly string[]) {
  const path = face(seed);
  const photo: td.profilePhoto = {
    ...chatPhotoInfo(files, path),
    "@type": "profilePhoto",
    id: photoId(path),
  };
  return {
    photo,
    all: [path, ...others].map((each, index) => chatPhoto(files, each, 1_700_000_000 - index * 9_000_000)),
  };
}

export const chatPhoto = (files: Files, path: string, date: number): td.chatPhoto =>
  make<td.chatPhoto>({
    "@type": "chatPhoto",
    id: photoId(path),
    added_date: date,
    minithumbnail: miniature(path),
    sizes: sizesOf(files, path, ["a", "c"]),
  });
