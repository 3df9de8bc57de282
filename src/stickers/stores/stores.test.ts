/*
 * Runs the sticker parser and the two stores against a test client whose TDLib answers are
 * scripted by request name. A test sets the answers, starts a store, lets the pending work finish
 * with settled(), and then checks the packs and the requests that went out. Where answers are set
 * again midway, their place between the settled() calls decides which reply the store sees. The
 * client and its script are made anew before each test.
 */
import { beforeEach, describe, expect, it } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { asTd } from "../../tdlib/testing/asTd.ts";
import type { ScriptedBindings } from "../../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { EmojiStore } from "./EmojiStore.ts";
import { parseStickers } from "./parseStickers.ts";
import { StickerStore } from "./StickerStore.ts";

let library: ScriptedBindings;
let td: TdAccount;

beforeEach(async () => {
  const started = await startTestClient();
  td = started.client.activeAccount;
  library = started.library;
});

/**
 * The number is both the file id and part of the remote id, so expectations can name a sticker by
 * it alone. Fields in more come last and so win over these.
 */
const sticker = (id: number, more: TdObject = {}): TdObject => ({
  "@type": "sticker",
  sticker: { id, remote: { id: `remote-${id}` } },
  ...more,
});
/**
 * Ids are strings, as TDLib writes 64-bit numbers in JSON; the stores give them back as bigint,
 * "10" as 10n. With empty covers a set has no picture unless more brings one.
 */
