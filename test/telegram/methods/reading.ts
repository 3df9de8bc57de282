import { now } from "../world/time.ts";
import type { Methods } from "./Methods.ts";

/** How far the user has read, and what they are writing. */
export const reading: Methods = {
  "messages.readHistory": (account, { peer, max_id }) => {
    const chat = account.chatOf(peer);
    chat.readInbox = Math.max(chat.readInbox, max_id);
    account.record(null, {
      _: "updateReadHistoryInbox",
      folder_id: chat.folder || undefined,
      peer: chat.peer,
      max_id: chat.readInbox,
      still_unread_count: account.unreadIn(chat).length,
    });
    return { _: "messages.affectedMessages", pts: account.pts, pts_count: 1 };
  },
  "channels.readHistory": (account, { channel, max_id }) => {
    const chat = account.chatOf(channel);
    chat.readInbox = Math.max(chat.readInbox, max_id);
    return true;
  },
  "messages.readMessageContents": (account) => {
    account.pts += 1;
    return { _: "messages.affectedMessages", pts: account.pts, pts_count: 1 };
  },
  "messages.setTyping": () => true,
  "messages.saveDraft": (account, { peer, message, entities, reply_to }) => {
    const chat = account.chatOf(peer);
    const answer = reply_to?._ === "inputReplyToMessage" ? reply_to : undefined;
    const isEmpty = !message && !answer?.reply_to_msg_id;
    const place = chat.topics.get(answer?.top_msg_id ?? 0) ?? chat;
    place.draft = isEmpty ? undefined : { _: "draftMessage", message, entities, reply_to, date: now() };
    return true;
  },
  "messages.getAllDrafts": (account) =>
    account.updates(
      ...account.allChats.flatMap(({ peer, draft }) =>
        draft ? [{ _: "updateDraftMessage" as const, peer, draft }] : [],
      ),
    ),
};
