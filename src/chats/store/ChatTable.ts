import type * as td from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { ownRights } from "../../people/ownRights.ts";
import type { People, PeopleChange } from "../../people/People.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { lastMessageText } from "../model/lastMessageText.ts";
import type { ChatListRef } from "./ChatListRef.ts";
import { compareByOrder, compareInMainList, type OrderedChat } from "./chatOrder.ts";
import { type Notice, NotificationRules } from "./NotificationRules.ts";
import { SortedChats } from "./SortedChats.ts";

interface Entry {
  row: ChatSummary;
  /** As TDLib tells it: the row without what the user chose a moment ago. */
  told: ChatSummary;
  chosen?: Partial<ChatSummary>;
  /** Whose details the row shows: its user, or who wrote last (a chat when negative); 0 for nobody. */
  partyId: number;
  /** Of the last message: what the row says of it depends on the language and on blocked words. */
  content: td.MessageContent | undefined;
  notifications: td.chatNotificationSettings | undefined;
  /** The user belongs to the group or channel behind it. */
  isJoined: boolean;
  /** Deleted here: it is out of sight until Telegram puts it into a list again. */
  isRemoved: boolean;
}

/** All chats that an account knows; what users and groups lend to their rows comes from `People`. */
export class ChatTable {
  private readonly entries = new Map<number, Entry>();
  private readonly chatsOfParty = new Map<number, Set<number>>();
  private readonly folderOrders = new Map<number, Map<number, bigint>>();
  /** By folder: what the user put there or took out, and Telegram doesn't know yet. */
  private readonly chosenMembers = new Map<number, Map<number, boolean>>();
  private readonly lists = new Map<ChatListRef, SortedChats>();
  private readonly notificationRules = new NotificationRules();

  constructor(
    private readonly people: People,
    private readonly unwanted: UnwantedMessages,
    /** A row, or its place in a list, isn't what it was. */
    private readonly onChange: () => void,
  ) {}

  get(chatId: number): ChatSummary | undefined {
    return this.entries.get(chatId)?.row;
  }

  noticeOf(chatId: number): Notice {
    const entry = this.entries.get(chatId);
    return this.notificationRules.noticeOf(entry?.row.kind ?? "unknown", entry?.notifications);
  }

  /** Whether chats like this one are; undefined when that isn't known. */
  isKindMuted(chatId: number): boolean | undefined {
    return this.notificationRules.isKindMuted(this.get(chatId)?.kind ?? "unknown");
  }

  /** The row as TDLib tells it, also while something else is chosen. */
  told(chatId: number): ChatSummary | undefined {
    return this.entries.get(chatId)?.told;
  }

  get savedMessages(): ChatSummary | undefined {
    for (const chatId of this.chatsOfParty.get(this.people.myId) ?? []) {
      const row = this.get(chatId);
      if (row?.isSavedMessages) return row;
    }
    return undefined;
  }

  list(ref: ChatListRef): readonly ChatSummary[] {
    let list = this.lists.get(ref);
    if (!list) {
      const find = (chatId: number) => this.orderedIn(ref, chatId);
      const known =
        typeof ref === "number"
          ? [...this.ordersIn(ref).keys(), ...this.chosenIn(ref).keys()]
          : this.entries.keys();
      list = new SortedChats(known, find, ref === "main" ? compareInMainList : compareByOrder);
      this.lists.set(ref, list);
    }
    return list.rows;
  }

  /** Puts everything that changed since the last time into its place. */
  updateLists(): void {
    for (const list of this.lists.values()) list.update();
  }

  put(row: ChatSummary, { last_message, notification_settings: notifications }: td.chat): void {
    const { chatId } = row;
    const content = last_message?.content;
    const old = this.entries.get(chatId);
    this.moveTo(chatId, old?.partyId ?? 0, 0);
    const isJoined = this.people.isJoined(chatId);
    const isRemoved = old?.isRemoved ?? false;
    const chosen = old?.chosen;
    const entry = { row, told: row, chosen, content, notifications, partyId: 0, isJoined, isRemoved };
    this.entries.set(chatId, entry);
    this.setParty(entry, partyOf(row));
    this.change(chatId, {
      ...this.borrowed(entry),
      lastMessageText: this.preview(row, content),
      isMuted: this.notificationRules.isMuted(row.kind, notifications),
    });
    this.touch(chatId);
  }

