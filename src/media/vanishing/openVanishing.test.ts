/*
 * Drives `openVanishing` with a plain Broadcast for the updates and an `ask` that only records its
 * requests. A row gives extra message fields, whether `seen` is called before the update comes,
 * the update itself, and whether `onOver` is expected to run.
 */
import { expect, it } from "vitest";
import { Broadcast } from "../../base/Broadcast.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { openVanishing } from "./openVanishing.ts";

/**
 * The content has no `is_secret` field, and that absence is what `openVanishing` takes as the sign
 * that the picture is gone.
 */
const expired: Partial<TdUpdate> = {
  "@type": "updateMessageContent",
  chat_id: 5,
  message_id: 1,
  new_content: { "@type": "messageExpiredPhoto" },
};
const deleted: Partial<TdUpdate> = { "@type": "updateDeleteMessages", chat_id: 5, message_ids: [1] };

it.each<[string, Partial<ChatMessage>, boolean, Partial<TdUpdate>, boolean]>([
  ["after its time", {}, true, expired, true],
  ["only when it is closed, if it is seen once", { isSeenOnce: true }, true, expired, false],
  [
    "when it was seen on another device before it could be seen here",
    { isSeenOnce: true },
    false,
    expired,
    true,
  ],
  ["when its sender deletes it", { isSeenOnce: true }, true, deleted, true],
  ["not for another message", {}, true, { ...expired, message_id: 2 }, false],
])("what vanishes is over %s", (_, fields, isSeen, update, ends) => {
  const updates = new Broadcast<TdUpdate>();
  const asked: unknown[] = [];
  const td = { updates, ask: async (request: unknown) => void asked.push(request) };
  let isOver = false;
  const message = ChatMessage.create({ id: 1, chatId: 5, isVanishing: true, ...fields });
  const open = openVanishing(td as never, message, () => {
    isOver = true;
  });
  // For a message seen once, this call decides the outcome: with it the expired content is
  // ignored, without it the same update ends the view.
  if (isSeen) open.seen();
  expect(asked).toHaveLength(isSeen ? 1 : 0);
  updates.add(update as TdUpdate);
  // Read straight after `add` with no await, so the rows that expect an end need the listeners to
  // run within `add`.
  expect(isOver).toBe(ends);
});
