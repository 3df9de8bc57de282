import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { contentOfInput } from "../content/contentOfInput.ts";
import { make } from "../core/make.ts";
import { local, mixed, ok, type Received, refuse, server } from "../core/requests.ts";
import { type Chat, isServerId, serverId } from "../state/Chat.ts";
import { countComment } from "../state/countComment.ts";
import { isAdministrator } from "../state/members.ts";
import { checkText } from "../text/checkText.ts";
import { plainText } from "../text/plainText.ts";
import { textOfContent } from "../text/textOfContent.ts";
import { messageIn } from "./history.ts";

const twoDays = 2 * 86_400;
const senderSearchDepth = 5_000;

function propertiesOf(account: Account, chat: Chat, message: td.message): td.messageProperties {
  const group = account.world.chats.groupOf(chat);
  const isSent = isServerId(message.id) && !message.scheduling_state;
  const isPrivate = chat.record.type["@type"] === "chatTypePrivate";
  const isSecret = chat.record.type["@type"] === "chatTypeSecret";
  const isSelf = chat.id === account.world.users.me;
  const rules = isAdministrator(group?.status);
  const isService =
    !("caption" in message.content) &&
    !/Text|Animated|Sticker|Dice|Poll|Location|Contact|Checklist|VideoNote|Venue/.test(
      message.content["@type"],
    );
  const canPost = !group?.is_channel || rules;
  const canEdit =
    !isSecret &&
    (message.is_outgoing || (group?.is_channel === true && rules)) &&
    isSent &&
    !message.forward_info &&
    ("caption" in message.content || message.content["@type"] === "messageText") &&
    (isSelf || account.now() - message.date < twoDays || (group?.is_channel ?? false));
  const canSave = message.can_be_saved && !chat.record.has_protected_content;
  const canLeave = canSave && !isService && !isSecret;
  return make<td.messageProperties>({
    "@type": "messageProperties",
    can_be_copied: canLeave,
    can_be_forwarded: canLeave && isSent,
    can_be_saved: canSave,
    can_be_deleted_only_for_self: isSecret ? isService : !group,
    can_be_deleted_for_all_users: isSecret
      ? !isService
      : isSent && !isSelf && (isPrivate || message.is_outgoing || rules),
    can_be_edited: canEdit,
    can_edit_media: canEdit && "caption" in message.content,
    can_be_pinned:
      isSent &&
      !isService &&
      !isSecret &&
      (isPrivate || rules || (!group?.is_channel && chat.record.permissions.can_pin_messages)),
    can_be_replied: isSent && canPost && chat.home !== null,
    can_be_replied_in_another_chat: isSent && canLeave,
    can_get_link: isSent && group !== undefined,
    can_get_message_thread:
      isSent && (message.interaction_info?.reply_info !== undefined || group?.is_forum === true),
    can_get_read_date: isPrivate && message.is_outgoing && isSent,
    can_get_viewers: !isPrivate && !group?.is_channel && message.is_outgoing && isSent,
    can_get_statistics: group?.is_channel === true && rules,
    can_report_chat: isSent && !message.is_outgoing,
    can_mark_tasks_as_done: message.content["@type"] === "messageChecklist",
    can_recognize_speech: false,
    can_edit_scheduling_state: message.scheduling_state !== undefined,
  });
}

/** Puts a changed message into its place and tells of its new content. */
export function changeContent(
  account: Account,
  chat: Chat,
  message: td.message,
  content: td.MessageContent,
): td.message {
  const changed = { ...message, content };
  chat.messages.put(changed);
  account.emit({
    "@type": "updateMessageContent",
    chat_id: chat.id,
    message_id: message.id,
    new_content: content,
  });
  if (chat.messages.newest?.id === message.id) account.world.chats.lastMessageChanged(chat);
  return changed;
}

export function editMessage(
  account: Account,
  chat_id: number,
  message_id: number,
  change: (old: td.message) => td.MessageContent,
) {
  const chat = account.world.chats.get(chat_id);
  const old = messageIn(chat, message_id);
  if (!propertiesOf(account, chat, old).can_be_edited) refuse(400, "Message can't be edited");
  const content = change(old);
  if (JSON.stringify(content) === JSON.stringify(old.content)) return old;
  const edit_date = account.now();
  const edited = changeContent(account, chat, { ...old, edit_date }, content);
  account.emit({
    "@type": "updateMessageEdited",
    chat_id,
    message_id,
    edit_date,
    reply_markup: edited.reply_markup,
  });
  return edited;
}