  change(chatId: number, change: Partial<ChatSummary>): void {
    const entry = this.entries.get(chatId);
    if (!entry) return;
    entry.told = changed(entry.told, change);
    this.show(entry);
  }

  /** Shows this whatever TDLib tells, until the same fields are chosen to be undefined. */
  choose(chatId: number, choice: Partial<ChatSummary>): void {
    const entry = this.entries.get(chatId);
    if (!entry) return;
    const chosen = Object.entries({ ...entry.chosen, ...choice }).filter(([, value]) => value !== undefined);
    entry.chosen = chosen.length > 0 ? Object.fromEntries(chosen) : undefined;
    this.show(entry);
  }

  changeNotifications(chatId: number, settings: td.chatNotificationSettings): void {
    const entry = this.entries.get(chatId);
    if (!entry) return;
    entry.notifications = settings;
    this.applyMute(entry);
  }

  /** Many chats follow the setting for all of their kind. */
  changeScope(update: td.updateScopeNotificationSettings): void {
    this.notificationRules.apply(update);
    for (const entry of this.entries.values()) this.applyMute(entry);
  }

  changeLastMessage(
    chatId: number,
    content: td.MessageContent | undefined,
    change: Partial<ChatSummary>,
  ): void {
    const entry = this.entries.get(chatId);
    if (!entry) return;
    entry.content = content;
    const next = { ...entry.row, ...change };
    this.setParty(entry, partyOf(next));
    const lastSenderName = this.senderName(next, entry.partyId);
    this.change(chatId, { ...change, lastMessageText: this.preview(next, content), lastSenderName });
  }

  setFolderOrder(chatId: number, folderId: number, order: bigint): void {
    const orders = this.ordersIn(folderId);
    if ((orders.get(chatId) ?? 0n) === order) return;
    if (order > 0n) orders.set(chatId, order);
    else orders.delete(chatId);
    this.lists.get(folderId)?.touch(chatId);
    this.onChange();
  }

  /** Shows the chat in the folder, or not there, whatever TDLib tells; undefined leaves that to TDLib again. */
  chooseMember(chatId: number, folderId: number, isMember: boolean | undefined): void {
    const chosen = this.chosenIn(folderId);
    if (chosen.get(chatId) === isMember) return;
    if (isMember === undefined) chosen.delete(chatId);
    else chosen.set(chatId, isMember);
    this.lists.get(folderId)?.touch(chatId);
    this.onChange();
  }

  isInFolder(chatId: number, folderId: number): boolean {
    return this.ordersIn(folderId).has(chatId);
  }

  setRemoved(chatId: number, isRemoved: boolean): void {
    const entry = this.entries.get(chatId);
    if (!entry || entry.isRemoved === isRemoved) return;
    entry.isRemoved = isRemoved;
    this.touch(chatId);
  }

  follow({ id, what }: PeopleChange): void {
    const entry = this.entries.get(id);
    if (what === "look") {
      if (entry) this.borrow(entry);
      for (const chatId of this.chatsOfParty.get(id) ?? []) this.borrow(this.entries.get(chatId)!);
    } else if (what === "group" && entry) {
      this.change(id, { viewAsTopics: this.isForum(id), canPublish: this.canPublish(id) });
      const isJoined = this.people.isJoined(id);
      if (entry.isJoined === isJoined) return;
      entry.isJoined = isJoined;
      this.touch(id);
    }
  }

  /** The language or the user's blocked words are others now. */
  renewTexts(): void {
    for (const [chatId, { row, content, partyId }] of this.entries) {
      const lastSenderName = this.senderName(row, partyId);
      this.change(chatId, { lastMessageText: this.preview(row, content), lastSenderName });
    }
  }

  private show(entry: Entry): void {
    const row = entry.chosen ? changed(entry.told, entry.chosen) : entry.told;
    if (row === entry.row) return;
    entry.row = row;
    this.touch(row.chatId);
  }

  private touch(chatId: number): void {
    for (const list of this.lists.values()) list.touch(chatId);
    this.onChange();
  }

  private borrow(entry: Entry): void {
    this.change(entry.row.chatId, this.borrowed(entry));
  }

  private isForum(chatId: number): boolean {
    const group = this.people.group(chatId);
    return group?.["@type"] === "supergroup" && (group.is_forum ?? false);
  }

  private canPublish(chatId: number): boolean {
    const group = this.people.group(chatId);
    return group?.["@type"] === "supergroup" && group.is_channel && ownRights(group.status).canPost;
  }

