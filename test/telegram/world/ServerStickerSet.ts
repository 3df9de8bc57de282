import type { Read, Written } from "../scheme/Tl.ts";

/** Stickers or custom emoji that belong together. */
export interface ServerStickerSet {
  readonly id: number;
  readonly title: string;
  /** Links name it so. Sets that the library itself needs bear the name by which it asks for them. */
  readonly name: string;
  readonly isEmoji: boolean;
  readonly stickers: readonly { readonly emoji: string; readonly document: StickerDocument }[];
}

export type StickerDocument = Extract<Written<"Document">, { readonly _: "document" }>;

/** They are the same for everybody. */
export const stickerSets: ServerStickerSet[] = [];

export function findStickerSet(asked: Read<"InputStickerSet">): ServerStickerSet | undefined {
  if (asked._ === "inputStickerSetID") return stickerSets.find(({ id }) => id === Number(asked.id));
  const name = "short_name" in asked ? asked.short_name : asked._;
  return stickerSets.find((set) => set.name.toLowerCase() === name.toLowerCase());
}

export const stickerDocument = (id: number): StickerDocument | undefined =>
  stickerSets.flatMap(({ stickers }) => stickers).find(({ document }) => document.id === id)?.document;
