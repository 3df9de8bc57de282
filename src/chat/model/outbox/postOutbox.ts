import type { PostOutbox } from "../../../summary/DailyPost.ts";
import { ChatOutbox, type OutboxOwner } from "./ChatOutbox.ts";
import { deliver } from "./deliver.ts";

/** A chat's outbox for what the program itself posts there, in its user's name. */
export function postOutbox(account: OutboxOwner, chatId: number): PostOutbox {
  return {
    deliver: (content) => deliver(account, chatId, [content], 0),
    has: (caption) => ChatOutbox.of(account, chatId).isSending(caption),
  };
}