  private setParty(entry: Entry, partyId: number): void {
    this.moveTo(entry.row.chatId, entry.partyId, partyId);
    entry.partyId = partyId;
  }

  private moveTo(chatId: number, before: number, after: number): void {
    if (before === after) return;
    const left = this.chatsOfParty.get(before);
    left?.delete(chatId);
    if (left?.size === 0) this.chatsOfParty.delete(before);
    if (after === 0) return;
    const joined = this.chatsOfParty.get(after) ?? new Set();
    this.chatsOfParty.set(after, joined.add(chatId));
  }

  private borrowed({ row, partyId }: Entry): Partial<ChatSummary> {
    const { name: title, photo } = this.people.chat(row.chatId) ?? { name: row.title, photo: row.photo };
    if (row.userId === undefined) {
      const viewAsTopics = row.viewAsTopics || this.isForum(row.chatId);
      const canPublish = this.canPublish(row.chatId);
      return { title, photo, lastSenderName: this.senderName(row, partyId), viewAsTopics, canPublish };
    }
    const isSavedMessages = row.kind !== "secret" && row.userId === this.people.myId;
    const person = this.people.person(row.userId);
    if (!person || isSavedMessages) return { title, photo, isSavedMessages };
    return {
      title,
      photo,
      isSavedMessages,
      kind: person.isBot ? "bot" : row.kind,
      peerIsBot: person.isBot,
      peerHasMainWebApp: person.hasMainWebApp,
      peerIsPremium: person.isPremium,
      peerAccentColorId: person.accentColorId,
      peerEmojiStatusId: person.emojiStatusId,
    };
  }

  private senderName(row: ChatSummary, partyId: number): string | undefined {
    if (row.userId !== undefined) return undefined;
    if (isOwnWordsInGroup(row)) return AppStrings.t("chatMeLabel");
    return this.people.party(partyId)?.name;
  }

  private applyMute({ row, notifications }: Entry): void {
    this.change(row.chatId, { isMuted: this.notificationRules.isMuted(row.kind, notifications) });
  }

  private preview({ kind, lastMessage }: ChatSummary, content: td.MessageContent | undefined): string {
    if (lastMessage && ChatMessage.isRemoval(lastMessage)) return AppStrings.t("tdMessageMemberRemoved");
    return lastMessageText(lastMessage, content, this.unwanted, kind === "channel");
  }

  private orderedIn(ref: ChatListRef, chatId: number): OrderedChat | undefined {
    const entry = this.entries.get(chatId);
    if (!entry) return undefined;
    const { row, isJoined, isRemoved } = entry;
    if (!row.isProxySponsored && (isRemoved || !isJoined)) return undefined;
    const order = this.orderIn(ref, row);
    return order > 0n ? { row, order } : undefined;
  }

  private orderIn(ref: ChatListRef, row: ChatSummary): bigint {
    if (typeof ref === "number") {
      const told = this.ordersIn(ref).get(row.chatId) ?? 0n;
      const isMember = this.chosenIn(ref).get(row.chatId) ?? told > 0n;
      return isMember ? told || row.mainOrder || row.archiveOrder : 0n;
    }
    return ref === "main" ? row.mainOrder : row.archiveOrder;
  }

  chosenIn(folderId: number): Map<number, boolean> {
    const chosen = this.chosenMembers.get(folderId) ?? new Map<number, boolean>();
    this.chosenMembers.set(folderId, chosen);
    return chosen;
  }

  private ordersIn(folderId: number): Map<number, bigint> {
    const orders = this.folderOrders.get(folderId) ?? new Map<number, bigint>();
    this.folderOrders.set(folderId, orders);
    return orders;
  }
}

/** A new record only when something differs: whoever shows the row draws it again for that. */
function changed(row: ChatSummary, change: Partial<ChatSummary>): ChatSummary {
  const names = Object.keys(change) as (keyof ChatSummary)[];
  return names.every((name) => Object.is(row[name], change[name])) ? row : { ...row, ...change };
}

function isOwnWordsInGroup(row: ChatSummary): boolean {
  return row.kind === "group" && (row.lastMessage?.isOutgoing ?? false);
}

/** A channel that writes as itself needs no name before its words. */
function partyOf(row: ChatSummary): number {
  if (row.userId !== undefined) return row.userId;
  const senderId = row.lastMessage?.senderId ?? 0;
  return isOwnWordsInGroup(row) || senderId === row.chatId ? 0 : senderId;
}
