import type { Written } from "../scheme/Tl.ts";

type MediaKind = "photo" | "video" | "round" | "voice" | "music" | "gif" | "sticker" | "file" | undefined;

/** What people take a message's media for; undefined for what is neither picture, sound nor file. */
export function mediaKind(media: Written<"MessageMedia"> | undefined): MediaKind {
  if (media?._ === "messageMediaPhoto") return "photo";
  if (media?._ !== "messageMediaDocument" || media.document?._ !== "document") return undefined;
  const { attributes = [] } = media.document;
  const has = (name: string) => attributes.some(({ _ }) => _ === name);
  if (has("documentAttributeSticker")) return "sticker";
  if (has("documentAttributeAnimated")) return "gif";
  for (const one of attributes) {
    if (one._ === "documentAttributeAudio") return one.voice ? "voice" : "music";
    if (one._ === "documentAttributeVideo") return one.round_message ? "round" : "video";
  }
  return "file";
}
