import { messageRights } from "../../../tdlib/messageRights.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import type { TdAnswer } from "../../../tdlib/TdObject.ts";
import { messagePrice } from "./messagePrice.ts";

export interface ForwardOptions {
  /** Forward media without their captions. */
  readonly removeCaption: boolean;
  /** Forward as a copy, which doesn't name where the message came from. */
  readonly sendCopy: boolean;
}

type Requests = Pick<TdAccount, "query">;

/** A message may not leave its chat in the way that was chosen. */
export class ForwardBlockedException extends Error {
  override readonly name = "ForwardBlockedException";
}

const mostPerRequest = 100;

const protectionMarks = [
  "can_be_forwarded",
  "can_be_copied",
  "protected",
  "forwards restricted",
  "message was not forwarded",
  "message can't be forwarded",
  "message cannot be forwarded",
  "message_copy_forbidden",
  "chat_forwards_restricted",
];

/** Whether forwarding failed because the content is protected. */
export function isForwardProtectedError(error: unknown): boolean {
  if (error instanceof ForwardBlockedException) return true;
  const text = String(error).toLowerCase();
  return protectionMarks.some((mark) => text.includes(mark));
}

/**
 * Forwards all of the messages or, when one is protected, none. Fails when Telegram takes fewer. False when they cost
 * Stars that the user doesn't want to pay.
 */
export async function forwardMessagesWithOptions(
  requests: Pick<TdAccount, "ask" | "query">,
  fromChatId: number,
  messageIds: readonly number[],
  { removeCaption, sendCopy }: ForwardOptions,
  toChatId: number,
  agreesToStars: (stars: number) => Promise<boolean>,
): Promise<boolean> {
  const isCopy = sendCopy || removeCaption;
  await checkAllowed(requests, fromChatId, messageIds, isCopy ? "can_be_copied" : "can_be_forwarded");
  const price = await messagePrice(requests, toChatId);
  if (!(await agreesToStars(price * messageIds.length))) return false;
  await forwardAll(requests, fromChatId, messageIds, toChatId, isCopy, removeCaption, price);
  return true;
}

/** The forward itself; TDLib takes a hundred ids at a time, in ascending order only. */
export async function forwardAll(
  requests: Requests,
  from_chat_id: number,
  messageIds: readonly number[],
  chat_id: number,
  send_copy = false,
  remove_caption = false,
  price = 0,
): Promise<void> {
  const ids = [...messageIds].sort((a, b) => a - b);
  for (let start = 0; start < ids.length; start += mostPerRequest) {
    const message_ids = ids.slice(start, start + mostPerRequest);
    const stars = price > 0 && { paid_message_star_count: price * message_ids.length };
    const reply = await requests.query({
      "@type": "forwardMessages",
      chat_id,
      from_chat_id,
      message_ids,
      options: { "@type": "messageSendOptions", ...stars },
      send_copy,
      remove_caption,
    });
    checkForwarded(reply);
  }
}

/** TDLib answers with nothing in the place of a message that it didn't forward. */
export function checkForwarded({ messages }: TdAnswer<"forwardMessages">): void {
  if ((messages as readonly unknown[]).includes(null)) throw new TdError(400, "Message can't be forwarded");
}

/** Whether all of the messages may leave their chat in one way or another, as far as anybody knows. */
export async function canBeForwarded(
  td: Pick<TdAccount, "ask">,
  chatId: number,
  messageIds: readonly number[],
): Promise<boolean> {
  const all = await messageRights(td, chatId, messageIds);
  return all.every((rights) => !rights || rights.can_be_forwarded || rights.can_be_copied);
}

/** Fails when one of the messages may not leave its chat in this way. */
export async function checkAllowed(
  td: Pick<TdAccount, "ask">,
  chatId: number,
  messageIds: readonly number[],
  way: "can_be_copied" | "can_be_forwarded",
): Promise<void> {
  for (const rights of await messageRights(td, chatId, messageIds)) {
    // What can't be checked is left to the forward itself.
    if (rights && !rights[way]) throw new ForwardBlockedException();
  }
}
