/*
 * Takes an outgoing message from its first moment to success or failure. startSending stores it as
 * pending and announces it; goOnSending uploads its file, asks the server and queues the outcome
 * in the chat; finishSending then gives it a server id through noteArrival or marks it through
 * failSending. A scheduled message takes the same way within chat.scheduled, until a timer
 * publishes it as an ordinary one. If the client closes in between, resumeSending picks the
 * message up at the next start.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { fileOfContent } from "../content/contentOfInput.ts";
import { sentPhoto } from "../content/pictures.ts";
import { Refusal, refuse } from "../core/requests.ts";
import { noticeSent } from "../life/answers.ts";
import { fromChat, fromUser, message } from "../world/message.ts";
import { arrive } from "./arrive.ts";
import type { Chat } from "./Chat.ts";
import { countComment } from "./countComment.ts";
import { priceIn, supergroupInfoOf } from "./groupInfos.ts";
import { notify } from "./notify.ts";
import type { World } from "./World.ts";

/**
 * What the caller decides about a message. startSending adds the id, the sender, the date and the
 * sending state.
 */
export interface Outgoing {
  readonly content: td.MessageContent;
  readonly reply_to?: td.MessageReplyTo;
  readonly topic_id?: td.MessageTopic;
  readonly forward_info?: td.messageForwardInfo;
  /**
   * The parts of an album share this id, which lets them use one turn of the slow mode together.
   */
  readonly media_album_id?: string;
  /**
   * Ends up in the pending sending state, not in the message itself; 0 when left out.
   */
  readonly sending_id?: number;
  readonly scheduling_state?: td.MessageSchedulingState;
  /**
   * Has to equal the chat's price exactly: offering more is turned down just as offering less. 0
   * when left out.
   */
  readonly paid_message_star_count?: number;
}

/**
 * Compared with `length`, so it counts UTF-16 units, and most emoji take two or more. Exactly 4096
 * still passes.
 */
const textLimit = 4096;
/** Timers can't wait longer; nobody leaves a simulator running for that long. */
const longestTimer = 2 ** 31 - 1;
const captionLimit = 1024;
/**
 * Must end in a number, because failSending reads retry_after from the last digits, here 32.
 */
const gaveUp = "Too Many Requests: retry after 32";

/** Why Telegram would turn the message down; TDLib itself lets it pass. */
function refusalOf(
  account: Account,
  chat: Chat,
  { content, media_album_id: album, paid_message_star_count, scheduling_state }: td.message,
): Refusal | null {
  const { chats } = account.world;
  // It became another group meanwhile, or the user was removed.
  if (!chats.isWritable(chat)) return new Refusal(403, "PEER_ID_INVALID");
  const group = chats.groupOf(chat);
  // Slow mode binds plain members only, and not what they schedule.
  const isSlow =
    chat.slowMode > 0 && !scheduling_state && group?.status["@type"] === "chatMemberStatusMember";
  // Later parts of the album that took the last turn pass without waiting. "0" means no album, so
  // single messages never match each other.
  if (isSlow && (album === "0" || album !== chat.ownTurn.album)) {
    const now = account.now();
    const wait = chat.ownTurn.next - now;
    if (wait > 0) return new Refusal(429, `Too Many Requests: retry after ${wait}`);
    // With a slow mode of 30, a message at 100 sets the next turn to 130, and another at 110 is
    // told to retry after 20.
    chat.ownTurn = { next: now + chat.slowMode, album };
  }
  const price = priceIn(account.world, chat);
  // failSending takes the price out of this text again, so the two must keep the same form.
  if (paid_message_star_count !== price) return new Refusal(403, `ALLOW_PAYMENT_REQUIRED_${price}`);
  if (chat.refusesMessages) return new Refusal(400, chat.refusesMessages);
  if (content["@type"] === "messageText" && content.text.text.length > textLimit) {
    return new Refusal(400, "MESSAGE_TOO_LONG");
  }
  if ("caption" in content && content.caption.text.length > captionLimit) {
    return new Refusal(400, "MEDIA_CAPTION_TOO_LONG");
  }
  return null;
}

/**
 * Content that isn't listed, such as text, falls under can_send_basic_messages.
 */
const partOf: Readonly<Partial<Record<td.MessageContent["@type"], keyof td.chatPermissions>>> = {
  messagePhoto: "can_send_photos",
  messageVideo: "can_send_videos",
  messageAudio: "can_send_audios",
  messageDocument: "can_send_documents",
  messageVoiceNote: "can_send_voice_notes",
  messageVideoNote: "can_send_video_notes",
  messagePoll: "can_send_polls",
  messageChecklist: "can_send_polls",
  messageSticker: "can_send_other_messages",
  messageAnimation: "can_send_other_messages",
};