export function deleteFrom(account: Account, chat: Chat, ids: readonly number[]): void {
  // Whoever hears of a chat only now is told first how it was.
  account.world.announce("chat", chat.id);
  const last = chat.messages.newest?.id;
  const { last_read_inbox_message_id: read, unread_count } = chat.record;
  const messages = ids.flatMap((id) => chat.messages.get(id) ?? []);
  const gone = ids.filter((id) => chat.scheduled.delete(id) || messages.some((message) => message.id === id));
  if (gone.length === 0) return;
  const unread = messages.filter(({ id, is_outgoing }) => id > read && !is_outgoing).length;
  if (unread > 0) account.world.readMarks.count(chat, Math.max(0, unread_count - unread));
  for (const { id } of messages) chat.messages.remove(id);
  if (last !== chat.messages.newest?.id) account.world.chats.lastMessageChanged(chat);
  account.emit({
    "@type": "updateDeleteMessages",
    chat_id: chat.id,
    message_ids: gone,
    is_permanent: true,
    from_cache: false,
  });
  for (const message of messages) countComment(account.world, chat, message);
}

/** The library's next run asks again if this one ends before Telegram answers. */
async function askToDelete(account: Account, chat: Chat, ids: readonly number[]): Promise<void> {
  const { world } = account;
  const again = () => {
    world.toDo.delete(again);
    deleteFrom(world.account, chat, ids);
  };
  world.toDo.add(again);
  try {
    await account.askServer("deleteMessages");
  } finally {
    world.toDo.delete(again);
  }
}

const expired: { readonly [T in td.MessageContent["@type"]]?: td.MessageContent } = {
  messagePhoto: { "@type": "messageExpiredPhoto" },
  messageVideo: { "@type": "messageExpiredVideo" },
  messageVideoNote: { "@type": "messageExpiredVideoNote" },
  messageVoiceNote: { "@type": "messageExpiredVoiceNote" },
};

/** Somebody has opened it: what may be seen once is gone at once, the rest when its time is over. */
function vanish(account: Account, chat: Chat, message: td.message): void {
  const left = expired[message.content["@type"]];
  if (!left || message.self_destruct_in > 0) return;
  const type = message.self_destruct_type;
  const seconds = type?.["@type"] === "messageSelfDestructTypeTimer" ? type.self_destruct_time : 0;
  chat.messages.put({ ...message, self_destruct_in: seconds });
  account.later(seconds * 1000, () => {
    const present = chat.messages.get(message.id);
    if (present) changeContent(account, chat, present, left);
  });
}

function setPinned(account: Account, chat: Chat, message_id: number, is_pinned: boolean): void {
  const message = messageIn(chat, message_id);
  if (message.is_pinned === is_pinned) return;
  chat.messages.put({ ...message, is_pinned });
  chat.pinnedMessages = chat.pinnedMessages.filter((id) => id !== message_id);
  if (is_pinned) chat.pinnedMessages = [...chat.pinnedMessages, message_id].sort((a, b) => a - b);
  account.emit({ "@type": "updateMessageIsPinned", chat_id: chat.id, message_id, is_pinned });
}

const sameSender = (a: td.MessageSender, b: Received<td.MessageSender$Input> | undefined) =>
  JSON.stringify(a) === JSON.stringify(b);

