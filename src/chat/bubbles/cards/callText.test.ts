import { expect, it } from "vitest";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { callText, isUnansweredCall } from "./callText.ts";

it.each([
  [false, "Missed", 0, "Missed", true],
  [true, "Missed", 0, "No answer", false],
  [false, "Declined", 0, "Declined", true],
  [true, "Declined", 0, "Declined by the other person", false],
  [false, "Disconnected", 0, "Canceled", false],
  [true, "HungUp", 65, "Call duration 01:05", false],
  [false, "HungUp", 3725, "Call duration 01:02:05", false],
])("a call (own: %s) that ended with %s after %i s", (isOutgoing, reason, callDuration, text, isRed) => {
  const call = { isOutgoing, callDuration, callDiscardReason: `callDiscardReason${reason}` };
  expect(callText(call, AppStrings.t)).toBe(text);
  expect(isUnansweredCall(call)).toBe(isRed);
});