/**
 * Throws at the first rule that is broken, whereas refusalOf returns its refusal, so that a
 * message already in the chat can be marked as failed.
 */
export function checkRights(account: Account, chat: Chat, content: td.MessageContent): void {
  const group = account.world.chats.groupOf(chat);
  const status = group?.status["@type"];
  if (status === "chatMemberStatusBanned") refuse(400, "Have no write access to the chat");
  const isAdministrator = status === "chatMemberStatusCreator" || status === "chatMemberStatusAdministrator";
  if (group?.is_channel && !isAdministrator) refuse(400, "Need administrator rights in the channel chat");
  const { type } = chat.record;
  const isPrivate = type["@type"] === "chatTypePrivate";
  if (content["@type"] === "messagePoll") {
    const { me } = account.world;
    const isOwn = isPrivate && type.user_id === me.id;
    const isBot = isPrivate && account.world.users.get(type.user_id).type["@type"] === "userTypeBot";
    if (isPrivate && !isOwn && !isBot) refuse(400, "Polls can't be sent to the private chat");
    if (group?.is_channel && !content.poll.is_anonymous)
      refuse(400, "Non-anonymous polls can't be sent to channel chats");
  }
  if (content["@type"] === "messageChecklist" && group?.is_channel)
    refuse(400, "Checklists can't be sent to channel chats");
  // The permissions below are for ordinary members. The checks above come first because those on
  // polls and checklists hold for administrators and private chats as well.
  if (isPrivate || isAdministrator) return;
  // A basic group has no entry in `group` to read a status from, so here a missing home tells that
  // the user can't write.
  if (!group && chat.home === null) refuse(400, "Have no rights to send a message");
  const right = partOf[content["@type"]] ?? "can_send_basic_messages";
  if (!chat.record.permissions[right]) refuse(400, "Not enough rights to send messages to the chat");
}

/** Whom the others see: posts come from their channel, and what nameless administrators say from their group. */
function writerIn(world: World, chat: Chat): td.MessageSender {
  const group = world.chats.groupOf(chat);
  const isNameless =
    group?.status["@type"] === "chatMemberStatusAdministrator" && group.status.rights.is_anonymous;
  if (group?.is_channel || isNameless) return fromChat(chat.id);
  return chat.record.message_sender_id ?? fromUser(world.users.me);
}

/** The message as it stands in the chat from the first moment; Telegram's answer follows. */
export function startSending(account: Account, chat: Chat, outgoing: Outgoing): td.message {
  const { world } = account;
  const { sending_id = 0, paid_message_star_count = 0, ...fields } = outgoing;
  const pending = message({
    ...fields,
    paid_message_star_count,
    id: chat.nextPendingId(outgoing.scheduling_state),
    chat_id: chat.id,
    sender_id: writerIn(world, chat),
    date: account.now(),
    is_outgoing: true,
    is_channel_post: world.chats.groupOf(chat)?.is_channel ?? false,
    sending_state: { "@type": "messageSendingStatePending", sending_id },
  });
  // The message has to be stored before goOnSending, since finishSending gives up on one that it
  // can't find in its list.
  chat.keep(pending);
  account.emit({ "@type": "updateNewMessage", message: pending });
  // A scheduled message isn't part of the conversation yet, so it neither brings the chat back nor
  // becomes its last message.
  if (!outgoing.scheduling_state) {
    chat.home ??= "main";
    world.chats.lastMessageChanged(chat);
  }
  goOnSending(account, chat, pending);
  return pending;
}

/** What an earlier start left to be sent, or to be published on its day. Telegram may have it by now. */
export function resumeSending(account: Account, chat: Chat, message: td.message): void {
  // A message still on its way is announced and sent on, an ordinary one is announced through
  // account.hear, and one with a date gets its timer again. One that is scheduled without a date
  // is left as it is.
  const date = message.scheduling_state;
  const tell = () => account.emit({ "@type": "updateNewMessage", message });
  if (message.sending_state) {
    tell();
    goOnSending(account, chat, message);
  } else if (!date) account.hear(tell);
  else if (date["@type"] === "messageSchedulingStateSendAtDate")
    publishAt(account, chat, message, date.send_date);
}

