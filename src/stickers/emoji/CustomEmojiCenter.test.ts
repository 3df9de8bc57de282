/*
 * Runs the center against a scripted library and a fake clock, to see which requests it sends and
 * which ids it reports. A test asks for ids, moves the clock by the 40 ms in which the center
 * gathers them, and then looks at the batches sent, the ids resolved or the cache.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { TdObject } from "../../tdlib/TdObject.ts";
import type { ScriptedBindings } from "../../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../../tdlib/testing/startTestClient.ts";
import { CustomEmojiCenter } from "./CustomEmojiCenter.ts";

let library: ScriptedBindings;
let center: CustomEmojiCenter;
let resolved: bigint[];

beforeEach(async () => {
  const started = await startTestClient();
  library = started.library;
  library.answer("getCustomEmojiStickers", ({ custom_emoji_ids }) => stickers(custom_emoji_ids ?? []));
  center = new CustomEmojiCenter(started.client.activeAccount);
  resolved = [];
  center.onResolved.listen((id) => resolved.push(id));
  vi.useFakeTimers();
});
afterEach(() => {
  vi.useRealTimers();
});

/**
 * The first sticker has no custom emoji id; as resolved must equal the ids asked for, it also
 * checks that such a sticker is left out.
 */
const stickers = (ids: readonly unknown[]): TdObject => ({
  stickers: [
    { sticker: { id: 1 } },
    ...ids.map((id) => ({
      sticker: { id: 2 },
      format: { "@type": "stickerFormatTgs" },
      full_type: { custom_emoji_id: id, needs_repainting: true },
    })),
  ],
});
const batches = () => library.requests("getCustomEmojiStickers").map((request) => request.custom_emoji_ids);

it("asks once for what many views want, in batches that TDLib accepts", async () => {
  // 450 ids make batches of 200, 200 and 50. They lie above 2 to the power of 53, where a detour
  // through a number could round them.
  const ids = Array.from({ length: 450 }, (_, index) => 5368324170671200000n + BigInt(index));
  // Zero must not be asked for, and the second round of ids must not be sent again.
  for (const id of [0n, ...ids, ...ids]) center.request(id);
  await vi.advanceTimersByTimeAsync(40);
  expect(batches()).toEqual(
    [ids.slice(0, 200), ids.slice(200, 400), ids.slice(400)].map((part) => part.map(String)),
  );
  expect(resolved).toEqual(ids);
  expect(center.get(ids[449]!)).toMatchObject({ sticker: { id: 2 }, isTgs: true, needsRepainting: true });
  center.request(ids[0]!);
  await vi.advanceTimersByTimeAsync(40);
  expect(batches()).toHaveLength(3);
});

it("goes on after a batch that fails, and asks again for its ids", async () => {
  library.answer("getCustomEmojiStickers", { "@type": "error", code: 500, message: "Request aborted" });
  center.request(7n);
  await vi.advanceTimersByTimeAsync(40);
  expect(center.get(7n)).toBeUndefined();
  // The failed id was kept neither as known nor as pending, so a new request sends it again.
  library.answer("getCustomEmojiStickers", stickers(["7"]));
  center.request(7n);
  await vi.advanceTimersByTimeAsync(40);
  expect(resolved).toEqual([7n]);
});
