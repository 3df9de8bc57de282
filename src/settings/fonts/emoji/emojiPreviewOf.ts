/*
 * Finds the picture that stands for an emoji font by the font's key, and tells whether it is a
 * black one that has to be adapted to a dark ground.
 */
import blobmoji from "./previews/blobmoji.svg";
import emojitwo from "./previews/emojitwo.svg";
import fluent from "./previews/fluent.svg";
import fluentFlat from "./previews/fluent-flat.svg";
import fluentMono from "./previews/fluent-mono.svg";
import noto from "./previews/noto.svg";
import notoMono from "./previews/noto-mono.svg";
import openmoji from "./previews/openmoji.svg";
import twemoji from "./previews/twemoji.svg";

interface EmojiPreview {
  readonly address: string;
  /** Black, and so white on dark ground. */
  readonly isMono?: boolean;
}

/**
 * Keys are compared exactly. A misspelt one raises no error but shows the picture of the fallback.
 */
const previews: ReadonlyMap<string, EmojiPreview> = new Map([
  ["noto-mono", { address: notoMono, isMono: true }],
  ["blobmoji", { address: blobmoji }],
  ["fluent", { address: fluent }],
  ["fluent-flat", { address: fluentFlat }],
  ["fluent-mono", { address: fluentMono, isMono: true }],
  ["twemoji", { address: twemoji }],
  ["openmoji", { address: openmoji }],
  ["emojitwo", { address: emojitwo }],
]);

/** How the face with tears of joy looks in a font. */
export function emojiPreviewOf(key: string): EmojiPreview {
  // A key without an entry gets the coloured noto picture, with isMono left undefined.
  return previews.get(key) ?? { address: noto };
}
