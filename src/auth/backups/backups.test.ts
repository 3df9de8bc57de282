import { expect, it } from "vitest";
import { TdSessionRestoreException } from "../../tdlib/session/TdSessionRestoreException.ts";
import { isInvalidSession } from "./isInvalidSession.ts";

it.each([
  [new TdSessionRestoreException("mismatch"), true],
  [new Error("Restored account session is not authorized for slot 2"), true],
  [new Error("TDLib session string is empty"), false],
])("tells a revoked session from other failures: %s", (error, isInvalid) => {
  expect(isInvalidSession(error)).toBe(isInvalid);
});
