/*
 * Plays the people on the other side of a chat: they type, send messages, read what the user sent
 * and reply. noticeSent decides who reacts to a sent message and schedules it with account.later;
 * typeAndSay shows typing first and then hands the message to arrive inside account.hear. Typing
 * is emitted as an update and leaves nothing in the chat's state, whereas read marks and messages
 * change the world.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { textContent } from "../content/contentOf.ts";
import { arrive } from "../state/arrive.ts";
import type { Chat } from "../state/Chat.ts";
import { userIdOf } from "../state/members.ts";
import { formatted } from "../text/markup.ts";
import { fromUser } from "../world/message.ts";
import { idOf } from "../world/people.ts";

export function showAction(
  account: Account,
  chat: Chat,
  user: number,
  action: td.ChatAction["@type"],
  topic_id?: td.MessageTopic,
): void {
  // Every action other than typing is sent as a cancel, so an unsupported kind clears the
  // indicator.
  const shown =
    action === "chatActionTyping" ? { "@type": action } : { "@type": "chatActionCancel" as const };
  account.emit({
    "@type": "updateChatAction",
    chat_id: chat.id,
    topic_id,
    sender_id: fromUser(user),
    action: shown,
  });
}

/** Somebody types for a while, then the message is there. */
export function typeAndSay(
  account: Account,
  chat: Chat,
  user: number,
  fields: Pick<td.message, "content"> & Partial<td.message>,
): void {
  showAction(account, chat, user, "chatActionTyping", fields.topic_id);
  const text = fields.content["@type"] === "messageText" ? fields.content.text.text : "";
  // The wait grows with the text: 20 characters take 900 + 800 = 1700 ms, and from 103 characters
  // on the cap of 5000 ms holds. Content that isn't plain text waits 900 ms.
  account.later(Math.min(5_000, 900 + text.length * 40), () => {
    showAction(account, chat, user, "chatActionCancel", fields.topic_id);
    account.hear(() => arrive(account.world, chat, { sender_id: fromUser(user), ...fields }));
  });
}

function readByOthers(account: Account, chat: Chat, id: number): void {
  // The read mark moves forward only, so a late timer for an older message can't pull it back.
  if (id <= chat.record.last_read_outbox_message_id) return;
  account.world.chats.change(
    chat,
    { last_read_outbox_message_id: id },
    { "@type": "updateChatReadOutbox", chat_id: chat.id, last_read_outbox_message_id: id },
  );
}

/** What others do when a message of the user has arrived. */
export function noticeSent(account: Account, chat: Chat, sent: td.message): void {
  const { answer } = chat;
  if (answer) {
    const say = () => {
      readByOthers(account, chat, sent.id);
      // The reply is computed when the timer fires, and its own fields may replace the default
      // sender.
      arrive(account.world, chat, { sender_id: fromUser(chat.id), ...answer(sent) });
    };
    account.later(account.options.isLively ? 500 : 0, () => account.hear(say));
    return;
  }
  if (!account.options.isLively || chat.id === account.world.users.me) return;
  account.later(1_300, () => readByOthers(account, chat, sent.id));
  const { topic_id } = sent;
  if (chat.linkedChatId && topic_id) {
    const content = textContent(account.world, formatted("Same here!"));
    account.later(2_600, () => typeAndSay(account, chat, idOf("grace"), { content, topic_id }));
  }
  const next = chat.goesOn?.();
  // With a positive id the partner is the chat itself. Otherwise the next sender writes, and just
  // in chats that have topics; any other chat stays silent here.
  const partner = next && (chat.id > 0 ? chat.id : chat.topics.size > 0 && userIdOf(next.sender_id));
  if (!next || !partner) return;
  account.later(2_600, () => typeAndSay(account, chat, partner, { content: next.content, topic_id }));
}
