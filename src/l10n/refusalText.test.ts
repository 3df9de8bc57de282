import { afterEach, expect, test, vi } from "vitest";
import { TdError } from "../tdlib/TdError.ts";
import { TdLostError } from "../tdlib/TdLostError.ts";
import { refusalText } from "./refusalText.ts";

afterEach(() => void vi.useRealTimers());

test("a wait runs off, and nothing is said of one that is over", () => {
  vi.useFakeTimers();
  const error = new TdError(429, "Too Many Requests: retry after 90");
  vi.advanceTimersByTime(50_000);
  expect(refusalText(error)).toBe("Too many attempts. Try again in 40 seconds.");
  vi.advanceTimersByTime(40_000);
  expect(refusalText(error)).toBe("");
});

test.each([
  [new TdLostError("Telegram's library stopped"), "The connection to Telegram's library was lost"],
  [new Error("TDLib session string decoded size is 2, expected 271"), "This session string is incomplete"],
  [new Error("ENOSPC: no space left on device, write"), "The disk is full"],
  [new Error("EACCES: permission denied, mkdir '/backups'"), "The system doesn’t let Zelk use this"],
  [new Error("EROFS: read-only file system, open '/backups/1.json'"), "The system doesn’t let Zelk use this"],
  [new Error("ENOENT: no such file or directory, open '/backups/1.json'"), "isn’t there any more"],
  [new DOMException("The quota has been exceeded.", "QuotaExceededError"), "The disk is full"],
  [
    new DOMException(
      "Failed to execute 'readText' on 'Clipboard': Read permission denied.",
      "NotAllowedError",
    ),
    "The browser doesn’t let Zelk use the clipboard",
  ],
  [new TypeError("Cannot read properties of undefined"), "Something went wrong"],
])("never shows what was written for developers: %s", (error, text) => {
  expect(refusalText(error)).toContain(text);
});

test.each([
  ["PHONE_PASSWORD_FLOOD", "Too many attempts. Try again later."],
  ["PEER_FLOOD", "Telegram has limited your account. Ask @SpamBot why"],
  ["FROZEN_METHOD_INVALID", "Telegram has limited your account. Ask @SpamBot why"],
  [
    "FRESH_RESET_AUTHORISATION_FORBIDDEN",
    "Telegram allows this only once you’ve been logged in here for 24 hours",
  ],
  ["Too Many Requests: retry after 5", "Too many attempts. Try again in 5 seconds."],
  ["Too Many Requests: retry after 90000", "Too many attempts. Try again in 25 hours."],
  ["Too Many Requests: retry after 600000", "Too many attempts. Try again in 7 days."],
  ["SESSION_TOO_FRESH_86000", "Telegram allows this only once you’ve been logged in here for 24 hours"],
  ["The reaction isn't available for the message", "This reaction isn’t allowed here"],
  ["AUTH_TOKEN_EXPIRED", "This code has expired. Scan the new one"],
  ["PREMIUM_ACCOUNT_REQUIRED", "This needs Telegram Premium (server denied)"],
  ["The method is available only to Telegram Premium users", "This needs Telegram Premium (server denied)"],
  ["PRIVACY_PREMIUM_REQUIRED", "This person only accepts messages from Premium users"],
  ["REACTIONS_TOO_MANY", "You can’t add any more reactions"],
  ["USER_PRIVACY_RESTRICTED", "Their privacy settings don’t allow it"],
  ["USER_NOT_MUTUAL_CONTACT", "This person left. Only people in their contacts can add them again"],
  ["USER_CHANNELS_TOO_MUCH", "This person is in too many groups and channels"],
  ["CHANNELS_TOO_MUCH", "You are in too many groups and channels. Leave some of them first."],
  ["SCHEDULE_TOO_MUCH", "You have reached Telegram’s limit for this"],
  ["The maximum number of included chats exceeded", "You have reached Telegram’s limit for this"],
  ["USERS_TOO_MUCH", "This group is full"],
  ["The bot can't join groups", "This bot can’t be added to groups"],
  ["USER_ADMIN_INVALID", "Only the owner, or whoever appointed this admin, can do this"],
  ["Can't remove chat owner", "Only the owner, or whoever appointed this admin, can do this"],
  ["Folder must contain at least 1 chat", "A folder needs at least one chat"],
  [
    "Username is invalid",
    "A username needs at least 5 letters, digits or underscores, and begins with a letter",
  ],
  ["USERNAME_PURCHASE_AVAILABLE", "This username is already taken."],
  ["USERNAME_NOT_OCCUPIED", "This doesn’t exist, or no longer does"],
  ["Chat info not found", "This doesn’t exist, or no longer does"],
  ["Sticker not found", "This doesn’t exist, or no longer does"],
  ["Message not found", "The message was deleted"],
  ["Topic not found", "This topic was deleted"],
  ["MESSAGE_ID_INVALID", "The message was deleted"],
  ["MESSAGE_EDIT_TIME_EXPIRED", "It’s too late to edit this message"],
  ["Can't answer closed poll", "This poll is closed"],
  ["The message can't be copied", "This message is protected and can’t be forwarded"],
  ["Have not enough Telegram Stars", "You don’t have enough Stars"],
  ["ALLOW_PAYMENT_REQUIRED_10", "The price for sending here has changed. Try again to see it"],
  ["File must be non-empty", "The file is empty"],
  ["FILE_PARTS_INVALID", "The file is too large for Telegram"],
  ["PHOTO_CROP_SIZE_SMALL", "Telegram can’t use this picture"],
  ["File of size 4294967297 bytes is too big", "The file is too large for Telegram"],
  ["Dimensions of the photo are too big", "Telegram can’t use this picture"],
  ["Failed to write file: No space left on device", "The disk is full"],
  ["FORBIDDEN", "Telegram refused it"],
  ["Internal Server Error", "Telegram refused it"],
  ["Internal Server Error: can't upload the file", "Telegram refused it"],
  ["Not enough rights to change chat permissions", "You don’t have the right to do this"],
  ["Message can't be deleted for everyone", "You don’t have the right to do this"],
  ["Can't update pinned message", "You don’t have the right to do this"],
  ["Can't access the chat", "You don’t have the right to do this"],
  ["Can't return to kicked from chat", "You don’t have the right to do this"],
  ["Message caption is too long", "The message is too long"],
  ["CHAT_ADMIN_REQUIRED", "You don’t have the right to do this"],
  ["Not enough rights to send text messages to the chat", "You can’t send messages in this chat"],
  ["Not enough rights to send polls to the chat", "You can’t send that in this chat"],
  ["TOPIC_CLOSED", "This topic is closed"],
  ["TOPIC_DELETED", "This topic was deleted"],
  ["CHAT_SEND_PLAIN_FORBIDDEN", "You can’t send messages in this chat"],
  [" Have no rights to send a message ", "You can’t send messages in this chat"],
  [" There is no text in the message to edit ", "There is no text in the message to edit"],
])("says in words why something was refused: %s", (reason, text) => {
  expect(refusalText(new TdError(400, reason))).toBe(text);
  // What a failed message keeps.
  expect(refusalText(reason)).toBe(text);
});
