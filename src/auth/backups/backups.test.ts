import { expect, it } from "vitest";
import { TdSessionRestoreException } from "../../tdlib/session/TdSessionRestoreException.ts";
import { isInvalidSession } from "./isInvalidSession.ts";
import { sizeText } from "./sizeText.ts";

it.each([
  [512, "512 B"],
  [5_000, "4.9 KB"],
  [20_480, "20 KB"],
  [3 * 1024 ** 2, "3.0 MB"],
])("%s bytes are shown as %s", (bytes, text) => {
  expect(sizeText(bytes)).toBe(text);
});

it.each([
  [new TdSessionRestoreException("mismatch"), true],
  [new Error("Restored account session is not authorized for slot 2"), true],
  [new Error("TDLib session string is empty"), false],
])("tells a revoked session from other failures: %s", (error, isInvalid) => {
  expect(isInvalidSession(error)).toBe(isInvalid);
});
