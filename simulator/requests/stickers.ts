/*
 * Serves sticker sets, recent and favorite stickers, and custom emoji from account.world.stickers.
 * Recent and favorite stickers are kept as ids and looked up when needed, and changes are stored
 * first and announced afterwards.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { fileOfInput } from "../content/contentOfInput.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import type { Stickers } from "../state/Stickers.ts";

const stickersOf = (stickers: td.sticker[]): td.stickers => ({ "@type": "stickers", stickers });

/**
 * Ids that aren't found drop out without an error: [a, x, b] with x unknown gives the stickers of
 * a and b.
 */
const resolve = (stickers: Stickers, ids: readonly string[]) => ids.flatMap((id) => stickers.find(id) ?? []);

/**
 * Announces the full list of installed sets of one type, not just the difference, so the changed
 * set must be stored before this is called.
 */
function installedChanged(account: Account, sticker_type: td.StickerType): void {
  const sets = account.world.stickers.ofType(sticker_type["@type"]).filter((set) => set.is_installed);
  account.emit({
    "@type": "updateInstalledStickerSets",
    sticker_type,
    sticker_set_ids: sets.map((set) => set.id),
  });
}

export const stickerRequests = {
  ...local({
    getInstalledStickerSets(account, { sticker_type }) {
      const sets = account.world.stickers.installed(sticker_type?.["@type"] ?? "stickerTypeRegular");
      return { "@type": "stickerSets", total_count: sets.length, sets };
    },

    getRecentStickers: (account) =>
      stickersOf(resolve(account.world.stickers, account.world.stickers.recent)),

    async addFavoriteSticker(account, { sticker }) {
      const { stickers } = account.world;
      const known =
        stickers.byFile((await fileOfInput(account.world, sticker)).id) ?? refuse(400, "Sticker not found");
      // The sticker moves to the front, without a duplicate, and five are kept. From [a, b, c, d,
      // e], adding c gives [c, a, b, d, e], and adding f gives [f, a, b, c, d].
      stickers.favorite = [known.id, ...stickers.favorite.filter((id) => id !== known.id)].slice(0, 5);
      favoriteChanged(account);
      return ok;
    },
  }),

  ...server({
    getStickerSet: (account, { set_id }) => account.world.stickers.load(set_id),

    searchStickerSet(account, { name }) {
      for (const set of account.world.stickers.sets.values()) {
        if (set.name.toLowerCase() === name.toLowerCase()) return set;
      }
      return refuse(400, "STICKERSET_INVALID");
    },

    getCustomEmojiStickers(account, { custom_emoji_ids }) {
      if (custom_emoji_ids.length > 200) refuse(400, "Too many custom emoji identifiers specified");
      return stickersOf(resolve(account.world.stickers, custom_emoji_ids));
    },

    changeStickerSet(account, { set_id, is_installed, is_archived }) {
      const { stickers } = account.world;
      // Archiving wins over installing: when both flags are true, the set is stored as archived
      // and not installed.
      const set = { ...stickers.set(set_id), is_installed: is_installed && !is_archived, is_archived };
      stickers.sets.set(set_id, set);
      account.emit({ "@type": "updateStickerSet", sticker_set: set });
      installedChanged(account, set.sticker_type);
      return ok;
    },
  }),
};

function favoriteChanged(account: Account): void {
  const { stickers } = account.world;
  // Favorites are kept by sticker id, but the update carries the ids of their files.
  const sticker_ids = resolve(stickers, stickers.favorite).map(({ sticker }) => sticker.id);
  account.emit({ "@type": "updateFavoriteStickers", sticker_ids });
}
