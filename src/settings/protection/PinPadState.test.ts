import { expect, it, vi } from "vitest";
import { PinPadState } from "./PinPadState.ts";

function openPad(pin: string, reset = async () => {}) {
  const onWrongPin = vi.fn();
  const onResetFailed = vi.fn();
  const pad = new PinPadState({ verify: (entered) => entered === pin, reset, onWrongPin, onResetFailed });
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
