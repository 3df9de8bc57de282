import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";

type Document = Extract<Written<"Document">, { readonly _: "document" }>;

/** Stickers or custom emoji that belong together. */
export interface ServerStickerSet {
  readonly id: number;
  readonly title: string;
  /** Links name it so. Sets that Telegram itself needs are found by the name of their kind. */
  readonly name: string;
  readonly isEmoji: boolean;
  readonly stickers: readonly { readonly emoji: string; readonly document: Document }[];
}

interface Drawn {
  readonly emoji: string;
  readonly bytes: Uint8Array;
  readonly type: "image/webp" | "video/webm" | "application/x-tgsticker";
}

const side = 512;
/** They are the same for everybody. */
const sets: ServerStickerSet[] = [];

export function addStickerSet(
  account: TelegramAccount,
  { title, name, isEmoji = false }: { title: string; name: string; isEmoji?: boolean },
  drawn: readonly Drawn[],
): ServerStickerSet {
  const id = account.nextNumber();
  const stickerset = { _: "inputStickerSetID", id, access_hash: id } as const;
  const stickers = drawn.map(({ emoji: alt, bytes, type }) => {
    const number = account.nextNumber();
    account.files.set(`file ${number}`, Buffer.from(bytes));
    const size = { w: side, h: side };
    const document: Document = {
      _: "document",
      id: number,
      access_hash: number,
      file_reference: Buffer.from("reference"),
      date: 1,
      dc_id: 2,
      mime_type: type,
      size: bytes.length,
      attributes: [
        type === "video/webm"
          ? { _: "documentAttributeVideo", duration: 2, ...size }
          : { _: "documentAttributeImageSize", ...size },
        isEmoji
          ? { _: "documentAttributeCustomEmoji", free: true, alt, stickerset }
          : { _: "documentAttributeSticker", alt, stickerset },
        { _: "documentAttributeFilename", file_name: `sticker.${type === "image/webp" ? "webp" : "tgs"}` },
      ],
    };
    return { emoji: alt, document };
  });
  const set = { id, title, name, isEmoji, stickers };
  sets.push(set);
  return set;
}

export function findStickerSet(asked: Read<"InputStickerSet">): ServerStickerSet | undefined {
  if (asked._ === "inputStickerSetID") return sets.find(({ id }) => id === Number(asked.id));
  const name = "short_name" in asked ? asked.short_name : asked._;
  return sets.find((set) => set.name.toLowerCase() === name.toLowerCase());
}

export const stickerDocument = (id: number): Document | undefined =>
  sets.flatMap(({ stickers }) => stickers).find(({ document }) => document.id === id)?.document;
