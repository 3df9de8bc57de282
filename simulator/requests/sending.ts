/*
 * Turns requests to send, forward or add messages into messages of a chat. Input passes through
 * contentOfInput to become stored content, checkRights judges that content, and startSending takes
 * it together with the shared options that commonOf works out. Forwards skip the conversion and
 * reuse the content of the original. Refusals of the input come before anything is sent, and album
 * ids come from one counter that all accounts in the process share.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { contentOfInput } from "../content/contentOfInput.ts";
import { asStored } from "../core/asStored.ts";
import { local, ok, type Received, refuse } from "../core/requests.ts";
import type { Chat } from "../state/Chat.ts";
import { needRight } from "../state/rights.ts";
import { checkRights, type Outgoing, startSending } from "../state/sending.ts";
import { topicFor } from "../state/topics.ts";
import { plainText } from "../text/plainText.ts";
import { message, replyTo } from "../world/message.ts";
import { messageIn, messagesOf } from "./history.ts";
import { addPeople } from "./members.ts";

type Common = Pick<Received<td.sendMessage>, "topic_id" | "reply_to" | "options">;

/**
 * Finds what a new message answers. A story, or a message that is no longer there, gives
 * undefined, so the message goes out without a reply instead of being refused.
 */
function replyOf(account: Account, chat: Chat, reply: Common["reply_to"]): td.MessageReplyTo | undefined {
  if (!reply || reply["@type"] === "inputMessageReplyToStory") return undefined;
  // A reply that names its own chat_id points into that chat; otherwise the original is looked up
  // in the chat being written to.
  const target = "chat_id" in reply ? account.world.chats.get(reply.chat_id) : chat;
  const original = target.messages.get(reply.message_id);
  if (!original) return undefined;
  const quote = reply.quote?.text && {
    "@type": "textQuote" as const,
    text: asStored<td.formattedText>(reply.quote.text),
    position: reply.quote.position,
    is_manual: true,
  };
  return replyTo(target.id, original.id, quote || undefined);
}

/**
 * Works out what all messages of one request share, splitting the total price evenly: 30 stars for
 * 3 messages become 10 each, while 31 are refused because 31 % 3 is 1. The count must not be zero,
 * so callers turn away empty lists first.
 */
function commonOf(
  account: Account,
  chat: Chat,
  { topic_id, reply_to, options }: Common,
  count = 1,
): Omit<Outgoing, "content"> {
  const stars = options?.paid_message_star_count ?? 0;
  if (stars % count !== 0) refuse(400, "Invalid price for paid messages specified");
  if (stars > 0 && options?.scheduling_state) refuse(400, "Can't schedule paid messages");
  return {
    paid_message_star_count: stars / count,
    topic_id: topicFor(chat, topic_id && asStored<td.MessageTopic>(topic_id)),
    reply_to: replyOf(account, chat, reply_to),
    sending_id: options?.sending_id,
    scheduling_state:
      options?.scheduling_state && asStored<td.MessageSchedulingState>(options.scheduling_state),
  };
}

let lastAlbum = 0;
/**
 * The sum lies far above what a number holds exactly, hence BigInt and a string result. The
 * counter keeps ids apart when several are made within one millisecond.
 */
const nextAlbumId = () =>
  String(13_900_000_000_000_000_000n / 2n + BigInt(Date.now()) * 1000n + BigInt(lastAlbum++));

/**
 * These are names of stored content, so the test against them has to follow contentOfInput.
 */
const albumKinds = ["messagePhoto", "messageVideo", "messageAudio", "messageDocument"];

/**
 * Says where a forwarded message first came from. If the original was itself a forward, its info
 * is passed on unchanged, so a message sent from A to B to C still names A.
 */
function forwardInfoOf(account: Account, from: Chat, original: td.message): td.messageForwardInfo {
  if (original.forward_info) return original.forward_info;
  const { sender_id } = original;
  const group = account.world.chats.groupOf(from);
  // A channel's post is credited to the channel and the post's id; elsewhere the credit goes to
  // the sender, be it a user or a chat.
  const origin: td.MessageOrigin = group?.is_channel
    ? {
        "@type": "messageOriginChannel",
        chat_id: from.id,
        message_id: original.id,
        author_signature: original.author_signature,
      }
    : sender_id["@type"] === "messageSenderUser"
      ? { "@type": "messageOriginUser", sender_user_id: sender_id.user_id }
      : { "@type": "messageOriginChat", sender_chat_id: sender_id.chat_id, author_signature: "" };
  return { "@type": "messageForwardInfo", origin, date: original.date, public_service_announcement_type: "" };
}

