import { isBy } from "../world/ServerMessage.ts";
import { tlMessage } from "../world/tlMessage.ts";
import { pageOf } from "./history.ts";
import type { Methods } from "./Methods.ts";

/** Topics by their messages, and what is below a message: comments and other answers. */
export const threads: Methods = {
  "messages.getReplies": (account, query) => {
    const chat = account.chatOf(query.peer);
    const { chat: group, message } = chat.find(query.msg_id)?.copy ?? { chat, message: { id: query.msg_id } };
    return pageOf(account, group, group.thread(message.id), query);
  },
  "messages.getDiscussionMessage": (account, { peer, msg_id }) => {
    const chat = account.chatOf(peer);
    const asked = account.messageOf(chat, msg_id);
    const { chat: group, message: first } = asked.copy ?? { chat, message: asked };
    const answers = group.thread(first.id).slice(1);
    const { readThread = 0 } = first;
    return {
      _: "messages.discussionMessage",
      messages: [tlMessage(group, first, account.me)],
      max_id: answers.at(-1)?.id,
      read_inbox_max_id: first.readThread,
      unread_count: answers.filter((one) => one.id > readThread && !isBy(one, account.me)).length,
    };
  },
  "messages.readDiscussion": (account, { peer, msg_id, read_max_id }) => {
    const chat = account.chatOf(peer);
    const topic = chat.topics.get(msg_id);
    if (topic) topic.readInbox = Math.max(topic.readInbox, read_max_id);
    else {
      const first = account.messageOf(chat, msg_id);
      first.readThread = Math.max(first.readThread ?? 0, read_max_id);
    }
    const place = { channel_id: chat.id, top_msg_id: msg_id };
    account.mention({ _: "updateReadChannelDiscussionInbox", ...place, read_max_id });
    return true;
  },
};
