import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import type { Files } from "../state/Files.ts";
import { formatted } from "../text/markup.ts";
import { photoOf, scene } from "./pictures.ts";

type Maker = (files: Files, what: string, caption: td.formattedText, seed: number) => td.MessageContent;

const variants = 6;

const photo: Maker = (files, what, caption, seed) => {
  const isUpright = seed % 4 === 1;
  const motif = scene(what, seed % variants);
  return make<td.messagePhoto>({
    "@type": "messagePhoto",
    photo: isUpright ? photoOf(files, motif, 960, 1280) : photoOf(files, motif),
    caption,
  });
};

const makers: Readonly<Record<string, Maker>> = {
  photo,
  album: photo,
};

/** The content of a message that a talk describes by a text and, perhaps, something that comes with it. */
export function contentOf(
  files: Files,
  text: string,
  media: readonly [kind: string, what: string] | undefined,
  seed: number,
): td.MessageContent {
  const caption = formatted(text);
  if (!media) return { "@type": "messageText", text: caption };
  const maker = makers[media[0]];
  if (!maker) throw new Error(`Nothing makes "${media[0]}"`);
  return maker(files, media[1], caption, seed);
}
