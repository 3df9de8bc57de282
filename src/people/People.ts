import type {
  BlockList,
  Chat,
  ChatType,
  chatPermissions,
  chatPhotoInfo,
  MessageContent,
  SecretChatState,
  userFullInfo,
} from "../../protocol/generated/td.ts";
import { Broadcast, type BroadcastView } from "../base/Broadcast.ts";
import type { Disposable } from "../base/Disposable.ts";
import { Listeners } from "../base/Listeners.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { telegramText } from "../l10n/telegramText.ts";
import { TDParse } from "../records/TDParse.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import { handle, type TdHandlers } from "../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../tdlib/TdUpdate.ts";
import { type Group, type GroupInfo, isAdministrator, isJoinedMemberStatus } from "./Group.ts";
import { type Party, type Person, parsePerson } from "./Person.ts";

/**
 * "look": name, picture and marks; "status": when a user was last there; "group": who belongs to it and how many; "rights":
 * what may be written there.
 */
export interface PeopleChange {
  /** A user's id, or a chat's when below 0. */
  readonly id: number;
  readonly what: "look" | "status" | "group" | "info" | "rights";
}

interface KnownChat {
  readonly type: ChatType;
  readonly party: Party;
  /** What everybody may do there who is no administrator. */
  readonly permissions?: chatPermissions;
  /** The user has blocked the other side. */
  readonly isBlocked?: boolean;
}

/**
 * Whom an account knows: users, groups and channels, with their pictures, statuses and member counts. TDLib tells
 * of each before it first mentions it and then of every change, so nothing here has to be asked for, apart from
 * the full infos. Users go by their id, groups and channels by that of their chat.
 */
export class People {
  private readonly people = new Map<number, Person>();
  private readonly chats = new Map<number, KnownChat>();
  private readonly groups = new Map<string, Group>();
  private readonly chatOfGroup = new Map<string, number>();
  /** They go by the names of their users. */
  private readonly untitled = new Set<number>();
  private readonly memberCounts = new Map<string, number>();
  private readonly userInfos = new Map<number, userFullInfo>();
  private readonly groupInfos = new Map<string, GroupInfo>();
  private readonly secretChats = new Map<number, SecretChatState>();
  /** When the user may write again in groups with slow mode, by Telegram's clock. */
  private readonly slowUntil = new Map<string, number>();
  private readonly changed = new Broadcast<PeopleChange>();
  private readonly renames = new Broadcast<number>();
  private readonly watchers = new Map<number, Listeners<PeopleChange>>();
  private ownId = 0;

  constructor(private readonly td: Pick<TdAccount, "ask" | "clock" | "query" | "updates">) {
    td.updates.listen((update) => handle(this.handlers, update));
  }

  /** The signed-in user; undefined while it isn't known. */
  get me(): Person | undefined {
    return this.people.get(this.ownId);
  }

  /** 0 while it isn't known. */
  get myId(): number {
    return this.ownId;
  }

  person(userId: number): Person | undefined {
    return this.people.get(userId);
  }

  /** A user, or a chat when the id is below 0. */
  party(id: number): Party | undefined {
    return this.people.get(id) ?? this.chats.get(id)?.party;
  }

  /** Never empty: somebody of whom TDLib never told goes by their number. */
  nameOf(id: number): string {
    const name = this.party(id)?.name;
    if (name) return name;
    return id > 0
      ? AppStrings.t("chatUserFallbackName", { value1: id })
      : telegramText("chatInfoGroupMembers");
  }

  /** A chat as its own title and picture show it: a private one has those of its user. */
  chat(chatId: number): Party | undefined {
    return this.chats.get(chatId)?.party;
  }

  /** The group or channel behind a chat. */
  group(chatId: number): Group | undefined {
    return this.groups.get(this.keyOf(chatId));
  }

  /** Where a small group goes on since it became a large one; every other chat is its own. */
  presentChat(chatId: number): number {
    const group = this.group(chatId);
    if (group?.["@type"] !== "basicGroup") return chatId;
    return this.chatOfGroup.get(`supergroup ${group.upgraded_to_supergroup_id}`) ?? chatId;
  }

  isChannel(chatId: number): boolean {
    const group = this.group(chatId);
    return group?.["@type"] === "supergroup" && group.is_channel;
  }

  /** 0 when it isn't known. */
  memberCount(chatId: number): number {
    return this.memberCounts.get(this.keyOf(chatId)) ?? 0;
  }

  /** Whether the user belongs to the chat's group or channel; so does everybody to a chat that is neither. */
  isJoined(chatId: number): boolean {
    return isJoinedMemberStatus(this.group(chatId)?.status);
  }

  /** What everybody may do in a chat who is no administrator; undefined while it isn't known. */
  permissions(chatId: number): chatPermissions | undefined {
    return this.chats.get(chatId)?.permissions;
  }

  /** Whether the user has blocked the other side of a private chat. */
  isBlocked(chatId: number): boolean {
    return this.chats.get(chatId)?.isBlocked ?? false;
  }