export const sendingRequests = local({
  async sendMessage(account, request) {
    const chat = account.world.chats.get(request.chat_id);
    const { input_message_content: input } = request;
    if (input?.["@type"] === "inputMessageForwarded") {
      const from = account.world.chats.get(input.from_chat_id);
      const original = messageIn(from, input.message_id);
      checkRights(account, chat, original.content);
      // Sending as a copy leaves out forward_info, so the message looks like the account's own.
      return startSending(account, chat, {
        ...commonOf(account, chat, request),
        content: original.content,
        forward_info: input.copy_options?.send_copy ? undefined : forwardInfoOf(account, from, original),
      });
    }
    const content = await contentOfInput(account.world, input);
    checkRights(account, chat, content);
    const sent = startSending(account, chat, { ...commonOf(account, chat, request), content });
    // The draft goes only after startSending has returned, so a refused message leaves it in
    // place. Without a draft there is no change to tell.
    if (input && "clear_draft" in input && input.clear_draft && chat.record.draft_message) {
      account.world.chats.draftChanged(chat, undefined);
    }
    return sent;
  },

  async sendMessageAlbum(account, request) {
    const chat = account.world.chats.get(request.chat_id);
    const { input_message_contents: inputs } = request;
    if (inputs.length > 10) refuse(400, "Too many messages to send as an album");
    if (inputs.length === 0) refuse(400, "There are no messages to send");
    const contents: td.MessageContent[] = [];
    // Inputs are converted one after another, which keeps the contents in the order asked for.
    for (const input of inputs) contents.push(await contentOfInput(account.world, input));
    if (contents.some((content) => !albumKinds.includes(content["@type"]))) {
      refuse(400, "Invalid message content type");
    }
    const common = commonOf(account, chat, request, contents.length);
    // "0" stands for no album, so a single item is sent as an ordinary message.
    const media_album_id = contents.length > 1 ? nextAlbumId() : "0";
    // Rights are checked for the whole album before the first item is sent; a refusal on the last
    // one therefore leaves nothing half sent.
    for (const content of contents) checkRights(account, chat, content);
    return messagesOf(
      contents.map((content) => startSending(account, chat, { ...common, content, media_album_id })),
    );
  },

  forwardMessages(account, request) {
    const { world } = account;
    const chat = world.chats.get(request.chat_id);
    const from = world.chats.get(request.from_chat_id);
    const { message_ids: ids } = request;
    if (ids.length === 0) refuse(400, "There are no messages to forward");
    if (ids.length > 100) refuse(400, "Too many messages to forward");
    // Strict order also rules out duplicates: both [7, 5] and [5, 5] are refused.
    if (ids.some((id, index) => index > 0 && id <= (ids[index - 1] as number))) {
      refuse(400, "Message identifiers must be in a strictly increasing order");
    }
    const common = commonOf(account, chat, { ...request, reply_to: undefined }, ids.length);
    // Maps each source album to a new one. Two originals from album "7" get the same fresh id and
    // stay together, while a message with "0" never enters the map.
    const albums = new Map<string, string>();
    const sent = ids.map((id) => {
      const original = from.messages.get(id);
      // Null holds the place of a message that can't be forwarded, so the results still line up
      // with the ids asked for.
      if (!original || from.record.has_protected_content) return null;
      checkRights(account, chat, original.content);
      const album = original.media_album_id;
      if (album !== "0" && !albums.has(album)) albums.set(album, nextAlbumId());
      // The caption is emptied on a spread copy, because the content object still belongs to the
      // original message.
      const content =
        request.send_copy && request.remove_caption && "caption" in original.content
          ? { ...original.content, caption: { "@type": "formattedText" as const, text: "", entities: [] } }
          : original.content;
      return startSending(account, chat, {
        ...common,
        content,
        media_album_id: albums.get(album) ?? "0",
        forward_info: request.send_copy ? undefined : forwardInfoOf(account, from, original),
      });
    });
    return messagesOf(sent as td.message[]);
  },

  // Stores the message directly, with neither checkRights nor startSending involved. It has to be
  // in chat.messages before lastMessageChanged runs.
  async addLocalMessage(account, { chat_id, sender_id, input_message_content }) {
    const chat = account.world.chats.get(chat_id);
    const content = await contentOfInput(account.world, input_message_content);
    const added = message({
      id: chat.nextTemporaryId() + 1,
      chat_id,
      sender_id: asStored<td.MessageSender>(sender_id),
      date: account.now(),
      content,
    });
    chat.messages.put(added);
    account.emit({ "@type": "updateNewMessage", message: added });
    account.world.chats.lastMessageChanged(chat);
    return added;
  },

  // The library has them itself.
  getChatScheduledMessages(account, { chat_id }) {
    const chat = account.world.chats.get(chat_id);
    if (account.world.chats.groupOf(chat)?.is_channel)
      needRight(account.world, chat, "can_post_messages", "get scheduled messages");
    // The highest id comes first.
    return messagesOf([...chat.scheduled.values()].sort((a, b) => b.id - a.id));
  },

  sendChatAction: () => ok,

  sendBotStartMessage(account, { bot_user_id, chat_id, parameter }) {
    const chat = account.world.chats.get(chat_id);
    // Outside a private chat the bot is added first, so that it is a member by the time the
    // command arrives.
    if (chat.record.type["@type"] !== "chatTypePrivate") addPeople(account, chat, [bot_user_id]);
    // The parameter "abc" gives "/start abc"; without one the text is just "/start".
    const text = parameter ? `/start ${parameter}` : "/start";
    return startSending(account, chat, {
      content: { "@type": "messageText", text: plainText(text) },
    });
  },
});
