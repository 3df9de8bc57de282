import type * as td from "../../protocol/generated/td.ts";
import { refuse } from "../core/requests.ts";
import { type Chat, secretChatId, supergroupChatId } from "./Chat.ts";
import { keyOfList, type ListKey, listOfKey, matchesFolder, orderIn, UnreadTally } from "./ChatLists.ts";
import { isAdministrator, isThere } from "./members.ts";
import type { Users } from "./Users.ts";

type Scope = td.NotificationSettingsScope["@type"];

/** Chats with the same order stand by id. */
interface ListPosition {
  readonly order: bigint;
  readonly id: number;
}
const isBelow = (one: ListPosition, other: ListPosition) =>
  one.order < other.order || (one.order === other.order && one.id < other.id);
const positionIn = (chat: Chat, key: ListKey): ListPosition => ({ order: orderIn(chat, key), id: chat.id });
const end: ListPosition = { order: 0n, id: Number.NEGATIVE_INFINITY };

interface List {
  readonly tally: UnreadTally;
  /** Chats with at least this order were loaded; undefined before the first `loadChats`. */
  loadedDownTo?: ListPosition;
  /** The counts that were told last, by the kind of their update. */
  readonly toldCounts: Map<string, string>;
}

/** The chats of an account, their order in the lists, and what the program was told of them. */
export class Chats {
  private readonly byId = new Map<number, Chat>();
  private readonly lists = new Map<ListKey, List>();
  /** Positions as last sent, by chat. */
  private readonly announced = new Map<number, readonly td.chatPosition[]>();
  readonly supergroups = new Map<number, td.supergroup>();
  readonly basicGroups = new Map<number, td.basicGroup>();
  readonly secretChats = new Map<number, td.secretChat>();
  readonly folders = new Map<number, td.chatFolder>();
  /** The settings that chats of a kind share. */
  readonly scopes = new Map<Scope, td.scopeNotificationSettings>();
  folderOrder: number[] = [];
  mainListPosition = 0;
  /** Kept until a chat changes, since a long list is loaded in many steps. */
  private readonly sortedLists = new Map<ListKey, readonly Chat[]>();
  private readonly announcedGroups = new Set<string>();

  constructor(
    private readonly users: Users,
    private readonly emit: (update: td.Update) => void,
  ) {
    this.list("main");
    this.list("archive");
  }

  get all(): Iterable<Chat> {
    return this.byId.values();
  }

  add(chat: Chat): Chat {
    this.byId.set(chat.id, chat);
    this.settle(chat, { tellsCounts: false });
    return chat;
  }

  find(id: number): Chat | undefined {
    return this.byId.get(id);
  }

  get(id: number): Chat {
    return this.byId.get(id) ?? refuse(400, "Chat not found");
  }

  groupOf(chat: Chat): td.supergroup | undefined {
    const { type } = chat.record;
    return type["@type"] === "chatTypeSupergroup" ? this.supergroups.get(type.supergroup_id) : undefined;
  }

  /** The group of the old kind that a supergroup was. */
  predecessorOf(supergroupId: number): td.basicGroup | undefined {
    return [...this.basicGroups.values()].find((group) => group.upgraded_to_supergroup_id === supergroupId);
  }

  private kindOf(chat: Chat) {
    const { type } = chat.record;
    if (type["@type"] === "chatTypeBasicGroup") return "group";
    if (type["@type"] === "chatTypeSupergroup") return type.is_channel ? "channel" : "group";
    const user = this.users.get(type.user_id);
    if (user.type["@type"] === "userTypeBot") return "bot";
    return user.is_contact ? "contact" : "nonContact";
  }

  private isMuted(chat: Chat): boolean {
    const { use_default_mute_for, mute_for } = chat.record.notification_settings;
    if (!use_default_mute_for) return mute_for > 0;
    const kind = this.kindOf(chat);
    const of = kind === "channel" ? "Channel" : kind === "group" ? "Group" : "Private";
    return (this.scopes.get(`notificationSettingsScope${of}Chats`)?.mute_for ?? 0) > 0;
  }

  changeScope(scope: Scope, settings: td.scopeNotificationSettings): void {
    this.scopes.set(scope, settings);
    this.emit({
      "@type": "updateScopeNotificationSettings",
      scope: { "@type": scope },
      notification_settings: settings,
    });
    for (const chat of this.byId.values()) this.settle(chat, { tellsCounts: false });
    this.sendAllCounts();
  }

  private list(key: ListKey): List {
    let list = this.lists.get(key);
    if (!list) {
      list = { tally: new UnreadTally(), toldCounts: new Map() };
      this.lists.set(key, list);
    }
    return list;
  }

  checkList(key: ListKey): void {
    if (key.startsWith("folder:") && !this.folderOf(key)) refuse(400, "Chat list not found");
  }

