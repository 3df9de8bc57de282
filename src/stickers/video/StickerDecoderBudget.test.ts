import { expect, it } from "vitest";
import { StickerDecoderBudget } from "./StickerDecoderBudget.ts";

it("lets three play, then the one that waits longest", () => {
  const budget = new StickerDecoderBudget();
  const playing: number[] = [];
  const leases = [1, 2, 3, 4, 5, 6].map((sticker) => budget.request(() => playing.push(sticker)));
  expect(playing).toEqual([1, 2, 3]);
  leases[3]!.dispose();
  leases[0]!.dispose();
  leases[0]!.dispose();
  expect(playing).toEqual([1, 2, 3, 5]);
  leases[1]!.dispose();
  expect(playing).toEqual([1, 2, 3, 5, 6]);
  expect(budget.activeCount).toBe(3);
});