  /** Undefined for other chats. */
  secretChatState(chatId: number): SecretChatState | undefined {
    const type = this.chats.get(chatId)?.type;
    return type?.["@type"] === "chatTypeSecret" ? this.secretChats.get(type.secret_chat_id) : undefined;
  }

  /** Whether the user has to wait between two messages. */
  isSlowed(chatId: number): boolean {
    const group = this.group(chatId);
    return group?.["@type"] === "supergroup" && group.is_slow_mode_enabled && !isAdministrator(group.status);
  }

  /** When they may write again, in seconds by Telegram's clock; 0 for at any time. */
  slowModeEnd(chatId: number): number {
    return this.isSlowed(chatId) ? (this.slowUntil.get(this.keyOf(chatId)) ?? 0) : 0;
  }

  /** What a profile shows, as last told; `loadUserInfo` asks for it. */
  userInfo(userId: number): userFullInfo | undefined {
    return this.userInfos.get(userId);
  }

  groupInfo(chatId: number): GroupInfo | undefined {
    return this.groupInfos.get(this.keyOf(chatId));
  }

  /** As Telegram has it now; fails when that refuses. From then on every change is told. */
  async loadUserInfo(userId: number): Promise<userFullInfo> {
    const info = await this.td.query({ "@type": "getUserFullInfo", user_id: userId });
    this.setUserInfo(userId, info);
    return info;
  }

  /** The same for a group or channel; undefined when it can't be had. */
  async loadGroupInfo(chatId: number): Promise<GroupInfo | undefined> {
    const type = this.chats.get(chatId)?.type;
    const info = await this.askGroupInfo(type);
    if (type && info) this.setGroupInfo(groupKey(type), info);
    return info;
  }

  /** Every change. There are many: views rather `watch` whom they show. */
  get changes(): BroadcastView<PeopleChange> {
    return this.changed;
  }

  /** The ids of users who go by another name now: what is sorted or searched by names may be in another order then. */
  get renamed(): BroadcastView<number> {
    return this.renames;
  }

  /** Tells when others may belong to a group or channel. Telegram says how many there are, and seldom who. */
  watchMembers(chatId: number, listener: () => void): Disposable {
    return this.watch(chatId, ({ what }) => {
      if (what === "group" || what === "info") listener();
    });
  }

  /** Tells of the changes of one user or chat. */
  watch(id: number, listener: (change: PeopleChange) => void): Disposable {
    const listeners = this.watchers.get(id) ?? new Listeners<PeopleChange>();
    this.watchers.set(id, listeners);
    const subscription = listeners.add(listener);
    return {
      dispose: () => {
        subscription.dispose();
        if (listeners.isEmpty && this.watchers.get(id) === listeners) this.watchers.delete(id);
      },
    };
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateOption: ({ name, value }) => {
      if (name !== "my_id" || value["@type"] !== "optionValueInteger") return;
      this.ownId = Number(value.value);
      this.tell(this.ownId, "look");
    },
    updateUser: ({ user }) => {
      const person = parsePerson(user);
      const before = this.people.get(person.id);
      this.people.set(person.id, person);
      this.tell(person.id, "look");
      if (before && (before.name !== person.name || before.username !== person.username))
        this.renames.add(person.id);
      // A chat may lose its title before its user is told to be gone.
      for (const id of this.untitled) {
        const { type } = this.chats.get(id)!;
        if ("user_id" in type && type.user_id === person.id)
          this.changeChat(id, { name: this.titleOf(id, type, "") });
      }
    },
    updateUserStatus: ({ user_id, status }) => {
      const person = this.people.get(user_id);
      if (!person) return;
      const user = { ...person.user, status };
      this.people.set(user_id, { ...person, isOnline: TDParse.isUserOnline(user), user });
      this.tell(user_id, "status");
    },
    updateUserFullInfo: ({ user_id, user_full_info }) => this.setUserInfo(user_id, user_full_info),

    updateNewChat: ({ chat }) => this.addChat(chat),
    updateChatTitle: ({ chat_id, title }) => {
      const type = this.chats.get(chat_id)?.type;
      if (type) this.changeChat(chat_id, { name: this.titleOf(chat_id, type, title) });
    },
    updateChatPhoto: ({ chat_id, photo }) => this.changeChat(chat_id, { photo: photoOf(photo) }),
    updateChatPermissions: ({ chat_id, permissions }) => this.changeRights(chat_id, { permissions }),
    updateChatBlockList: ({ chat_id, block_list }) =>
      this.changeRights(chat_id, { isBlocked: isOfAll(block_list) }),
    updateSecretChat: ({ secret_chat: { id, state } }) => {
      this.secretChats.set(id, state);
      for (const [chatId, { type }] of this.chats)
        if (type["@type"] === "chatTypeSecret" && type.secret_chat_id === id) this.tell(chatId, "rights");
    },

    // When one comes as another goes, nothing else tells of it.
    updateNewMessage: ({ message }) => {
      if (membersChange.has(message.content["@type"])) this.tell(message.chat_id, "group");
    },
    updateBasicGroup: ({ basic_group }) => this.setGroup(`basicGroup ${basic_group.id}`, basic_group),
    updateSupergroup: ({ supergroup }) => this.setGroup(`supergroup ${supergroup.id}`, supergroup),
    updateBasicGroupFullInfo: ({ basic_group_id, basic_group_full_info }) =>
      this.setGroupInfo(`basicGroup ${basic_group_id}`, basic_group_full_info),
    updateSupergroupFullInfo: ({ supergroup_id, supergroup_full_info }) =>
      this.setGroupInfo(`supergroup ${supergroup_id}`, supergroup_full_info),
  };

