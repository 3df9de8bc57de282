/*
 * Changes where chats stand in the main list, the archive and the folders. The handlers check a
 * request against the account's settings and the folders in `world.chats`, then leave the change
 * to that shared object. Creating, editing, deleting and reordering folders ends with
 * `foldersUpdate`, emitted after the change so that it tells the new state.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { asStored } from "../core/asStored.ts";
import { local, ok, refuse, server } from "../core/requests.ts";
import { keyOfList, type ListKey } from "../state/ChatLists.ts";

/**
 * The archive has a limit of its own. Without an integer in the settings the limit is 5.
 */
function pinLimit(account: Account, key: ListKey): number {
  const name = key === "archive" ? "pinned_archived_chat_count_max" : "pinned_chat_count_max";
  const value = account.settings.get(name);
  return value?.["@type"] === "optionValueInteger" ? Number(value.value) : 5;
}

/**
 * Takes the lowest free number from 2 up: with folders 2, 3 and 5 the next one is 4.
 */
function folderId(account: Account): number {
  const used = account.world.chats.folders;
  let id = 2;
  while (used.has(id)) id += 1;
  return id;
}

/**
 * Expects a folder that has been through `asStored`. The name is measured without the spaces
 * around it, from 1 to 12 UTF-16 units, but isn't changed here.
 */
function checkFolder(folder: td.chatFolder): void {
  const name = folder.name.text.text.trim();
  if (name === "") refuse(400, "Text must be non-empty");
  if (name.length > 12) refuse(400, "Text is too long");
  const picksKind =
    folder.include_contacts ||
    folder.include_non_contacts ||
    folder.include_bots ||
    folder.include_groups ||
    folder.include_channels;
  // A folder that picks no kind of chat must name one itself, included or pinned. Excluded chats
  // don't count.
  if (!picksKind && folder.included_chat_ids.length + folder.pinned_chat_ids.length === 0) {
    refuse(400, "Folder must contain at least 1 chat");
  }
}

/** Where chats stand: pinned, archived, in folders. */
export const chatPositionRequests = {
  ...local({
    getChatFolder: (account, { chat_folder_id }) =>
      account.world.chats.folders.get(chat_folder_id) ?? refuse(404, "Not Found"),
  }),

  ...server({
    toggleChatIsPinned(account, { chat_list, chat_id, is_pinned }) {
      const { chats } = account.world;
      const chat = chats.get(chat_id);
      const key = keyOfList(chat_list);
      if (!chats.isIn(chat, key)) refuse(400, "Chat not in the list");
      // Must come before the limit is checked: pinning a chat again that is already pinned
      // succeeds even when the list is full.
      if (is_pinned === chat.pinned.has(key)) return ok;
      const pinned = chats.sorted(key).filter((other) => other.pinned.has(key));
      if (is_pinned && pinned.length >= pinLimit(account, key)) {
        refuse(400, "The maximum number of pinned chats exceeded");
      }
      // The new pin gets a number one above that of the first pinned chat: 8 if that one has 7,
      // and 1 if nothing is pinned.
      if (is_pinned) chat.pinned.set(key, (pinned[0]?.pinned.get(key) ?? 0) + 1);
      else chat.pinned.delete(key);
      chats.settle(chat);
      return ok;
    },

    addChatToList(account, { chat_id, chat_list }) {
      const { chats } = account.world;
      const chat = chats.get(chat_id);
      const key = keyOfList(chat_list);
      // These two lists are reached by moving the chat; adding to a folder below leaves it in the
      // list it was in.
      if (key === "main" || key === "archive") {
        chats.move(chat, key);
        return ok;
      }
      // The key "folder:3" gives 3.
      const id = Number(key.slice("folder:".length));
      const folder = chats.folders.get(id) ?? refuse(400, "Chat list not found");
      // Filtering before appending keeps the chat from standing there twice; a chat already
      // included goes to the end. It also leaves the excluded ones, so that the folder doesn't
      // name it on both sides.
      chats.setFolder(id, {
        ...folder,
        included_chat_ids: [...folder.included_chat_ids.filter((other) => other !== chat_id), chat_id],
        excluded_chat_ids: folder.excluded_chat_ids.filter((other) => other !== chat_id),
      });
      return ok;
    },

    createChatFolder(account, { folder }) {
      const { chats } = account.world;
      if (!folder) return refuse(400, "Chat folder must be non-empty");
      const created = asStored<td.chatFolder>(folder);
      checkFolder(created);
      const limit = account.settings.get("chat_folder_count_max");
      // The limit holds only if the setting is an integer; with a limit of 10, the eleventh folder
      // is refused.
      if (limit?.["@type"] === "optionValueInteger" && chats.folders.size >= Number(limit.value)) {
        refuse(400, "The maximum number of chat folders exceeded");
      }
      const id = folderId(account);
      chats.setFolder(id, created);
      account.emit(chats.foldersUpdate());
      return chats.folderInfo(id);
    },

    editChatFolder(account, { chat_folder_id, folder }) {
      const { chats } = account.world;
      if (!folder || !chats.folders.has(chat_folder_id)) return refuse(400, "Chat folder not found");
      const changed = asStored<td.chatFolder>(folder);
      checkFolder(changed);
      chats.setFolder(chat_folder_id, changed);
      account.emit(chats.foldersUpdate());
      return chats.folderInfo(chat_folder_id);
    },

    deleteChatFolder(account, { chat_folder_id, leave_chat_ids }) {
      const { chats } = account.world;
      // Deleting a folder that isn't there counts as done, and no update is emitted.
      if (!chats.folders.has(chat_folder_id)) return ok;
      chats.setFolder(chat_folder_id, null);
      // The chats to leave are taken out of their list after the folder itself is gone.
      for (const id of leave_chat_ids) chats.move(chats.get(id), null);
      account.emit(chats.foldersUpdate());
      return ok;
    },

    // An unknown id refuses the whole request before the order is touched. The set keeps the first
    // place of each id: naming 4 when the order is 2, 3, 4 gives 4, 2, 3.
    reorderChatFolders(account, { chat_folder_ids, main_chat_list_position }) {
      const { chats } = account.world;
      if (chat_folder_ids.some((id) => !chats.folders.has(id))) refuse(400, "Chat folder not found");
      // Folders that aren't named keep their order behind the others.
      chats.folderOrder = [...new Set([...chat_folder_ids, ...chats.folderOrder])];
      chats.mainListPosition = main_chat_list_position;
      account.emit(chats.foldersUpdate());
      return ok;
    },
  }),
};
