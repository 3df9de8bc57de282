import type { Query, Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { JoinedCall } from "./JoinedCall.ts";
import { JoinedSecretChat } from "./JoinedSecretChat.ts";
import type { Person } from "./Person.ts";
import { profileFor } from "./profileFor.ts";
import { reactionUpdates } from "./reactionUpdates.ts";
import type { ServerChat } from "./ServerChat.ts";
import { isInside } from "./ServerMember.ts";
import { isBy, type ServerMessage } from "./ServerMessage.ts";
import { now } from "./time.ts";
import { peerOf } from "./tlPeer.ts";
import { tlStatus } from "./tlPeople.ts";

/** A chat as one of the others has it. */
interface FarSide {
  readonly account: TelegramAccount;
  readonly chat: ServerChat;
}

/**
 * Accounts whose users know each other: what one of them does, the others see. Each account has chats and messages of its
 * own, as at Telegram, where a private message has another number for each side.
 */
export class Neighbours {
  private readonly accounts: readonly TelegramAccount[];
  /** What is told to others is no deed of theirs. */
  private isTelling = false;
  readonly calls: JoinedCall[] = [];
  readonly secretChats: JoinedSecretChat[] = [];
  private readonly news = new Map<TelegramAccount, Written<"Update">[]>();

  constructor(...accounts: TelegramAccount[]) {
    this.accounts = accounts;
    const [{ files }] = accounts as [TelegramAccount];
    for (const account of accounts) {
      account.files = files;
      account.neighbours = this;
      for (const { me, people } of accounts)
        if (me !== account.me) account.addPerson({ ...people.get(me)!, isContact: true });
    }
    for (const account of accounts)
      for (const chat of account.allChats) if (chat.kind !== "user") this.farSides(account, chat);
  }

  /** A message is there, by whomever it is. */
  post(account: TelegramAccount, chat: ServerChat, message: ServerMessage): void {
    this.pass(account, chat, (far) => {
      if (isBlocked(account, far)) return [];
      const copy = copyIn(far.chat, message) ?? addCopy(far, chat, message);
      return [far.account.recordNew(far.chat, copy)];
    });
  }

  edit(account: TelegramAccount, chat: ServerChat, message: ServerMessage): void {
    this.pass(account, chat, (far) => {
      const copy = copyIn(far.chat, message);
      if (!copy) return [];
      const { text, entities, media, edited } = message;
      Object.assign(copy, { text, entities, media, edited });
      return [far.account.recordEdit(far.chat, copy)];
    });
  }

  remove(account: TelegramAccount, chat: ServerChat, messages: readonly ServerMessage[]): void {
    this.pass(account, chat, (far) => {
      const ids = idsIn(far.chat, messages);
      return ids.length > 0 ? [far.account.recordRemoval(far.chat, ids)] : [];
    });
  }

  pin(
    account: TelegramAccount,
    chat: ServerChat,
    ids: readonly number[],
    record: (far: TelegramAccount, chat: ServerChat, ids: readonly number[]) => Written<"Update">,
  ): void {
    const messages = chat.messages.filter(({ id }) => ids.includes(id));
    this.pass(account, chat, (far) => {
      const theirs = idsIn(far.chat, messages);
      return theirs.length > 0 ? [record(far.account, far.chat, theirs)] : [];
    });
  }

  react(account: TelegramAccount, chat: ServerChat, message: ServerMessage): void {
    this.pass(account, chat, (far) => {
      const copy = copyIn(far.chat, message);
      return copy ? reactionUpdates(far.account, far.chat, copy) : [];
    });
  }

  /** The user has read all up to this message. */
  read(account: TelegramAccount, chat: ServerChat): void {
    if (chat.isBroadcast) return;
    const seen = chat.messages.filter(({ id }) => id <= chat.readInbox);
    this.pass(account, chat, (far) => {
      const [max_id = 0] = idsIn(far.chat, seen).slice(-1);
      if (max_id <= far.chat.readOutbox) return [];
      far.chat.readOutbox = max_id;
      if (chat.kind === "channel")
        return [far.account.recordLoosely({ _: "updateReadChannelOutbox", channel_id: chat.id, max_id })];
      return [far.account.record(null, { _: "updateReadHistoryOutbox", peer: far.chat.peer, max_id })];
    });
  }

  /** The user has heard or seen what these messages hold. */
  open(account: TelegramAccount, chat: ServerChat, messages: readonly ServerMessage[]): void {
    this.pass(account, chat, (far) => {
      const copies = messages.flatMap((message) => {
        const copy = copyIn(far.chat, message);
        if (!copy || !isBy(copy, far.account.me)) return [];
        Object.assign(copy, { isOpened: true, media: message.media });
        return copy.id;
      });
      if (copies.length === 0) return [];
      return chat.kind === "channel"
        ? [{ _: "updateChannelReadMessagesContents", channel_id: chat.id, messages: copies }]
        : [far.account.record(null, { _: "updateReadMessagesContents", messages: copies })];
    });
  }

  type(account: TelegramAccount, chat: ServerChat, action: Read<"SendMessageAction">): void {
    const from_id = peerOf(account.me);
    this.pass(account, chat, (far) => {
      if (isBlocked(account, far)) return [];
      if (chat.kind === "user") return [{ _: "updateUserTyping", user_id: account.me, action }];
      if (chat.kind === "group") return [{ _: "updateChatUserTyping", chat_id: chat.id, from_id, action }];
      return [{ _: "updateChannelUserTyping", channel_id: chat.id, from_id, action }];
    });
  }

  /** The user calls one of the others; undefined if it is somebody else. */
  call(
    account: TelegramAccount,
    chat: ServerChat,
    query: Query<"phone.requestCall">,
  ): JoinedCall | undefined {
    const [far] = this.farSides(account, chat);
    if (!far) return undefined;
    const call = new JoinedCall(account, far.account, query);
    this.calls.push(call);
    return call;
  }

  /** The same for a secret chat. */
  startSecretChat(
    account: TelegramAccount,
    chat: ServerChat,
    { random_id, g_a }: Query<"messages.requestEncryption">,
  ): JoinedSecretChat | undefined {
    const [far] = this.farSides(account, chat);
    if (!far) return undefined;
    const secretChat = new JoinedSecretChat(account, far.account, random_id, g_a);
    this.secretChats.push(secretChat);
    return secretChat;
  }

  /** Everybody hears the same: of a vote, or how a group has changed. */
  tellAll(account: TelegramAccount, chat: ServerChat, ...updates: Written<"Update">[]): void {
    this.pass(account, chat, () => updates);
  }

  /** The user comes or goes. */
  showPresence(account: TelegramAccount): void {
    const { isOnline } = account.people.get(account.me)!;
    for (const other of this.accounts) {
      if (other === account || account.settings.blocked.includes(other.me)) continue;
      const person = Object.assign(other.people.get(account.me)!, { isOnline, lastSeen: now() });
      this.tell(other, [{ _: "updateUserStatus", user_id: account.me, status: tlStatus(person) }]);
    }
  }

  /** The user tells others something new of themselves, or less than before. */
  showProfile(account: TelegramAccount): void {
    for (const other of this.accounts) {
      if (other === account) continue;
      this.introduce(other, other.people.get(account.me)!);
      this.tell(other, [{ _: "updateUser", user_id: account.me }]);
    }
  }

  /** Somebody is there as they show themselves to the account's user. */
  introduce(account: TelegramAccount, person: Person): void {
    const theirs = this.accounts.find(({ me }) => me === person.id);
    if (theirs) Object.assign(person, profileFor(theirs, account));
  }

  private pass(
    account: TelegramAccount,
    chat: ServerChat,
    act: (far: FarSide) => readonly Written<"Update">[],
  ): void {
    if (this.isTelling) return;
    this.isTelling = true;
    for (const far of this.farSides(account, chat)) {
      const updates = far.account.outsideCall(() => act(far));
      // Who was just put out is told that, and nothing more.
      const wasInside = far.chat.isListed;
      if (far.chat.kind !== "user") far.chat.isListed = isInside(far.chat.own);
      if (wasInside || far.chat.isListed) this.tell(far.account, updates);
    }
    this.isTelling = false;
  }

  private farSides(account: TelegramAccount, chat: ServerChat): readonly FarSide[] {
    const others = this.accounts.filter((one) => one !== account);
    if (chat.kind === "user")
      return others
        .filter(({ me }) => me === chat.id)
        .map((one) => ({ account: one, chat: one.openChat("user", account.me) }));
    return others.map((one) => {
      const known = one.allChats.find(({ kind, id }) => kind === chat.kind && id === chat.id);
      const far = { account: one, chat: known ?? one.share(chat) };
      if (!known) for (const message of chat.messages) addCopy(far, chat, message);
      return far;
    });
  }

  /** What somebody does at once reaches others at once, such as an album. */
  private tell(account: TelegramAccount, updates: readonly Written<"Update">[]): void {
    const waiting = this.news.get(account);
    if (waiting) waiting.push(...updates);
    else {
      this.news.set(account, [...updates]);
      queueMicrotask(() => {
        const all = this.news.get(account)!;
        this.news.delete(account);
        account.outsideCall(() => account.tell(...all));
      });
    }
  }
}

/** Who is blocked isn't told so, and nobody hears them. */
const isBlocked = ({ me }: TelegramAccount, { account, chat }: FarSide): boolean =>
  chat.kind === "user" && account.settings.blocked.includes(me);

/** All copies of a message have their reactions in common. */
const copyIn = (chat: ServerChat, { reactions }: ServerMessage): ServerMessage | undefined =>
  chat.messages.find((one) => one.reactions === reactions);

const idsIn = (chat: ServerChat, messages: readonly ServerMessage[]): number[] =>
  messages.flatMap((message) => copyIn(chat, message)?.id ?? []);

/** Somebody is meant by their username, or by a link on their name. */
function names({ text, entities = [] }: ServerMessage, { me, people }: TelegramAccount): boolean {
  const username = people.get(me)?.username;
  return (
    entities.some((entity) => entity._ === "messageEntityMentionName" && entity.user_id === me) ||
    (username !== undefined && new RegExp(`@${username}\\b`, "i").test(text))
  );
}

/** Without telling anybody. */
function addCopy({ account, chat: there }: FarSide, here: ServerChat, message: ServerMessage): ServerMessage {
  const idThere = (id: number | undefined) => {
    const answered = id === undefined ? undefined : here.find(id);
    // What was deleted still has its number.
    return answered ? copyIn(there, answered)?.id : here.kind === "channel" ? id : undefined;
  };
  const { randomId, schedule, isOpened, readThread, copy, ...content } = message;
  const isChannel = there.kind === "channel";
  const own: ServerMessage = {
    ...content,
    id: isChannel ? message.id : account.nextMessageId(there),
    replyTo: idThere(message.replyTo),
    thread: idThere(message.thread),
  };
  const answered = there.find(own.replyTo ?? 0);
  const isAnswerToMe = answered !== undefined && isBy(answered, account.me);
  own.mentionsMe = there.kind !== "user" && (isAnswerToMe || names(message, account));
  if (isChannel) there.lastMessageId = message.id;
  there.messages.push(own);
  const topic = here.topics.get(message.id);
  if (topic) there.topics.set(topic.id, { ...topic, readInbox: 0, readOutbox: 0, draft: undefined });
  // The answers to a post's copy in the channel's group are its comments.
  const { linked } = there;
  if (linked && copy)
    own.copy = {
      chat: linked,
      message: copyIn(linked, copy.message) ?? addCopy({ account, chat: linked }, copy.chat, copy.message),
    };
  const post = linked?.isBroadcast && linked.find(message.forwarded?.channel_post ?? 0);
  if (post) post.copy = { chat: there, message: own };
  return own;
}