  private folderOf(key: ListKey): td.chatFolder | undefined {
    return this.folders.get(Number(key.slice("folder:".length)));
  }

  isIn(chat: Chat, key: ListKey): boolean {
    if (chat.home === null || orderIn(chat, key) === 0n) return false;
    if (key === "main" || key === "archive") return chat.home === key;
    const folder = this.folderOf(key);
    return folder !== undefined && matchesFolder(chat, folder, this.kindOf(chat), this.isMuted(chat));
  }

  sorted(key: ListKey): readonly Chat[] {
    let sorted = this.sortedLists.get(key);
    if (!sorted) {
      sorted = this.sort(key);
      this.sortedLists.set(key, sorted);
    }
    return sorted;
  }

  private sort(key: ListKey): Chat[] {
    return [...this.byId.values()]
      .filter((chat) => this.isIn(chat, key))
      .map((chat) => ({ chat, order: orderIn(chat, key) }))
      .sort((a, b) => (a.order === b.order ? b.chat.id - a.chat.id : a.order < b.order ? 1 : -1))
      .map(({ chat }) => chat);
  }

  /** The last place in a list that the program was shown; a folder is part of what was loaded of the lists behind it. */
  private shownDownTo(key: ListKey): ListPosition | undefined {
    const { loadedDownTo: own } = this.list(key);
    const folder = this.folderOf(key);
    const main = this.list("main").loadedDownTo;
    const archive = folder?.exclude_archived ? end : this.list("archive").loadedDownTo;
    if (!folder || !main || !archive) return own;
    const shared = isBelow(main, archive) ? archive : main;
    return own && isBelow(own, shared) ? own : shared;
  }

