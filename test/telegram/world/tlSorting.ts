import type { Written } from "../scheme/Tl.ts";
import type { ServerChat } from "./ServerChat.ts";
import type { ServerTopic } from "./ServerTopic.ts";
import { now } from "./time.ts";

// How the user has a chat, as all their devices hear it.

export const muteUpdate = ({ peer, mutedUntil }: ServerChat): Written<"Update"> => ({
  _: "updateNotifySettings",
  peer: { _: "notifyPeer", peer },
  notify_settings: { _: "peerNotifySettings", mute_until: mutedUntil },
});

export const markUpdate = ({ peer, isMarkedUnread }: ServerChat): Written<"Update"> => ({
  _: "updateDialogUnreadMark",
  unread: isMarkedUnread,
  peer: { _: "dialogPeer", peer },
});

export const draftUpdate = (chat: ServerChat, topic?: ServerTopic): Written<"Update"> => ({
  _: "updateDraftMessage",
  peer: chat.peer,
  top_msg_id: topic?.id,
  draft: (topic ?? chat).draft ?? { _: "draftMessageEmpty", date: now() },
});

/** The first one on top. */
export const pinUpdate = (folder: number, pinned: readonly ServerChat[]): Written<"Update"> => ({
  _: "updatePinnedDialogs",
  folder_id: folder || undefined,
  order: pinned.map(({ peer }) => ({ _: "dialogPeer", peer })),
});
