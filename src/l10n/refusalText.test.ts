import { expect, test } from "vitest";
import { TdError } from "../tdlib/TdError.ts";
import { refusalText } from "./refusalText.ts";

test.each([
  ["PEER_FLOOD", "Too many attempts. Try again later."],
  ["Too Many Requests: retry after 5", "Too many attempts. Try again in 5 seconds."],
  ["USER_PRIVACY_RESTRICTED", "Telegram refused it"],
  [" Have no rights to send a message ", "Have no rights to send a message"],
])("says in words why something was refused: %s", (reason, text) => {
  expect(refusalText(new TdError(400, reason))).toBe(text);
  // What a failed message keeps.
  expect(refusalText(reason)).toBe(text);
});
