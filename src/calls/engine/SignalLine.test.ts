/*
 * Joins two `SignalLine` ends by a road that drops, delays and doubles what they send, and checks
 * that the texts still come out once and in order. A second test checks that `SignalCipher` opens
 * only what the other end of the same call sealed, unaltered.
 */
import { expect, it } from "vitest";
import { delay } from "../../base/timing.ts";
import type { Signal } from "./Signal.ts";
import { SignalCipher } from "./SignalCipher.ts";
import { SignalLine } from "./SignalLine.ts";

const key = new Uint8Array(256).fill(7);
const offer = (s: string): Signal => ({ t: "offer", s });

it("delivers each signal once and in order, whatever is lost, doubled or overtaken on the way", async () => {
  const arrived: string[] = [];
  let sent = 0;
  // Both directions share one counter, receipts included. Parcels 1, 4 and 7 are dropped; 2 takes
  // 74 ms and 3 only 21, so 3 overtakes 2; 8 arrives after 26 ms and again after 100. `to` is a
  // function since `callee` doesn't exist yet when `caller` is built.
  const road = (to: () => SignalLine) => (bytes: Uint8Array) => {
    sent += 1;
    if (sent % 3 === 1) return;
    const arrive = () => void to().receive(new Uint8Array(bytes));
    setTimeout(arrive, (sent * 37) % 90);
    if (sent % 4 === 0) setTimeout(arrive, 100);
  };
  const caller: SignalLine = new SignalLine({
    cipher: await SignalCipher.create(key, true),
    send: road(() => callee),
    deliver: async () => {},
  });
  const callee: SignalLine = new SignalLine({
    cipher: await SignalCipher.create(key, false),
    send: road(() => caller),
    deliver: async (signal) => {
      // The first takes longest to be worked off.
      if (arrived.length === 0) await delay(50);
      if (signal.t === "offer") arrived.push(signal.s);
    },
  });
  const texts = ["a", "b", "c", "d", "e", "f"];
  const numbers = texts.map((text) => caller.send(offer(text)));
  await expect.poll(() => numbers.some((number) => caller.isWaitingFor(number))).toBe(false);
  // Receipts don't wait for `deliver`, so the texts may still be under way when nothing awaits a
  // receipt any more.
  await expect.poll(() => arrived).toEqual(texts);
  caller.dispose();
  callee.dispose();
});

it("reads only what the other side of this call wrote", async () => {
  const [caller, callee, stranger] = await Promise.all([
    SignalCipher.create(key, true),
    SignalCipher.create(key, false),
    SignalCipher.create(new Uint8Array(256), false),
  ]);
  const sealed = await caller.seal({ ...offer("words"), n: 1, a: 0 });
  // Byte 30 lies behind the 14 bytes of mark and IV, in what AES-GCM authenticates.
  const altered = sealed.with(30, sealed[30]! ^ 1);
  expect(await callee.open(sealed)).toEqual({ t: "offer", s: "words", n: 1, a: 0 });
  expect([await callee.open(altered), await caller.open(sealed), await stranger.open(sealed)]).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
});