function goOnSending(account: Account, chat: Chat, pending: td.message): void {
  const { world } = account;
  const file = fileOfContent(pending.content);
  // Without a file this is undefined, and the server is asked without waiting for an upload.
  const uploaded = file && world.files.upload(file);
  // Becomes true when the server's refusal says that the message was taken all the same.
  let isDone = false;
  const answer = Promise.resolve(uploaded).then(() =>
    account.server.answer("sendMessage", ({ refusal }) => {
      isDone = refusal?.isDone ?? false;
    }),
  );
  // Called before and after the wait for the answer; arriveUnheard remembers the pending id, so
  // the message arrives once at most. Nothing happens if the account has meanwhile closed or
  // changed its world.
  const takeUnheard = () => {
    if (isDone && account.worldIfAny === world) arriveUnheard(account, chat, pending);
  };
  // The upload and the question to the server have started outside this callback, so they don't
  // wait for the chat's earlier messages; only the outcome does.
  void chat.sendNext(async () => {
    if (account.server.isOnline) takeUnheard();
    const turnedDown = await answer;
    takeUnheard();
    // A client that closes keeps the message for its next start.
    if (account.worldIfAny === world) finishSending(account, chat, pending, turnedDown);
  });
}

function finishSending(account: Account, chat: Chat, pending: td.message, turnedDown: Refusal | null): void {
  const list = pending.scheduling_state ? chat.scheduled : chat.messages;
  if (chat.withdrawn?.id === pending.id) chat.withdrawn = undefined;
  // The message was removed while it was on its way, so there is nothing left to finish.
  if (!list.get(pending.id)) return;
  // Telegram never takes the same message twice, and the library doesn't understand why.
  const isTaken = chat.takenUnheard.has(pending.id);
  // The order matters: a message taken unheard fails whatever the server says, and the server's
  // refusal comes before refusalOf, which can use up a slow-mode turn and so is asked only when
  // nothing else has refused.
  const refusal = isTaken ? new Refusal(429, gaveUp) : (turnedDown ?? refusalOf(account, chat, pending));
  if (refusal) failSending(account, chat, pending, refusal);
  else noteArrival(account, chat, pending);
}

/** Telegram has a message, and the library takes it for one from another device. */
function arriveUnheard({ world }: Account, chat: Chat, pending: td.message): void {
  const list = pending.scheduling_state ? chat.scheduled : chat.messages;
  if (!list.get(pending.id) || chat.takenUnheard.has(pending.id)) return;
  // The pending message stays in its list beside the new one; finishSending finds this mark and
  // lets the pending one fail.
  chat.takenUnheard.add(pending.id);
  // The old id has to go, because arrive lets the caller's fields override the server id that it
  // assigns.
  const { id: _, sending_state: __, ...fields } = pending;
  if (!fields.scheduling_state) {
    arrive(world, chat, fields);
    return;
  }
  const message = { ...fields, id: chat.nextScheduledId(fields.scheduling_state) };
  chat.keep(message);
  world.emit({ "@type": "updateNewMessage", message });
}

/** The library hears that Telegram has a message. */
export function noteArrival(account: Account, chat: Chat, pending: td.message): void {
  const { world } = account;
  const id = pending.scheduling_state
    ? chat.nextScheduledId(pending.scheduling_state)
    : chat.nextServerMessageId();
  // Records what became of the pending id, as failSending does for a failed message.
  chat.laterIds.set(pending.id, id);
  const { sending_state: _, ...rest } = pending;
  const sent: td.message = { ...rest, id, content: settled(world, pending.content) };
  // settled returns the same object when it changes nothing, so comparing identity is enough. The
  // update still carries the pending id, because the client learns the new one only from
  // updateMessageSendSucceeded.
  if (sent.content !== pending.content) {
    const { chat_id, id: message_id } = pending;
    account.emit({ "@type": "updateMessageContent", chat_id, message_id, new_content: sent.content });
  }
  if (pending.scheduling_state) {
    chat.scheduled.delete(pending.id);
    chat.scheduled.set(id, sent);
    account.emit({ "@type": "updateMessageSendSucceeded", message: sent, old_message_id: pending.id });
    world.chats.change(
      chat,
      { has_scheduled_messages: true },
      { "@type": "updateChatHasScheduledMessages", chat_id: chat.id, has_scheduled_messages: true },
    );
    if (sent.scheduling_state?.["@type"] === "messageSchedulingStateSendAtDate")
      publishAt(account, chat, sent, sent.scheduling_state.send_date);
    return;
  }
  chat.messages.remove(pending.id);
  chat.messages.put(sent);
  account.emit({ "@type": "updateMessageSendSucceeded", message: sent, old_message_id: pending.id });
  world.chats.lastMessageChanged(chat);
  // Has to follow the put above: a comment that the store doesn't hold would be counted as
  // deleted.
  countComment(world, chat, sent);
  // Sending has moved the user's next turn, so the client needs the new time left.
  if (chat.slowMode > 0 && chat.record.type["@type"] === "chatTypeSupergroup") {
    const { supergroup_id } = chat.record.type;
    const supergroup_full_info = supergroupInfoOf(world, chat);
    account.emit({ "@type": "updateSupergroupFullInfo", supergroup_id, supergroup_full_info });
  }
  noticeSent(account, chat, sent);
}