  private addChat({ id, type, title, photo, permissions, block_list }: Chat): void {
    const marks = { isPremium: false, accentColorId: -1, emojiStatusId: 0n };
    this.chats.set(id, {
      type,
      party: { id, name: this.titleOf(id, type, title), photo: photoOf(photo), ...marks },
      permissions,
      isBlocked: isOfAll(block_list),
    });
    const key = groupKey(type);
    if (key) this.chatOfGroup.set(key, id);
    this.tell(id, "look");
  }

  /** Telegram gives the chat of a deleted account no title, and people can choose one that nobody sees. */
  private titleOf(chatId: number, type: ChatType, title: string): string {
    const name = TDParse.plainName(title);
    if (name) this.untitled.delete(chatId);
    else this.untitled.add(chatId);
    const user = "user_id" in type ? this.people.get(type.user_id) : undefined;
    return name || user?.name || "—";
  }

  private changeChat(chatId: number, change: Partial<Party>): void {
    const chat = this.chats.get(chatId);
    if (!chat) return;
    this.chats.set(chatId, { ...chat, party: { ...chat.party, ...change } });
    this.tell(chatId, "look");
  }

  private changeRights(chatId: number, change: Pick<KnownChat, "isBlocked" | "permissions">): void {
    const chat = this.chats.get(chatId);
    if (!chat) return;
    this.chats.set(chatId, { ...chat, ...change });
    this.tell(chatId, "rights");
  }

  private setGroup(key: string, group: Group): void {
    this.groups.set(key, group);
    this.countMembers(key, group.member_count);
    this.tell(this.chatOfGroup.get(key), "group");
  }

  private setUserInfo(userId: number, info: userFullInfo): void {
    this.userInfos.set(userId, info);
    this.tell(userId, "info");
  }

  private setGroupInfo(key: string, info: GroupInfo): void {
    this.groupInfos.set(key, info);
    if (info["@type"] === "supergroupFullInfo") {
      this.countMembers(key, info.member_count);
      const wait = info.slow_mode_delay_expires_in;
      this.slowUntil.set(key, wait > 0 ? this.td.clock.now + Math.ceil(wait) : 0);
    }
    this.tell(this.chatOfGroup.get(key), "info");
  }

  /** Groups and their infos both tell it, and the later is right; 0 means that TDLib doesn't know. */
  private countMembers(key: string, count: number): void {
    if (count > 0) this.memberCounts.set(key, count);
  }

  private askGroupInfo(type: ChatType | undefined): Promise<GroupInfo | undefined> {
    switch (type?.["@type"]) {
      case "chatTypeBasicGroup":
        return this.td.ask({ "@type": "getBasicGroupFullInfo", basic_group_id: type.basic_group_id });
      case "chatTypeSupergroup":
        return this.td.ask({ "@type": "getSupergroupFullInfo", supergroup_id: type.supergroup_id });
      default:
        return Promise.resolve(undefined);
    }
  }

  private keyOf(chatId: number): string {
    const type = this.chats.get(chatId)?.type;
    return type ? groupKey(type) : "";
  }

  private tell(id: number | undefined, what: PeopleChange["what"]): void {
    if (id === undefined) return;
    const change = { id, what };
    this.changed.add(change);
    this.watchers.get(id)?.tell(change);
  }
}

/** What a group's own messages tell of who belongs to it. */
const membersChange: ReadonlySet<MessageContent["@type"]> = new Set([
  "messageChatAddMembers",
  "messageChatDeleteMember",
  "messageChatJoinByLink",
  "messageChatJoinByRequest",
]);

/** Who is only kept from seeing stories can be written to. */
const isOfAll = (list: BlockList | undefined) => list?.["@type"] === "blockListMain";

const photoOf = (photo: chatPhotoInfo | undefined) => TDParse.smallPhoto(photo);

/** Empty for a chat without a group. */
function groupKey(type: ChatType): string {
  if (type["@type"] === "chatTypeBasicGroup") return `basicGroup ${type.basic_group_id}`;
  return type["@type"] === "chatTypeSupergroup" ? `supergroup ${type.supergroup_id}` : "";
}
