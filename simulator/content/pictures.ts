import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { seedOf } from "../core/random.ts";
import { jpegFile, jpegSize, toBase64 } from "../media/bytes.ts";
import { encodeJpeg } from "../media/encodeJpeg.ts";
import type { Picture } from "../media/Picture.ts";
import { paintPortrait } from "../media/portrait.ts";
import { paintScene } from "../media/scenes.ts";
import type { FileSource, Files } from "../state/Files.ts";

interface Motif {
  readonly key: string;
  paint(width: number, height: number): Picture;
}

export const scene = (name: string, seed = 0): Motif => ({
  key: `${name}-${seed}`,
  paint: (width, height) => paintScene(name, seed, width, height),
});

const faces = 48;

const portrait = (seed: number): Motif => ({
  key: `portrait-${seed % faces}`,
  paint: (width) => paintPortrait(seed % faces, width),
});

const miniatures = new Map<string, td.minithumbnail>();

export function miniature(motif: Motif, width: number, height: number): td.minithumbnail {
  const scale = 40 / Math.max(width, height);
  const size = [Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale))] as const;
  const key = `${motif.key}:${size.join("x")}`;
  let found = miniatures.get(key);
  if (!found) {
    const data = toBase64(encodeJpeg(motif.paint(...size), 40));
    found = { "@type": "minithumbnail", width: size[0], height: size[1], data };
    miniatures.set(key, found);
  }
  return found;
}

export function pictureFile(
  files: Files,
  motif: Motif,
  width: number,
  height: number,
  folder: FileSource["folder"] = "photos",
): td.file {
  return files.add({
    key: `${folder}:${motif.key}:${width}x${height}`,
    folder,
    name: `${motif.key}.jpg`,
    size: jpegSize(width, height),
    bytes: () => jpegFile(motif.paint(width, height)),
  });
}

/** The sizes in which Telegram keeps a photo. */
const photoSides = [
  ["m", 320],
  ["x", 800],
  ["y", 1280],
] as const;

export function photoOf(files: Files, motif: Motif, width = 1280, height = 960): td.photo {
  const longest = Math.max(width, height);
  const sizes: td.photoSize[] = [];
  for (const [type, side] of photoSides) {
    const scale = Math.min(1, side / longest);
    const [w, h] = [Math.round(width * scale), Math.round(height * scale)];
    if (sizes.at(-1)?.width === w) break;
    const photo = pictureFile(files, motif, w, h);
    sizes.push({ "@type": "photoSize", type, photo, width: w, height: h, progressive_sizes: [] });
  }
  return { "@type": "photo", has_stickers: false, minithumbnail: miniature(motif, width, height), sizes };
}

const facesOf = (files: Files, motif: Motif) => ({
  small: pictureFile(files, motif, 160, 160, "profile_photos"),
  big: pictureFile(files, motif, 640, 640, "profile_photos"),
  minithumbnail: miniature(motif, 40, 40),
});

const photoId = (motif: Motif) => String(seedOf(motif.key) * 1_000_003 + 17);

export const chatPhotoInfo = (files: Files, motif: Motif): td.chatPhotoInfo => ({
  "@type": "chatPhotoInfo",
  ...facesOf(files, motif),
  has_animation: false,
  is_personal: false,
});

/** A user's face, and all pictures that their profile shows. */
export function profilePhotos(files: Files, seed: number, others: readonly Motif[]) {
  const motif = portrait(seed);
  const photo: td.profilePhoto = {
    "@type": "profilePhoto",
    id: photoId(motif),
    ...facesOf(files, motif),
    has_animation: false,
    is_personal: false,
  };
  return {
    photo,
    all: [motif, ...others].map((each, index) => chatPhoto(files, each, 1_700_000_000 - index * 9_000_000)),
  };
}

export const chatPhoto = (files: Files, motif: Motif, date: number): td.chatPhoto =>
  make<td.chatPhoto>({
    "@type": "chatPhoto",
    id: photoId(motif),
    added_date: date,
    minithumbnail: miniature(motif, 640, 640),
    sizes: [160, 320, 640].map((side, index) => ({
      "@type": "photoSize",
      type: "abc"[index] as string,
      photo: pictureFile(files, motif, side, side, "profile_photos"),
      width: side,
      height: side,
      progressive_sizes: [],
    })),
  });
