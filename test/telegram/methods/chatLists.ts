import { TelegramError } from "../line/TelegramSession.ts";
import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { tlMessage } from "../world/tlMessage.ts";
import { markUpdate, pinUpdate } from "../world/tlSorting.ts";
import type { Methods } from "./Methods.ts";
import { stateOf } from "./updates.ts";

/** The account's lists of chats. */
export const chatLists: Methods = {
  "messages.getDialogs": (account, { folder_id = 0, exclude_pinned, limit, offset_date, offset_id }) => {
    const all = listOf(account, folder_id).filter(({ isPinned }) => !exclude_pinned || !isPinned);
    const isAfter = ({ newest }: ServerChat) =>
      newest!.date < offset_date || (newest!.date === offset_date && newest!.id < offset_id);
    const rest = offset_date ? all.filter(isAfter) : all;
    return { _: "messages.dialogsSlice", count: all.length, ...dialogs(account, rest.slice(0, limit || 20)) };
  },
  "messages.getPinnedDialogs": (account, { folder_id }) => ({
    _: "messages.peerDialogs",
    ...dialogs(account, pinnedIn(account, folder_id)),
    state: stateOf(account),
  }),
  "messages.getPeerDialogs": (account, { peers }) => ({
    _: "messages.peerDialogs",
    ...dialogs(
      account,
      peers.flatMap((one) => (one._ === "inputDialogPeer" ? [account.chatOf(one.peer)] : [])),
    ),
    state: stateOf(account),
  }),
  "messages.getDialogUnreadMarks": (account) =>
    account.allChats
      .filter(({ isMarkedUnread }) => isMarkedUnread)
      .map(({ peer }) => ({ _: "dialogPeer", peer })),
  "messages.markDialogUnread": (account, { peer, unread }) => {
    if (peer._ !== "inputDialogPeer") return false;
    const chat = account.chatOf(peer.peer);
    chat.isMarkedUnread = Boolean(unread);
    account.recordLoosely(markUpdate(chat));
    return true;
  },
  "messages.toggleDialogPin": (account, { peer, pinned }) => {
    if (peer._ !== "inputDialogPeer") return false;
    const chat = account.chatOf(peer.peer);
    if (pinned && pinnedIn(account, chat.folder).length >= mostPinned[chat.folder]!)
      throw new TelegramError(400, "PINNED_DIALOGS_TOO_MUCH");
    chat.pinNumber = pinned ? account.nextNumber() : 0;
    account.recordLoosely(pinUpdate(chat.folder, pinnedIn(account, chat.folder)));
    return true;
  },
  "messages.reorderPinnedDialogs": (account, { folder_id, order }) => {
    const chats = order.flatMap((one) => (one._ === "inputDialogPeer" ? [account.chatOf(one.peer)] : []));
    pinInOrder(account, folder_id, chats);
    account.recordLoosely(pinUpdate(folder_id, chats));
    return true;
  },
  "messages.getDialogFilters": ({ folders }) => ({
    _: "messages.dialogFilters",
    filters: [{ _: "dialogFilterDefault" }, ...folders],
  }),
  "messages.updateDialogFilter": (account, { id, filter }) => {
    keepFolder(account, id, filter);
    account.recordLoosely({ _: "updateDialogFilter", id, filter });
    return true;
  },
  "messages.updateDialogFiltersOrder": (account, { order }) => {
    const { folders } = account;
    const place = (folder: Written<"DialogFilter">) => ("id" in folder ? order.indexOf(folder.id) : -1);
    folders.sort((a, b) => place(a) - place(b));
    account.recordLoosely({ _: "updateDialogFilterOrder", order });
    return true;
  },
  "folders.editPeerFolders": (account, { folder_peers }) => {
    const moved = folder_peers.map(({ peer, folder_id }) => {
      const chat = account.chatOf(peer);
      chat.folder = folder_id;
      chat.pinNumber = 0;
      return { _: "folderPeer" as const, peer: chat.peer, folder_id };
    });
    return account.updates(account.record(null, { _: "updateFolderPeers", folder_peers: moved }));
  },
  "messages.getSavedDialogs": () => ({ _: "messages.savedDialogs" }),
  "messages.getPinnedSavedDialogs": () => ({ _: "messages.savedDialogs" }),
};

/** In the main list and in the archive. */
const mostPinned = [5, 100];

const pinnedIn = (account: TelegramAccount, folder: number) =>
  account.allChats
    .filter((chat) => chat.isPinned && chat.folder === folder)
    .sort((a, b) => b.pinNumber - a.pinNumber);

/** Only these are pinned then, the first one on top. */
export function pinInOrder(account: TelegramAccount, folder: number, chats: readonly ServerChat[]): void {
  for (const chat of pinnedIn(account, folder)) chat.pinNumber = 0;
  for (const chat of [...chats].reverse()) chat.pinNumber = account.nextNumber();
}

/** Makes or changes a folder; without a description it goes. */
export function keepFolder({ folders }: TelegramAccount, id: number, filter?: Written<"DialogFilter">): void {
  const index = folders.findIndex((folder) => "id" in folder && folder.id === id);
  const rest = filter ? [filter] : [];
  if (index < 0) folders.push(...rest);
  else folders.splice(index, 1, ...rest);
}

/** Chats with messages, the newest first. */
function listOf(account: TelegramAccount, folder: number): readonly ServerChat[] {
  return account.allChats
    .filter((chat) => chat.isListed && chat.newest && chat.folder === folder)
    .sort((a, b) => b.newest!.date - a.newest!.date || b.newest!.id - a.newest!.id);
}

function dialogs(account: TelegramAccount, chats: readonly ServerChat[]) {
  return {
    dialogs: chats.map((chat) => dialogOf(account, chat)),
    messages: chats.flatMap((chat) => (chat.newest ? [tlMessage(chat, chat.newest, account.me)] : [])),
  };
}

export function dialogOf(account: TelegramAccount, chat: ServerChat): Written<"Dialog"> {
  return {
    _: "dialog",
    pinned: chat.isPinned,
    unread_mark: chat.isMarkedUnread,
    peer: chat.peer,
    top_message: chat.newest?.id ?? 0,
    read_inbox_max_id: chat.readInbox,
    read_outbox_max_id: chat.readOutbox,
    unread_count: account.unreadIn(chat).length,
    unread_mentions_count: 0,
    unread_reactions_count: 0,
    notify_settings: { _: "peerNotifySettings", mute_until: chat.mutedUntil },
    pts: chat.kind === "channel" ? chat.pts : undefined,
    draft: chat.draft,
    folder_id: chat.folder || undefined,
  } as Written<"Dialog">;
}
