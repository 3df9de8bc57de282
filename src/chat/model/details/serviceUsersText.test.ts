/*
 * Checks the wording of service messages about users: the cut to a few names with a count for the
 * rest, and who is named as having done it.
 */
import { expect, it } from "vitest";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { serviceUsersText } from "./serviceUsersText.ts";

it("counts those who joined and aren't named", () => {
  const message = {
    isService: true,
    contentType: "messageChatAddMembers",
    serviceUserIds: [1, 2, 3, 4, 5, 6, 7],
  } as unknown as ChatMessage;
  // Seven ids are cut to five and the fifth has no name, so four names remain and 7 - 4 = 3 are
  // counted.
  expect(serviceUsersText(message, (id) => (id === 5 ? undefined : `User ${id}`))).toBe(
    "User 1, User 2, User 3, User 4 and 3 others joined the group",
  );
});

it.each([
  ["messageChatDeleteMember", 1, "User 1 left the group"],
  ["messageChatDeleteMember", 2, "User 2 removed User 1"],
  ["messageScreenshotTaken", 2, "User 2 took a screenshot"],
])("names who did it: %s by %i", (contentType, senderId, text) => {
  const message = { isService: true, contentType, senderId, serviceUserIds: [1] } as unknown as ChatMessage;
  expect(serviceUsersText(message, (id) => `User ${id}`)).toBe(text);
});
