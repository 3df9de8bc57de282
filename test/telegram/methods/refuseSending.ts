import { TelegramError } from "../line/TelegramSession.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { isInside, type Restrictions } from "../world/ServerMember.ts";
import type { ServerMessage } from "../world/ServerMessage.ts";
import { generalTopic } from "../world/ServerTopic.ts";
import { now } from "../world/time.ts";

/** Fails when the account's user may not write this into the chat, or not yet. */
export function refuseSending(chat: ServerChat, message: Partial<ServerMessage>): void {
  if (chat.refusal) throw new TelegramError(chat.refusal.code, chat.refusal.text);
  if (chat.kind === "user") return;
  const { own, info } = chat;
  if (chat.successor) throw new TelegramError(400, "PEER_ID_INVALID");
  if (own?.role === "removed") throw new TelegramError(400, "USER_BANNED_IN_CHANNEL");
  // Everybody may comment on a channel's posts, unless they have to join first.
  if (!isInside(own) && !chat.linked) throw new TelegramError(403, "CHAT_WRITE_FORBIDDEN");
  if (!isInside(own) && info.isForMembersOnly) throw new TelegramError(403, "CHAT_GUEST_SEND_FORBIDDEN");
  if (own?.role === "owner" || own?.rights?.post_messages) return;
  if (chat.isBroadcast) throw new TelegramError(400, "CHAT_ADMIN_REQUIRED");
  const isClosed = chat.topics.get(message.thread ?? generalTopic)?.isClosed;
  if (isClosed && !own?.rights?.manage_topics) throw new TelegramError(400, "TOPIC_CLOSED");
  if (own?.role === "administrator") return;

  const [restriction, name] = kindOf(message);
  for (const { send_messages, [restriction]: isForbidden } of [
    info.restrictions ?? {},
    own?.restrictions ?? {},
  ]) {
    if (send_messages) throw new TelegramError(403, "CHAT_WRITE_FORBIDDEN");
    if (isForbidden) throw new TelegramError(403, `CHAT_SEND_${name}_FORBIDDEN`);
  }
  const wait = chat.slowModeEnd - now();
  if (wait > 0) throw new TelegramError(420, `SLOWMODE_WAIT_${wait}`);
}

function kindOf({ media, poll }: Partial<ServerMessage>): readonly [keyof Restrictions, string] {
  if (poll) return ["send_polls", "POLL"];
  if (media?._ === "messageMediaPhoto") return ["send_photos", "PHOTOS"];
  return media?._ === "messageMediaDocument" ? ["send_docs", "DOCS"] : ["send_plain", "PLAIN"];
}