  /** How many chats of a list, from its top, the program was shown. */
  private shownCount(key: ListKey): number {
    const lowest = this.shownDownTo(key);
    if (!lowest) return 0;
    const sorted = this.sorted(key);
    let low = 0;
    let high = sorted.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if (isBelow(positionIn(sorted[middle] as Chat, key), lowest)) high = middle;
      else low = middle + 1;
    }
    return low;
  }

  /** Shows the next chats of a list to the program; false when there were none left. */
  load(key: ListKey, limit: number): boolean {
    const list = this.list(key);
    const sorted = this.sorted(key);
    const start = this.shownCount(key);
    const next = sorted.slice(start, start + limit);
    const isFirst = list.loadedDownTo === undefined;
    const last = next.at(-1);
    for (const chat of next) this.announce(chat.id);
    list.loadedDownTo = last && start + next.length < sorted.length ? positionIn(last, key) : end;
    for (const chat of next) this.settle(chat, { tellsCounts: false });
    if (isFirst || list.loadedDownTo === end) this.sendAllCounts();
    return next.length > 0;
  }

  /** Loads until the first `count` chats are known to the program. */
  loadAtLeast(key: ListKey, count: number): void {
    const missing = count - this.shownCount(key);
    if (missing > 0) this.load(key, missing);
  }

  positions(chat: Chat): td.chatPosition[] {
    const result: td.chatPosition[] = [];
    for (const key of this.lists.keys()) {
      const lowest = this.shownDownTo(key);
      if (!lowest || !this.isIn(chat, key) || isBelow(positionIn(chat, key), lowest)) continue;
      result.push({
        "@type": "chatPosition",
        list: listOfKey(key),
        order: orderIn(chat, key).toString(),
        is_pinned: chat.pinned.has(key),
      });
    }
    return result;
  }

  /** The chat as TDLib would describe it now. */
  object(chat: Chat): td.chat {
    return {
      ...chat.record,
      view_as_topics: this.isForum(chat),
      draft_message: this.toldDraft(chat),
      last_message: chat.messages.newest,
      positions: this.positions(chat),
      chat_lists: [...this.lists.keys()].filter((key) => this.isIn(chat, key)).map(listOfKey),
    };
  }

  announce(id: number): void {
    const chat = this.byId.get(id);
    if (!chat || this.announced.has(id)) return;
    this.announced.set(id, []);
    const { last_message: _, ...bare } = this.object(chat);
    this.emit({ "@type": "updateNewChat", chat: { ...bare, positions: [], chat_lists: [] } });
    for (const key of this.keysInTurn)
      if (this.isIn(chat, key))
        this.emit({ "@type": "updateChatAddedToList", chat_id: id, chat_list: listOfKey(key) });
    if (chat.messages.newest) this.sendLastMessage(chat);
  }

  announceGroup(kind: "basicGroup" | "supergroup" | "secretChat", id: number): void {
    const key = `${kind}:${id}`;
    if (this.announcedGroups.has(key)) return;
    const update = this.groupUpdate(kind, id);
    if (!update) return;
    this.announcedGroups.add(key);
    this.emit(update);
  }

  private groupUpdate(kind: string, id: number): td.Update | undefined {
    const basic_group = kind === "basicGroup" ? this.basicGroups.get(id) : undefined;
    if (basic_group) return { "@type": "updateBasicGroup", basic_group };
    const supergroup = kind === "supergroup" ? this.supergroups.get(id) : undefined;
    if (supergroup) return { "@type": "updateSupergroup", supergroup };
    const secret_chat = kind === "secretChat" ? this.secretChats.get(id) : undefined;
    return secret_chat && { "@type": "updateSecretChat", secret_chat };
  }

  changeSupergroup(id: number, change: Partial<td.supergroup>): void {
    const old = this.supergroups.get(id) ?? refuse(400, "Supergroup not found");
    const supergroup = { ...old, ...change };
    this.keepTellingDraft(supergroupChatId(id), () => this.supergroups.set(id, supergroup));
    if (this.announcedGroups.has(`supergroup:${id}`)) this.emit({ "@type": "updateSupergroup", supergroup });
  }

  changeBasicGroup(id: number, change: Partial<td.basicGroup>): void {
    const old = this.basicGroups.get(id) ?? refuse(400, "Group not found");
    const basic_group = { ...old, ...change };
    this.keepTellingDraft(-id, () => this.basicGroups.set(id, basic_group));
    if (this.announcedGroups.has(`basicGroup:${id}`)) this.emit({ "@type": "updateBasicGroup", basic_group });
  }

  changeSecretChat(id: number, change: Partial<td.secretChat>): void {
    const old = this.secretChats.get(id) ?? refuse(400, "Secret chat not found");
    const secret_chat = { ...old, ...change };
    this.keepTellingDraft(secretChatId(id), () => this.secretChats.set(id, secret_chat));
    if (this.announcedGroups.has(`secretChat:${id}`)) this.emit({ "@type": "updateSecretChat", secret_chat });
  }

  /**
   * Changes the chat's record. What follows from it for the lists is told first, as TDLib does: how much is unread there,
   * and which of them hold the chat. Then comes the `update` for the change itself.
   */
  change(chat: Chat, change: Partial<td.chat>, update?: td.Update): void {
    chat.record = { ...chat.record, ...change };
    this.settle(chat);
    if (update && this.announced.has(chat.id)) this.emit(update);
  }

  lastMessageChanged(chat: Chat): void {
    this.settle(chat, { tellsPositions: false });
    if (this.announced.has(chat.id)) this.sendLastMessage(chat);
  }

  private sendLastMessage(chat: Chat): void {
    const positions = this.positions(chat);
    this.announced.set(chat.id, positions);
    this.emit({
      "@type": "updateChatLastMessage",
      chat_id: chat.id,
      last_message: chat.messages.newest,
      positions,
    });
  }

  draftChanged(chat: Chat, draft: td.draftMessage | undefined): void {
    chat.record = { ...chat.record, draft_message: draft };
    this.settle(chat, { tellsPositions: false });
    if (!this.isForum(chat)) this.tellDraft(chat);
  }

  private tellDraft(chat: Chat): void {
    this.announce(chat.id);
    const positions = this.positions(chat);
    this.announced.set(chat.id, positions);
    const draft_message = this.toldDraft(chat);
    this.emit({ "@type": "updateChatDraftMessage", chat_id: chat.id, draft_message, positions });
  }

  /** TDLib keeps the draft to itself where the user can't write, and that of a forum as a whole. */
  private toldDraft(chat: Chat): td.draftMessage | undefined {
    return this.isForum(chat) || !this.isWritable(chat) ? undefined : chat.record.draft_message;
  }

  private isForum(chat: Chat): boolean {
    return this.groupOf(chat)?.is_forum ?? false;
  }

  /** Who was only muted still counts as somebody who writes. */
  isWritable(chat: Chat): boolean {
    const { type } = chat.record;
    switch (type["@type"]) {
      case "chatTypePrivate":
        return this.users.get(type.user_id).type["@type"] !== "userTypeDeleted";
      case "chatTypeSecret":
        return this.secretChats.get(type.secret_chat_id)?.state["@type"] === "secretChatStateReady";
      case "chatTypeBasicGroup": {
        const group = this.basicGroups.get(type.basic_group_id);
        return group?.is_active === true && isThere(group.status);
      }
      case "chatTypeSupergroup": {
        const group = this.supergroups.get(type.supergroup_id);
        if (!group || group.is_channel) return isAdministrator(group?.status);
        return isThere(group.status) || !group.join_to_send_messages;
      }
    }
  }

  /** Whether the draft can be told may follow from a change, and TDLib tells that first. */
  private keepTellingDraft(chatId: number, change: () => void): void {
    const chat = this.byId.get(chatId);
    const before = chat && this.toldDraft(chat);
    change();
    if (chat && this.toldDraft(chat) !== before) this.tellDraft(chat);
  }

  /** The archive comes first and the main list last. */
  private get keysInTurn(): ListKey[] {
    return [...[...this.lists.keys()].filter((key) => key !== "main"), "main"];
  }

  /**
   * Tells list by list what is new: how much is unread there, whether the chat belongs to it, and its place. So one that
   * is archived is in both lists for a moment.
   */
  settle(chat: Chat, { tellsCounts = true, tellsPositions = true } = {}): void {
    this.sortedLists.clear();
    const isMuted = this.isMuted(chat);
    const told = this.announced.get(chat.id);
    const positions = this.positions(chat);
    for (const key of this.keysInTurn) {
      const { tally } = this.list(key);
      const wasIn = tally.has(chat);
      const isIn = this.isIn(chat, key);
      tally.set(chat, isIn, isMuted);
      if (tellsCounts && this.isCounted(key)) this.sendCounts(key);
      if (!told) continue;
      const type = isIn ? "updateChatAddedToList" : "updateChatRemovedFromList";
      if (isIn !== wasIn) this.emit({ "@type": type, chat_id: chat.id, chat_list: listOfKey(key) });
      if (tellsPositions) this.sendPosition(chat.id, positionOf(told, key), positionOf(positions, key));
    }
    if (told && tellsPositions) this.announced.set(chat.id, positions);
  }

  /** A lost place has the order 0. */
  private sendPosition(chat_id: number, old?: td.chatPosition, now?: td.chatPosition): void {
    const position = now ?? (old && { ...old, order: "0", is_pinned: false });
    if (!position || (old?.order === position.order && old.is_pinned === position.is_pinned)) return;
    this.emit({ "@type": "updateChatPosition", chat_id, position });
  }

  move(chat: Chat, home: "main" | "archive" | null): void {
    if (chat.home === home) return;
    const isBack = chat.home === null;
    if (chat.home) chat.pinned.delete(chat.home);
    chat.home = home;
    this.settle(chat);
    if (isBack) this.lastMessageChanged(chat);
  }

  setFolder(id: number, folder: td.chatFolder | null): void {
    const key: ListKey = `folder:${id}`;
    if (folder) {
      this.folders.set(id, folder);
      this.list(key);
      if (!this.folderOrder.includes(id)) this.folderOrder.push(id);
    } else {
      this.folders.delete(id);
      this.folderOrder = this.folderOrder.filter((other) => other !== id);
    }
    for (const chat of this.byId.values()) {
      const rank = folder ? folder.pinned_chat_ids.length - folder.pinned_chat_ids.indexOf(chat.id) : 0;
      if (folder?.pinned_chat_ids.includes(chat.id)) chat.pinned.set(key, rank);
      else chat.pinned.delete(key);
      this.settle(chat, { tellsCounts: false });
    }
    if (!folder) this.lists.delete(key);
    else if (this.isCounted(key)) this.sendCounts(key);
  }

  foldersUpdate(): td.updateChatFolders {
    return {
      "@type": "updateChatFolders",
      chat_folders: this.folderOrder.map((id) => this.folderInfo(id)),
      main_chat_list_position: this.mainListPosition,
      are_tags_enabled: false,
    };
  }

  folderInfo(id: number): td.chatFolderInfo {
    const folder = this.folders.get(id) ?? refuse(400, "Chat folder not found");
    return {
      "@type": "chatFolderInfo",
      id,
      name: folder.name,
      icon: folder.icon ?? { "@type": "chatFolderIcon", name: "Custom" },
      color_id: folder.color_id,
      is_shareable: folder.is_shareable,
      has_my_invite_links: false,
    };
  }

  /** TDLib knows what is unread in a folder only once it has loaded all chats that may be in there. */
  private isCounted(key: ListKey): boolean {
    if (key === "main" || key === "archive") return this.list(key).loadedDownTo !== undefined;
    const folder = this.folderOf(key);
    const isWhole = (home: ListKey) => this.list(home).loadedDownTo === end;
    return isWhole("main") && (folder?.exclude_archived || isWhole("archive"));
  }

  private sendAllCounts(): void {
    for (const key of this.lists.keys()) if (this.isCounted(key)) this.sendCounts(key);
  }

  private sendCounts(key: ListKey): void {
    const { tally, toldCounts } = this.list(key);
    for (const update of tally.updates(key)) {
      const text = JSON.stringify(update);
      if (text === toldCounts.get(update["@type"])) continue;
      toldCounts.set(update["@type"], text);
      this.emit(update);
    }
  }

  forgetTold(): void {
    this.announced.clear();
    this.announcedGroups.clear();
    for (const list of this.lists.values()) {
      list.loadedDownTo = undefined;
      list.toldCounts.clear();
    }
  }
}

const positionOf = (positions: readonly td.chatPosition[], key: ListKey) =>
  positions.find(({ list }) => keyOfList(list) === key);
