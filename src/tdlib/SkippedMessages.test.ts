import { expect, it } from "vitest";
import type { Message } from "../../protocol/generated/td.ts";
import { SkippedMessages } from "./SkippedMessages.ts";
import type { TdUpdate } from "./TdUpdate.ts";

const message = (id: number, more = {}) => ({ "@type": "message", id, chat_id: 5, ...more }) as Message;
const last = (last_message?: Message): TdUpdate => ({
  "@type": "updateChatLastMessage",
  chat_id: 5,
  last_message,
  positions: [],
});
const arrives = (id: number, more = {}): TdUpdate => ({
  "@type": "updateNewMessage",
  message: message(id, more),
});

it("tells once that messages may be missing before the one that follows a withdrawn last message", () => {
  const skipped = new SkippedMessages();
  const tell = (...updates: TdUpdate[]) =>
    updates.flatMap((update) => skipped.mark(update)).map((update) => update["@type"]);
  expect(tell(arrives(1), last(message(1)))).not.toContain("zelkMessagesSkipped");
  const sending = { sending_state: { "@type": "messageSendingStatePending" } };
  expect(tell(last(), arrives(2, sending), arrives(300), last(message(300)), arrives(301))).toEqual([
    "updateChatLastMessage",
    "updateNewMessage",
    "zelkMessagesSkipped",
    "updateNewMessage",
    "updateChatLastMessage",
    "updateNewMessage",
  ]);
  const sent: TdUpdate = {
    "@type": "updateMessageSendSucceeded",
    message: message(400),
    old_message_id: 302,
  };
  expect(tell(sent, last(), last(message(400)))).not.toContain("zelkMessagesSkipped");
});
