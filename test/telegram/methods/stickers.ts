import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import {
  findStickerSet,
  type ServerStickerSet,
  stickerDocument,
  stickerSets,
} from "../world/ServerStickerSet.ts";
import { longAgo, now } from "../world/time.ts";
import { newDocument } from "./files.ts";
import type { Methods } from "./Methods.ts";

/** Sets of stickers and custom emoji, and what the user has of them. */
export const stickers: Methods = {
  "messages.getAllStickers": (account) => installed(account, false),
  "messages.getEmojiStickers": (account) => installed(account, true),
  "messages.getStickerSet": (account, { stickerset }) => {
    const set = known(stickerset);
    return {
      _: "messages.stickerSet",
      set: tlStickerSet(account, set),
      packs: packsOf(set.stickers),
      keywords: [],
      documents: set.stickers.map(({ document }) => document),
    };
  },
  "messages.installStickerSet": (account, { stickerset }) => {
    const set = known(stickerset);
    const { settings } = account;
    settings.stickerSets = [set, ...settings.stickerSets.filter((one) => one !== set)];
    account.mention({ _: "updateStickerSets", emojis: set.isEmoji });
    return { _: "messages.stickerSetInstallResultSuccess" };
  },
  "messages.uninstallStickerSet": (account, { stickerset }) => {
    const set = known(stickerset);
    account.settings.stickerSets = account.settings.stickerSets.filter((one) => one !== set);
    account.mention({ _: "updateStickerSets", emojis: set.isEmoji });
    return true;
  },
  "messages.reorderStickerSets": (account, { emojis, order }) => {
    const place = ({ id }: ServerStickerSet) => order.indexOf(id);
    account.settings.stickerSets = account.settings.stickerSets.toSorted((a, b) => place(a) - place(b));
    account.mention({ _: "updateStickerSetsOrder", emojis, order });
    return true;
  },
  "messages.getRecentStickers": ({ settings }, { attached }) => {
    const recent = attached ? [] : settings.recentStickers.flatMap((id) => stickerDocument(id) ?? []);
    const dates = recent.map((_, index) => now() - index);
    return { _: "messages.recentStickers", hash: 1, packs: [], stickers: recent, dates };
  },
  "messages.getCustomEmojiDocuments": (_, { document_id }) =>
    document_id.flatMap((id) => stickerDocument(Number(id)) ?? []),
};

function known(asked: Read<"InputStickerSet">): ServerStickerSet {
  const set = findStickerSet(asked);
  if (!set) throw new TelegramError(400, "STICKERSET_INVALID");
  return set;
}

function installed(account: TelegramAccount, isEmoji: boolean): Written<"messages.AllStickers"> {
  const sets = account.settings.stickerSets.filter((set) => set.isEmoji === isEmoji);
  return { _: "messages.allStickers", hash: 1, sets: sets.map((set) => tlStickerSet(account, set)) };
}

const tlStickerSet = ({ settings }: TelegramAccount, set: ServerStickerSet): Written<"StickerSet"> => ({
  _: "stickerSet",
  id: set.id,
  access_hash: set.id,
  title: set.title,
  short_name: set.name,
  emojis: set.isEmoji,
  installed_date: settings.stickerSets.includes(set) ? longAgo : undefined,
  count: set.stickers.length,
  hash: set.id,
});

const packsOf = (all: ServerStickerSet["stickers"]): Written<"Vector<StickerPack>"> =>
  [...new Set(all.map(({ emoji }) => emoji))].map((emoticon) => ({
    _: "stickerPack",
    emoticon,
    documents: all.filter(({ emoji }) => emoji === emoticon).map(({ document }) => document.id),
  }));

interface Drawn {
  readonly emoji: string;
  readonly bytes: Uint8Array;
  readonly type: "image/webp" | "video/webm" | "application/x-tgsticker";
}

const size = { w: 512, h: 512 };

/** Gives the numbers of its stickers. */
export function addStickerSet(
  account: TelegramAccount,
  { title, name, isEmoji = false }: { title: string; name: string; isEmoji?: boolean },
  drawn: readonly Drawn[],
): number[] {
  const id = account.nextNumber();
  const stickerset = { _: "inputStickerSetID", id, access_hash: id } as const;
  const all = drawn.map(({ emoji, bytes, type }) => {
    const document = newDocument(account, Buffer.from(bytes), type, [
      type === "video/webm"
        ? { _: "documentAttributeVideo", duration: 2, ...size }
        : { _: "documentAttributeImageSize", ...size },
      isEmoji
        ? { _: "documentAttributeCustomEmoji", free: true, alt: emoji, stickerset }
        : { _: "documentAttributeSticker", alt: emoji, stickerset },
    ]);
    return { emoji, document };
  });
  stickerSets.push({ id, title, name, isEmoji, stickers: all });
  return all.map(({ document }) => Number(document.id));
}
