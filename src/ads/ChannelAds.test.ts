/*
 * Tests `ChannelAds` together with the real `AdStart`, against a made-up provider and a simulated
 * clock. `create` builds both sides and records in `loads` when a load began, so a test requests
 * slots, moves the clock with `pass` and then compares times or counts. `loads` is shared by the
 * tests and begins anew with each `create`, which therefore has to come first.
 */
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Deferred } from "../base/Deferred.ts";
import { ValueNotifier } from "../base/ValueNotifier.ts";
import type { Ad, AdProvider } from "./AdProvider.ts";
import { ChannelAds } from "./ChannelAds.tsx";

/**
 * Compared by identity in the test of the late yes, which shows that the loaded object itself
 * reaches the slot.
 */
const ad: Ad = { title: "Soup", text: "It is warm.", action: "Eat", link: "https://example.org" };
const fail = () => Promise.reject(new Error("No"));

/**
 * Gives the notifier the `enabled` that `ChannelAds` reads, so setting `value` is enough to switch
 * the mode.
 */
class CleanMode extends ValueNotifier<boolean> {
  get enabled(): boolean {
    return this.value;
  }
}

/** When each load began, in milliseconds. */
let loads: number[];

function create(provider: Partial<AdProvider> = {}) {
  loads = [];
  const begin = Date.now();
  const { load = async () => ad } = provider;
  const cleanMode = new CleanMode(false);
  const ads = new ChannelAds(
    {
      gatherConsent: async () => {},
      isAllowed: async () => true,
      start: async () => {},
      ...provider,
      // Has to come after the spread: otherwise a test's own `load` would replace this one and
      // nothing would be recorded.
      load: () => {
        loads.push(Date.now() - begin);
        return load();
      },
    },
    cleanMode,
  );
  return { ads, cleanMode };
}

/**
 * The async variant also lets promises settle, so `pass(0)` is enough to finish work that waits
 * for no timer.
 */
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each<[string, Partial<AdProvider>]>([
  ["refuses", { isAllowed: async () => false }],
  ["can't be asked", { gatherConsent: fail, isAllowed: fail }],
  ["doesn't answer", { gatherConsent: () => new Promise(() => {}), isAllowed: async () => false }],
])("has none for somebody who %s, and doesn't go on asking", async (_, provider) => {
  const gatherConsent = vi.fn(provider.gatherConsent ?? (async () => {}));
  const { ads } = create({ ...provider, gatherConsent });
  const visit = ads.openChannel();
  // Twenty seconds go beyond the eight that `AdStart` waits for an answer, so the question that
  // stays open ends in a refusal, too, and later requests meet that refusal.
  for (let second = 0; second < 20; second++) {
    ads.request(8);
    await pass(1000);
  }
  expect(gatherConsent).toHaveBeenCalledTimes(1);
  expect([loads, ads.offers(0)]).toEqual([[], false]);
  visit.dispose();
});

it("takes a late yes", async () => {
  let isAllowed = false;
  const answer = new Deferred<void>();
  const { ads } = create({ gatherConsent: () => answer.promise, isAllowed: async () => isAllowed });
  ads.request(1);
  // After eight seconds the open question counts as refused. Resolving it later takes the refusal
  // back, and the next request can start the provider.
  await pass(10_000);
  expect(ads.offers(0)).toBe(false);
  isAllowed = true;
  answer.resolve();
  await pass(0);
  ads.request(1);
  await pass(0);
  expect(ads.adForSlot(0)).toBe(ad);
});

it("waits longer after each failure while a channel is open, however often its ads are wanted", async () => {
  const { ads } = create({ load: fail });
  const channel = ads.openChannel();
  for (let step = 0; step < 1000; step++) {
    ads.request(1);
    await pass(100);
  }
  // The steps cover 100 seconds. Loads begin at 0, 1.2, 3.6, 8.4, 18, 37.2, 67.2 and 97.2 seconds:
  // the wait doubles from 1200 ms until 38,400 would exceed the limit of 30,000.
  const waits = loads.slice(1).map((time, index) => time - loads[index]!);
  expect(waits).toEqual([1200, 2400, 4800, 9600, 19_200, 30_000, 30_000]);
  expect(ads.offers(0)).toBe(false);
  channel.dispose();
  // Longer than the longest wait, so a retry that outlived the closed channel would show up as a
  // ninth load.
  await pass(100_000);
  expect(loads).toHaveLength(8);
});

it("gives a slot between posts up after its second failure", async () => {
  const { ads } = create({ load: fail });
  ads.openChannel();
  ads.request(2);
  await pass(1200);
  const before = loads.length;
  ads.request(2);
  // Slots 0 and 1 have each failed at 0 and 1200 ms, which makes four loads. Slot 1 is given up
  // now, and slot 0 waits 2400 ms for its third attempt, so 2300 ms must add nothing.
  await pass(2300);
  expect([before, loads.length]).toEqual([4, 4]);
});

it("neither loads nor shows any in clean mode", async () => {
  const { ads, cleanMode } = create();
  ads.request(1);
  await pass(0);
  expect(ads.offers(0)).toBe(true);
  // The loaded ad stays in its slot; `offers` turns false because it checks the mode first.
  cleanMode.value = true;
  ads.request(8);
  await pass(5000);
  expect([loads.length, ads.offers(0)]).toEqual([1, false]);
});