export const messageActionRequests = {
  ...local({
    getMessageProperties(account, { chat_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      return propertiesOf(account, chat, messageIn(chat, message_id));
    },

    openMessageContent(account, { chat_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      const message = messageIn(chat, message_id);
      const { content } = message;
      if (message.self_destruct_type) vanish(account, chat, message);
      else if (content["@type"] === "messageVoiceNote" && !content.is_listened) {
        chat.messages.put({ ...message, content: { ...content, is_listened: true } });
      } else if (content["@type"] === "messageVideoNote" && !content.is_viewed) {
        chat.messages.put({ ...message, content: { ...content, is_viewed: true } });
      } else return ok;
      account.emit({ "@type": "updateMessageContentOpened", chat_id, message_id });
      return ok;
    },

    getMessageLink(account, { chat_id, message_id, in_message_thread }) {
      const chat = account.world.chats.get(chat_id);
      const group =
        account.world.chats.groupOf(chat) ??
        refuse(400, "Message links are available only for messages in supergroups and channel chats");
      const name = group.usernames?.editable_username;
      const link = `https://t.me/${name || `c/${group.id}`}/${serverId(messageIn(chat, message_id).id)}`;
      return {
        "@type": "messageLink",
        link: in_message_thread ? `${link}?thread=1` : link,
        is_public: Boolean(name),
      };
    },
  }),

  ...mixed({
    async deleteMessages(account, request) {
      const { chat_id } = request;
      const chat = account.world.chats.get(chat_id);
      // The program may not have heard yet that they don't wait any more.
      const message_ids = request.message_ids.map((id) => chat.laterIds.get(id) ?? id);
      // What Telegram never had can always be taken back, without asking.
      const isUnsent = (id: number) =>
        (chat.messages.get(id) ?? chat.scheduled.get(id))?.sending_state !== undefined;
      if (!message_ids.every(isUnsent)) await askToDelete(account, chat, message_ids.filter(isServerId));
      for (const id of message_ids) {
        const message = chat.messages.get(id);
        if (!message || message.sending_state) continue;
        const may = propertiesOf(account, chat, message);
        if (!may.can_be_deleted_for_all_users && !may.can_be_deleted_only_for_self)
          refuse(400, "Message can't be deleted");
      }
      if (account.server.isOnline) chat.withdraw(message_ids);
      deleteFrom(account, chat, message_ids);
      return ok;
    },
  }),

  ...server({
    editMessageText: async (account, { chat_id, message_id, input_message_content }) => {
      if (input_message_content?.["@type"] !== "inputMessageText")
        refuse(400, "Input message content type must be InputMessageText");
      const content = await contentOfInput(account.world, input_message_content);
      return editMessage(account, chat_id, message_id, (old) =>
        old.content["@type"] === "messageText"
          ? content
          : refuse(400, "There is no text in the message to edit"),
      );
    },

    editMessageCaption: (account, { chat_id, message_id, caption, show_caption_above_media }) =>
      editMessage(account, chat_id, message_id, ({ content }) => {
        if (!("caption" in content)) return refuse(400, "There is no caption in the message to edit");
        const changed = { ...content, caption: checkText(caption, true) };
        return "show_caption_above_media" in changed ? { ...changed, show_caption_above_media } : changed;
      }),

    deleteChatMessagesBySender(account, { chat_id, sender_id }) {
      const chat = account.world.chats.get(chat_id);
      const group = account.world.chats.groupOf(chat);
      if (!group || group.is_channel)
        refuse(400, "All messages from a sender can be deleted only in supergroup chats");
      const ids: number[] = [];
      let left = senderSearchDepth;
      for (const message of chat.messages.backwards(Number.MAX_SAFE_INTEGER)) {
        if (left-- <= 0) break;
        if (sameSender(message.sender_id, sender_id)) ids.push(message.id);
      }
      deleteFrom(account, chat, ids);
      return ok;
    },

    pinChatMessage(account, { chat_id, message_id }) {
      const chat = account.world.chats.get(chat_id);
      if (!propertiesOf(account, chat, messageIn(chat, message_id)).can_be_pinned)
        refuse(400, "Message can't be pinned");
      setPinned(account, chat, message_id, true);
      return ok;
    },

    unpinChatMessage(account, { chat_id, message_id }) {
      setPinned(account, account.world.chats.get(chat_id), message_id, false);
      return ok;
    },

    unpinAllChatMessages(account, { chat_id }) {
      const chat = account.world.chats.get(chat_id);
      for (const id of chat.pinnedMessages) setPinned(account, chat, id, false);
      return ok;
    },

    /** A translation that anybody can check: the text, with the language it should be in. */
    translateMessageText(account, { chat_id, message_id, to_language_code }) {
      const text = textOfContent(messageIn(account.world.chats.get(chat_id), message_id).content);
      if (!text) refuse(400, "Message has no text");
      return plainText(`[${to_language_code}] ${text}`);
    },

    translateText: (_account, { text, to_language_code }) =>
      plainText(`[${to_language_code}] ${text?.text ?? ""}`),
  }),
};