const set = (id: string, more: TdObject = {}): TdObject => ({ id, title: `Set ${id}`, covers: [], ...more });
/**
 * A timer fires only after the promise callbacks already queued, so replies that are scripted and
 * immediate have been handled by then. One held back by a Deferred has not.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve, 5));

it("stickers are read with what TDLib leaves out", () => {
  // The width is a string and the height a number on purpose: both have to come out as numbers.
  const parsed = parseStickers(
    asTd([
      sticker(1, { width: "300", height: 200, emoji: "🐈" }),
      sticker(2, {
        format: { "@type": "stickerFormatTgs" },
        full_type: { custom_emoji_id: "5368324170671200001" },
      }),
      sticker(3, { format: { "@type": "stickerFormatWebm" }, thumbnail: { file: { id: 4 } } }),
      { "@type": "sticker", emoji: "no file" },
    ]),
  );
  // An array has to match in length too, so three entries also prove that the sticker without a
  // file is gone. Sticker 1 is its own thumbnail, 2 has none because it is a vector animation, and
  // 3 keeps the one it came with. The custom emoji id is beyond what a number holds exactly, hence
  // the bigint.
  expect(parsed).toMatchObject([
    { fileId: 1, remoteId: "remote-1", width: 300, height: 200, emoji: "🐈", thumbnail: { id: 1 } },
    { fileId: 2, width: 512, isTgs: true, thumbnail: undefined, customEmojiId: 5368324170671200001n },
    { fileId: 3, isWebm: true, thumbnail: { id: 4 }, customEmojiId: 0n },
  ]);
});

describe("the sticker store", () => {
  it("lists recent stickers before the installed sets, and fetches a set when it is opened", async () => {
    // Set 11 has no title, so installedSets leaves it out and only 10 and 12 become packs.
    library
      .answer("getRecentStickers", { stickers: [sticker(1)] })
      .answer("getInstalledStickerSets", {
        sets: [
          set("10", { covers: [sticker(5)] }),
          { id: "11" },
          set("12", { thumbnail: { file: { id: 7 } } }),
        ],
      })
      .answer("getStickerSet", { stickers: [sticker(20), sticker(21)] });
    const store = new StickerStore(td);
    store.loadIfNeeded();
    store.loadIfNeeded();
    await settled();
    // The pack with id -1n holds the recent stickers, which arrive whole, so it is loaded from the
    // start. Set 10 takes its picture from its covers and set 12 from its thumbnail, without
    // either being fetched.
    expect(store.packs.map(({ id, cover, loaded }) => [id, cover?.fileId, loaded])).toEqual([
      [-1n, 1, true],
      [10n, 5, false],
      [12n, 7, false],
    ]);
    expect(library.requests("getStickerSet")).toEqual([]);
    // The second call finds the pack loaded and sends nothing, which the single request below
    // proves.
    await store.loadPack(12n);
    await store.loadPack(12n);
    expect(store.packs[2]?.stickers.map(({ fileId }) => fileId)).toEqual([20, 21]);
    expect(library.requests("getStickerSet")).toEqual([{ "@type": "getStickerSet", set_id: "12" }]);
  });

  it("opens the first set at once when there are no recent stickers, and asks again after a failure", async () => {
    // Nothing is scripted for getStickerSet yet, so fetching the first set fails and both stay
    // unloaded until loadPack asks again.
    library.answer("getInstalledStickerSets", { sets: [set("10"), set("11")] });
    const store = new StickerStore(td);
    store.loadIfNeeded();
    await settled();
    expect(store.packs.map(({ loaded }) => loaded)).toEqual([false, false]);
    library.answer("getStickerSet", { stickers: [sticker(20)] });
    await store.loadPack(10n);
    // It has no picture of its own.
    expect(store.packs[0]).toMatchObject({ loaded: true, stickers: [{ fileId: 20 }], cover: { fileId: 20 } });
  });
});

it("stickers used and sets added meanwhile are there when the panel is next opened", async () => {
  library
    .answer("getRecentStickers", { stickers: [sticker(1)] })
    .answer("getInstalledStickerSets", { sets: [set("10")] })
    .answer("getStickerSet", { stickers: [sticker(20)] });
  const store = new StickerStore(td);
  store.loadIfNeeded();
  await settled();
  await store.loadPack(10n);
  const regular = { "@type": "stickerTypeRegular" };
  const told = (sticker_set_ids: string[]) =>
    library.push({ "@type": "updateInstalledStickerSets", sticker_type: regular, sticker_set_ids });
  // The same ids in the same order tell nothing new, so the list isn't asked for a second time.
  told(["10"]);
  await settled();
  expect(library.requests("getInstalledStickerSets")).toHaveLength(1);

  library
    .answer("getRecentStickers", { stickers: [sticker(20), sticker(1)] })
    .answer("getInstalledStickerSets", { sets: [set("11"), set("10")] });
  library.push({ "@type": "updateRecentStickers", is_attached: false, sticker_ids: [20, 1] });
  told(["11", "10"]);
  await settled();
  // The new set 11 comes first and is still empty, while 10 keeps the sticker loaded before the
  // list was read again.
  expect(store.packs.map(({ id, stickers }) => [id, stickers.map(({ fileId }) => fileId)])).toEqual([
    [-1n, [20, 1]],
    [11n, []],
    [10n, [20]],
  ]);
});

it("a sticker that is used while the sets are on their way is among the recent ones", async () => {
  // Holds back the reply with the sets, so that the update about recent stickers arrives in the
  // middle of loading.
  const sets = new Deferred<TdObject>();
  library
    .answer("getRecentStickers", { stickers: [sticker(1)] })
    .answer("getInstalledStickerSets", () => sets.promise);
  const store = new StickerStore(td);
  store.loadIfNeeded();
  await settled();
  library.answer("getRecentStickers", { stickers: [sticker(2), sticker(1)] });
  library.push({ "@type": "updateRecentStickers", is_attached: false, sticker_ids: [2, 1] });
  await settled();
  sets.resolve({ sets: [set("10")] });
  await settled();
  // The first reply held only sticker 1. Had the store kept it once the sets arrived, sticker 2
  // would be missing here.
  expect(store.packs[0]?.stickers.map(({ fileId }) => fileId)).toEqual([2, 1]);
});

it("a set is asked for once at a time, and after a failure only when the user wants it", async () => {
  library.answer("getInstalledStickerSets", { sets: [set("10")] });
  const store = new StickerStore(td);
  store.loadIfNeeded();
  await settled();
  expect(store.packs[0]).toMatchObject({ loaded: false, hasFailed: true });
  // Opening the store has already led to a failed request, so what counts is the difference from
  // here on.
  const before = library.requests("getStickerSet").length;
  library.answer("getStickerSet", { stickers: [sticker(20)] });
  // Both calls start before an answer is there, so the second has to join the first instead of
  // sending its own request.
  await Promise.all([store.loadPack(10n), store.loadPack(10n)]);
  expect(library.requests("getStickerSet")).toHaveLength(before + 1);
  expect(store.packs[0]).toMatchObject({ loaded: true, hasFailed: false });
});

it("sets are fetched for their pictures one after the other, as long as these are wanted", async () => {
  // Each set answers with one sticker numbered like itself, so a cover's file id tells which set
  // was fetched.
  library
    .answer("getRecentStickers", { stickers: [sticker(1)] })
    .answer("getInstalledStickerSets", { sets: ["10", "11", "12"].map((id) => set(id)) })
    .answer("getStickerSet", ({ set_id }) => ({ stickers: [sticker(Number(set_id))] }));
  const store = new StickerStore(td);
  store.loadIfNeeded();
  await settled();
  // wantCover returns a function that withdraws the wish; the one taken here belongs to set 11.
  const [, leave] = [10n, 11n, 12n].map((id) => store.wantCover(id));
  expect(library.requests("getStickerSet")).toHaveLength(1);
  leave!();
  await settled();
  // Set 11 was still waiting behind 10 when its wish was withdrawn, so it is passed over and 12
  // gets its turn. The leading 1 is the cover of the recent stickers.
  expect(store.packs.map(({ cover }) => cover?.fileId)).toEqual([1, 10, undefined, 12]);
});

it("the emoji store leaves out sets that are empty or can't be had", async () => {
  library
    .answer("getOption", { "@type": "optionValueBoolean", value: true })
    .answer("getInstalledStickerSets", {
      sets: [set("1"), set("2"), set("3", { thumbnail: { file: { id: 9 } } })],
    })
    .answer("getStickerSet", ({ set_id }) => {
      // Set 1 fails and set 2 is empty, so only 3 is left below, with its own thumbnail as the
      // cover rather than sticker 30.
      if (String(set_id) === "1") return { "@type": "error", code: 400, message: "STICKERSET_INVALID" };
      return { stickers: String(set_id) === "2" ? [] : [sticker(30)] };
    });
  const store = new EmojiStore(td);
  store.loadIfNeeded();
  await settled();
  expect(store.isPremium).toBe(true);
  expect(store.packs).toMatchObject([{ id: 3n, cover: { id: 9 }, stickers: [{ fileId: 30 }] }]);
});
