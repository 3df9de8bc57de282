/*
 * Makes a chatPhoto out of a picture or film that the program hands in. A picture becomes the
 * photo directly; a film has to be an MP4, and its first picture, or a sample if there is none,
 * becomes the still image that carries the animation. Both inputs are first marked as uploaded,
 * and both end in photoOfFile.
 */
import type * as td from "../../protocol/generated/td.ts";
import { fileOfInput } from "../content/contentOfInput.ts";
import { square } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import { type Received, refuse } from "../core/requests.ts";
import { sampleFile } from "./sampleFile.ts";
import type { World } from "./World.ts";

/** The photo of a chat or a user that Telegram makes of a picture or a film. */
export async function photoOfInput(
  world: World,
  input: Received<td.InputChatPhoto$Input>,
): Promise<td.chatPhoto> {
  if (input["@type"] === "inputChatPhotoStatic") {
    return photoOfFile(await uploaded(world, input.photo), world.now());
  }
  if (input["@type"] !== "inputChatPhotoAnimation") return refuse(400, `${input["@type"]} is not simulated`);
  const file = await uploaded(world, input.animation);
  const { path } = file.local;
  // An MP4 has "ftyp" in bytes 4 to 7. Without any bytes the film is refused too.
  if (!isMp4(await world.files.read(path))) return refuse(400, "VIDEO_FILE_INVALID");
  const picture = await world.files.firstPicture(path);
  const still = picture
    ? world.files.add({
        key: `still:${path}`,
        folder: "profile_photos",
        name: `still-${file.id}.jpg`,
        size: picture.length,
        bytes: () => picture,
      })
    : sampleFile(world.files, square("beach"));
  // The film's file id replaces the still's, so films that share the sample still keep photo ids
  // of their own.
  return {
    ...photoOfFile(still, world.now()),
    id: String(file.id),
    animation: {
      "@type": "animatedChatPhoto",
      length: 640,
      file,
      main_frame_timestamp: input.main_frame_timestamp,
    },
  };
}

/**
 * There is a single size, given as 640 by 640 whatever the picture measures.
 */
export const photoOfFile = (photo: td.file, added_date: number): td.chatPhoto =>
  make<td.chatPhoto>({
    "@type": "chatPhoto",
    id: String(photo.id),
    added_date,
    sizes: [{ "@type": "photoSize", type: "c", photo, width: 640, height: 640, progressive_sizes: [] }],
  });

async function uploaded(world: World, input: Parameters<typeof fileOfInput>[1]): Promise<td.file> {
  const file = await fileOfInput(world, input);
  // Changes the file object itself, so whoever else holds it sees the upload as done.
  file.remote = { ...file.remote, is_uploading_completed: true, uploaded_size: file.size };
  return file;
}

/** Telegram takes no other films here. */
const isMp4 = (bytes: Uint8Array | null) =>
  bytes !== null && new TextDecoder("latin1").decode(bytes.subarray(4, 8)) === "ftyp";
