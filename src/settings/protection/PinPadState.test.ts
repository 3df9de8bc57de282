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
