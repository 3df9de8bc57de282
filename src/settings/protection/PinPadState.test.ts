import { expect, it, onTestFinished, vi } from "vitest";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { PinPadState } from "./PinPadState.ts";
import { PinTries } from "./PinTries.ts";

function openPad(pin: string, reset = async () => {}) {
  const onWrongPin = vi.fn();
  const onResetFailed = vi.fn();
  const tries = new PinTries(new SnapshotPreferences());
  const verify = (entered: string) => entered === pin;
  const pad = new PinPadState({ verify, tries, reset, onWrongPin, onResetFailed });
  const type = (digits: string) => {
    for (const digit of digits) pad.append(digit);
  };
  return { pad, type, onWrongPin, onResetFailed };
}

it("opens with the last digit of a longer PIN, and takes nothing after it", () => {
  const { pad, type } = openPad("123456");
  type("12345");
  expect([pad.isBusy, pad.entered]).toEqual([false, "12345"]);
  type("67");
  expect([pad.isBusy, pad.entered]).toEqual([true, "123456"]);
});

it("tells of a wrong PIN only when no longer one could follow", () => {
  const { pad, type, onWrongPin } = openPad("1234");
  type("99999999999");
  expect(onWrongPin).not.toHaveBeenCalled();
  type("9");
  expect([onWrongPin.mock.calls.length, pad.entered]).toEqual([1, ""]);
  type("1234");
  expect(pad.isBusy).toBe(true);
});

it("tells of a wrong PIN when the user waits after it, and not after half a PIN", () => {
  const { pad, type, onWrongPin } = openPad("1234");
  type("123");
  pad.rest();
  expect([onWrongPin.mock.calls.length, pad.entered]).toEqual([0, "123"]);
  type("5");
  pad.rest();
  pad.rest();
  expect([onWrongPin.mock.calls.length, pad.entered]).toEqual([1, ""]);
  type("1234");
  pad.rest();
  expect([onWrongPin.mock.calls.length, pad.isBusy]).toEqual([1, true]);
});

/** Digits follow each other quickly; "." waits a second, "<" takes back a digit, "!" is the Enter key. */
function typeInTime(pad: PinPadState, typed: string): void {
  for (const sign of typed) {
    vi.advanceTimersByTime(sign === "." ? 1000 : 200);
    if (sign === "<") pad.backspace();
    else if (sign === "!") pad.submit();
    else if (sign !== ".") pad.append(sign);
  }
}

it.each([
  ["after a wrong one was told", "1234", "1243..1234", 1],
  ["after a moment's thought, a wrong one and a rest", "1234", "12...43..1234", 1],
  ["after a wrong one and Enter", "1234", "1243!1234", 1],
  ["at once after a wrong one", "1234", "12431234..", 0],
  ["at once after a wrong one, then Enter", "123456", "123465123456!", 0],
  ["at once after two wrong ones", "1234", "124313421234", 0],
  ["after digits that somebody left there", "123456", "56.123456..", 0],
  ["with two seconds for each digit", "123456", "1..2..3..4..5..6", 0],
  ["in groups, from a note", "123456789012", "1234...5678...9012", 2],
  ["with its last digits put right", "123456", "12354<<..456", 0],
  ["after a last digit too many and a rest", "1234", "12435<..1234", 1],
])("opens with the right PIN %s", (_, pin, typed, told) => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const { pad, onWrongPin } = openPad(pin);
  typeInTime(pad, typed);
  expect([pad.isBusy, onWrongPin.mock.calls.length]).toEqual([true, told]);
});

it.each([
  ["01234", "1234"],
  ["1234", "01234"],
])("after wrong digits opens with all of %s, beside %s", (typed, other) => {
  const opened: string[] = [];
  const verify = (entered: string) => [typed, other].includes(entered) && opened.push(entered) > 0;
  const actions = { reset: async () => {}, onWrongPin: () => {}, onResetFailed: () => {} };
  const tries = new PinTries(new SnapshotPreferences());
  const pad = new PinPadState({ ...actions, verify, tries });
  for (const digit of `9999${typed}`) pad.append(digit);
  pad.rest();
  expect([opened, pad.isBusy]).toEqual([[typed], true]);
});

it("gives for a try one PIN of each length, however they are typed, and whatever opens a decoy", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let seed = 1;
  const random = (end: number) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return seed % end;
  };
  for (let attacker = 0; attacker < 300; attacker++) {
    const decoy = "987654321012".slice(0, 4 + random(9));
    const preferences = new SnapshotPreferences();
    const tested = new Map<number, Set<string>>();
    const verify = (pin: string) => {
      if (pin === decoy) return true;
      // Parts of what they know tell them nothing more each time.
      if (pin.length >= 4 && !decoy.includes(pin))
        tested.set(pin.length, (tested.get(pin.length) ?? new Set()).add(pin));
      return false;
    };
    const open = () => {
      const actions = { reset: async () => {}, onWrongPin: () => {}, onResetFailed: () => {} };
      return new PinPadState({ ...actions, verify, tries: new PinTries(preferences) });
    };
    const start = performance.now();
    let pad = open();
    for (let deed = 0; deed < 400; deed++) {
      const kind = random(30);
      if (kind === 0) for (const digit of decoy) pad.append(digit);
      else if (kind < 3) pad.backspace();
      else if (kind === 3) pad.submit();
      else if (kind === 4) vi.advanceTimersByTime(2000);
      else pad.append(String(random(10)));
      if (pad.isBusy || random(50) === 0) {
        pad.dispose();
        pad = open();
      }
    }
    pad.dispose();
    const allowed = 10 + (performance.now() - start) / 30_000;
    for (const [length, pins] of tested) expect([length, pins.size <= allowed]).toEqual([length, true]);
  }
});

it("resets once, and lets the user try again when that failed", async () => {
  const reset = vi.fn(async () => {
    throw new Error("disk full");
  });
  const { pad, type, onResetFailed } = openPad("1234", reset);
  pad.showReset(true);
  type("1234");
  expect(pad.isBusy).toBe(false);
  await Promise.all([pad.reset(), pad.reset()]);
  expect([reset.mock.calls.length, onResetFailed.mock.calls.length, pad.isBusy]).toEqual([1, 1, false]);
});

it("lets nobody try out one PIN after the other, also by loading the program anew", () => {
  vi.useFakeTimers({ toFake: ["performance"] });
  onTestFinished(() => void vi.useRealTimers());
  const preferences = new SnapshotPreferences();
  const actions = { reset: async () => {}, onWrongPin: () => {}, onResetFailed: () => {} };
  const open = () => {
    const tries = new PinTries(preferences);
    return new PinPadState({ ...actions, verify: (entered) => entered === "583921", tries });
  };
  let tested = 0;
  let pad = open();
  const tryPin = (pin: string) => {
    while (pad.entered) pad.backspace();
    for (const digit of pin) pad.append(digit);
    if (pad.entered === pin) tested += 1;
  };
  for (let pin = 1000; pin < 1100; pin++) {
    tryPin(String(pin));
    if (pin % 7 === 0) pad = open();
  }
  expect(tested).toBe(10);
  vi.advanceTimersByTime(30_000);
  expect(pad.pause).toBe(0);
  // Its first digits are a wrong PIN, too.
  tryPin("583921");
  expect(pad.isBusy).toBe(true);
});
