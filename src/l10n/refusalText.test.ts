import { expect, test } from "vitest";
import { TdError } from "../tdlib/TdError.ts";
import { TdLostError } from "../tdlib/TdLostError.ts";
import { refusalText } from "./refusalText.ts";

test.each([
  [new TdLostError("Telegram's library stopped"), "The connection to Telegram's library was lost"],
  [new Error("TDLib session string decoded size is 2, expected 271"), "This session string is incomplete"],
  [new Error("ENOSPC: no space left on device, write"), "The disk is full"],
  [new TypeError("Cannot read properties of undefined"), "Something went wrong"],
])("never shows what was written for developers: %s", (error, text) => {
  expect(refusalText(error)).toContain(text);
});

test.each([
  ["PEER_FLOOD", "Too many attempts. Try again later."],
  ["Too Many Requests: retry after 5", "Too many attempts. Try again in 5 seconds."],
  ["The reaction isn't available for the message", "This reaction isn’t allowed here"],
  ["PREMIUM_ACCOUNT_REQUIRED", "This needs Telegram Premium (server denied)"],
  ["PRIVACY_PREMIUM_REQUIRED", "This person only takes messages from Premium users"],
  ["REACTIONS_TOO_MANY", "You can’t add any more reactions"],
  ["USER_PRIVACY_RESTRICTED", "Telegram refused it"],
  ["FORBIDDEN", "Telegram refused it"],
  ["Internal Server Error", "Telegram refused it"],
  ["Not enough rights to change chat permissions", "You don’t have the right to do this"],
  ["CHAT_ADMIN_REQUIRED", "You don’t have the right to do this"],
  ["CHAT_SEND_PLAIN_FORBIDDEN", "You can’t send messages in this chat"],
  [" Have no rights to send a message ", "You can’t send messages in this chat"],
  [" There is no text in the message to edit ", "There is no text in the message to edit"],
])("says in words why something was refused: %s", (reason, text) => {
  expect(refusalText(new TdError(400, reason))).toBe(text);
  // What a failed message keeps.
  expect(refusalText(reason)).toBe(text);
});