/** On its day a scheduled message makes room for an ordinary one. */
function publishAt(account: Account, chat: Chat, scheduled: td.message, date: number): void {
  // Dates are in seconds and timers in milliseconds. A date that has passed gives 0, so messages
  // that fell due while the client was closed go out soon after the start.
  const wait = Math.max(0, date - account.now()) * 1000;
  if (wait > longestTimer) return;
  account.later(wait, () => {
    // It may have been deleted, or published by the timer of another message that was due as well.
    if (!chat.scheduled.has(scheduled.id)) return;
    // Timers of the same second may end in any order.
    const due = [...chat.scheduled.values()].filter(
      (other) => !other.sending_state && sendDate(other) <= date,
    );
    // Earliest date first, then lowest id: ids 1, 2 and 3 with dates 10, 5 and 5 go out as 2, 3,
    // 1.
    for (const one of due.sort((a, b) => sendDate(a) - sendDate(b) || a.id - b.id))
      publish(account, chat, one);
  });
}

function sendDate({ scheduling_state: state }: td.message): number {
  // Infinity keeps messages without a date from ever being due.
  return state?.["@type"] === "messageSchedulingStateSendAtDate" ? state.send_date : Number.POSITIVE_INFINITY;
}

function publish(account: Account, chat: Chat, scheduled: td.message): void {
  // Without the old id and date, arrive gives the message a server id and the present time.
  const { id, scheduling_state: _, date: __, ...fields } = scheduled;
  chat.scheduled.delete(id);
  const gone = { message_ids: [id], is_permanent: true, from_cache: false };
  account.emit({ "@type": "updateDeleteMessages", chat_id: chat.id, ...gone });
  const published = arrive(account.world, chat, fields);
  notify(account.world, published);
  noticeSent(account, chat, published);
}

function failSending(account: Account, chat: Chat, pending: td.message, refusal: Refusal): void {
  // Waiting or paying can help, so these may be retried, though not for a forwarded message.
  const isPassing = refusal.code === 429 || /^ALLOW_PAYMENT_REQUIRED_/.test(refusal.message);
  // Whatever Telegram's own code was.
  const code = refusal.code === 429 ? 429 : 400;
  const error: td.error = { "@type": "error", code, message: refusal.message };
  // "Too Many Requests: retry after 32" gives a retry_after of 32; "ALLOW_PAYMENT_REQUIRED_5"
  // gives a required price of 5 and leaves retry_after at 0.
  const failed: td.message = {
    ...pending,
    // It stays in its place.
    id: pending.id + 1,
    sending_state: {
      "@type": "messageSendingStateFailed",
      error,
      can_retry: isPassing && !pending.forward_info,
      need_another_sender: false,
      need_another_reply_quote: false,
      need_drop_reply: false,
      required_paid_message_star_count: Number(
        /^ALLOW_PAYMENT_REQUIRED_(\d+)$/.exec(refusal.message)?.[1] ?? 0,
      ),
      retry_after: refusal.code === 429 ? Number(/\d+$/.exec(refusal.message) ?? 0) : 0,
    },
  };
  // delete returns false for a message that wasn't scheduled, which must then be among the
  // ordinary ones.
  if (!chat.scheduled.delete(pending.id)) chat.messages.remove(pending.id);
  chat.laterIds.set(pending.id, failed.id);
  chat.keep(failed);
  account.emit({ "@type": "updateMessageSendFailed", message: failed, old_message_id: pending.id, error });
  account.world.chats.lastMessageChanged(chat);
}

/** What only the server decides. */
function settled(world: World, content: td.MessageContent): td.MessageContent {
  if (content["@type"] === "messagePhoto")
    return { ...content, photo: sentPhoto(world.files, content.photo) };
  if (content["@type"] !== "messageDice") return content;
  // The highest value: 6 for dice, darts and bowling, 64 for the slot machine, 5 for the rest.
  // Math.random stays below 1, so with 6 faces the result runs from 1 to 6.
  const faces = /🎲|🎯|🎳/u.test(content.emoji) ? 6 : content.emoji === "🎰" ? 64 : 5;
  return { ...content, value: 1 + Math.floor(Math.random() * faces) };
}
