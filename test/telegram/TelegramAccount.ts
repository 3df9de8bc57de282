import { AsyncLocalStorage } from "node:async_hooks";
import { randomBytes } from "node:crypto";
import type { TelegramLine } from "./line/TelegramLine.ts";
import { TelegramError, type TelegramSession } from "./line/TelegramSession.ts";
import { allMethods } from "./methods/allMethods.ts";
import { definitions } from "./scheme/definitions.ts";
import { readTl } from "./scheme/readTl.ts";
import type { Long, MethodName, Query, Read, Written } from "./scheme/Tl.ts";
import { writeTl } from "./scheme/writeTl.ts";
import { accompany } from "./world/accompany.ts";
import type { Neighbours } from "./world/Neighbours.ts";
import { OwnSettings } from "./world/OwnSettings.ts";
import type { Person } from "./world/Person.ts";
import type { PhoneCall } from "./world/PhoneCall.ts";
import type { SecretChat } from "./world/SecretChat.ts";
import { type ChannelEvent, type ChatKind, type GroupInfo, ServerChat } from "./world/ServerChat.ts";
import { isInside } from "./world/ServerMember.ts";
import { isBy, type ServerMessage } from "./world/ServerMessage.ts";
import { generalTopic, newGeneralTopic, type ServerTopic } from "./world/ServerTopic.ts";
import { longAgo, now } from "./world/time.ts";
import { tlMessage } from "./world/tlMessage.ts";
import { tlChat, tlUser } from "./world/tlPeople.ts";

/** Calls that only carry another one, and say something of the client or of what has to be done before. */
const wrappers = new Set([
  "initConnection",
  "invokeAfterMsg",
  "invokeAfterMsgs",
  "invokeWithLayer",
  "invokeWithoutUpdates",
]);
type Wrapped = ReturnType<typeof readTl> & { readonly query?: Wrapped };

/** The library takes 0 for unknown. */
const firstQts = 100;

/** Groups, files and polls are the same ones for everybody. */
let lastNumber = 5000;

/** How the next calls of a method fare. */
export interface CallRule {
  readonly method: MethodName;
  /** How many calls it is for; otherwise all. */
  times?: number;
  readonly waitMs?: number;
  /** It is taken up only then. */
  readonly until?: Promise<void>;
  readonly refusal?: { readonly code: number; readonly text: string };
  /** It is done in spite of the refusal, and told as if another device had done it. */
  readonly isDone?: boolean;
  /** Nobody is told of it before that. */
  readonly toldAfter?: Promise<void>;
  /** The call never arrives, or its answer gets lost, and all connections with it. */
  readonly cuts?: "before" | "after";
  /** Nobody ever answers. */
  readonly isIgnored?: boolean;
  /** It is done, and nobody ever hears of that. */
  readonly isUnheard?: boolean;
}

/** Where the user is signed in. It doesn't hear what it did itself. */
interface Device {
  readonly sessions: Iterable<TelegramSession>;
}

/** What a device does just now, and what that changes. */
interface Call {
  readonly device: Device;
  readonly news: Set<Written<"Update">>;
}

const calls = new AsyncLocalStorage<Call>();

interface LooseEvent {
  readonly date: number;
  readonly update: () => Written<"Update">;
  readonly knownBy?: Device;
}

/** What an update is about: the chat, call or folder that it names. */
function subjectOf(update: Written<"Update">): string {
  const fields = Object.entries({ ...update }).map(([name, value]) => {
    if (name === "_" || /^(peer|id|(chat|channel|folder|top_msg)_id)$/.test(name)) return value;
    return typeof value === "object" && "id" in value ? value.id : undefined;
  });
  return JSON.stringify(fields);
}

function updatesIn(answer: unknown): readonly Written<"Update">[] {
  const { updates = [] } = Object(answer) as { readonly updates?: readonly Written<"Update">[] | object };
  // Some answers have others in them.
  return Array.isArray(updates) ? updates : updatesIn(updates);
}

const handlerOf = ({ _ }: Query) =>
  allMethods[_] as ((account: TelegramAccount, query: Query) => Promise<unknown>) | undefined;

/** What Telegram knows from the view of one account. `Others` makes things happen there. */
export class TelegramAccount {
  readonly people = new Map<number, Person>();
  private readonly chats = new Map<string, ServerChat>();
  readonly settings = new OwnSettings();
  /** What Telegram found on web pages, by address. */
  readonly webPages = new Map<string, Written<"WebPage">>();
  readonly rules: CallRule[] = [];
  /** Everything that the library asked, in order. */
  readonly asked: Query[] = [];
  /** Hears it at once. */
  onAsked?: (query: Query) => void;
  /** Calls that nothing here answers: their names, or their numbers if the table lacks them. */
  readonly unanswered = new Set<string>();
  /** What happened in private chats and basic groups. */
  readonly events: ChannelEvent[] = [];
  /**
   * What isn't counted by Telegram, and reaches a device that was away all the same: how each thing stands now, and not
   * what was before.
   */
  private readonly looseEvents = new Map<string, LooseEvent>();
  /** Uploaded and downloadable bytes, by the key that the methods for files make. */
  files = new Map<string, Buffer>();
  /** What is to be sent together is uploaded one by one first. */
  readonly uploadedMedia: Written<"MessageMedia">[] = [];
  /** What the user sorts their chats by. */
  readonly folders: Written<"DialogFilter">[] = [];
  readonly calls: PhoneCall[] = [];
  readonly secretChats: SecretChat[] = [];
  /** What came in secret chats is counted apart, and all of it is here. */
  readonly secretMessages: Written<"EncryptedMessage">[] = [];
  /** The clients' own numbers for what they sent. */
  readonly takenIds = new Set<Long>();
  pts = 1000;
  /** A device that was away hears of no more changes at once, and then of the next ones. */
  mostAtOnce = 30;
  private lastMessageId = 1000;

  /** Whoever else is here; without them, `Others` do what people do. */
  neighbours?: Neighbours;

  /** The account's own user. */
  readonly me: number;
  readonly savedMessages: ServerChat;
  private readonly devices: Device[] = [];
  private hasEnded = false;

  constructor(
    me: Person,
    readonly line: TelegramLine,
  ) {
    this.me = me.id;
    this.people.set(me.id, me);
    this.savedMessages = this.openChat("user", me.id);
  }

  /** Signs the user in on one more device. Gives its login key, which is invented: both sides know it from the start. */
  addDevice(key: Uint8Array = randomBytes(256)): Uint8Array {
    const device: Device = {
      sessions: this.line.admit(key, (call, session) => this.answer(call, session, device)),
    };
    this.devices.push(device);
    return key;
  }

  // Who and what there is

  addPerson(person: Person): ServerChat {
    this.people.set(person.id, person);
    return this.openChat("user", person.id, { title: "", isForum: person.bot?.hasTopics });
  }

  /** The first member of a group is its owner. Without a list there are many whom nobody knows by name. */
  openChat(kind: ChatKind, id: number, info?: GroupInfo, members?: readonly number[]): ServerChat {
    const key = `${kind}${id}`;
    const known = this.chats.get(key);
    if (known) return known;
    const chat = new ServerChat(kind, id, this.me, info);
    const [owner] = members ?? [];
    for (const member of kind === "user" ? [] : (members ?? [this.me])) {
      const role = member === owner ? "owner" : "member";
      chat.members.set(member, { id: member, role, by: owner ?? member, since: longAgo });
    }
    if (kind !== "user" && !members) chat.memberCount = 120;
    this.chats.set(key, chat);
    return chat;
  }

  /** A group or channel that somebody else has, without its messages. */
  share(theirs: ServerChat): ServerChat {
    const { kind, id, linked } = theirs;
    const chat = new ServerChat(kind, id, this.me, theirs.info, theirs);
    chat.isListed = isInside(chat.own);
    chat.linked = linked && this.chats.get(`${linked.kind}${linked.id}`);
    if (chat.linked) chat.linked.linked = chat;
    const general = theirs.topics.get(generalTopic);
    if (general) chat.topics.set(generalTopic, newGeneralTopic(general.creator, general.date));
    this.chats.set(`${kind}${id}`, chat);
    return chat;
  }

  get allChats(): readonly ServerChat[] {
    return [...this.chats.values()];
  }

  /** The chat that a call is about. */
  chatOf(peer: Read<"InputPeer"> | Read<"InputChannel"> | Read<"InputUser">): ServerChat {
    switch (peer._) {
      case "inputPeerSelf":
      case "inputUserSelf":
        return this.savedMessages;
      case "inputPeerUser":
      case "inputUser":
        return this.openChat("user", Number(peer.user_id));
      case "inputPeerChat":
        return this.known("group", Number(peer.chat_id));
      case "inputPeerChannel":
      case "inputChannel":
        return this.known("channel", Number(peer.channel_id));
    }
    throw new TelegramError(400, "PEER_ID_INVALID");
  }

  private known(kind: ChatKind, id: number): ServerChat {
    const chat = this.chats.get(`${kind}${id}`);
    if (!chat) throw new TelegramError(400, "PEER_ID_INVALID");
    return chat;
  }

  messageOf(chat: ServerChat, id: number): ServerMessage {
    const message = chat.find(id);
    if (!message) throw new TelegramError(400, "MESSAGE_ID_INVALID");
    return message;
  }

  nextNumber(): number {
    lastNumber += 1;
    return lastNumber;
  }

  /** Puts a message into a chat without telling anybody. */
  addMessage(chat: ServerChat, from: number, text: string, more: Partial<ServerMessage> = {}): ServerMessage {
    const isScheduled = more.schedule === "waits for its date";
    const message: ServerMessage = {
      id: isScheduled ? this.nextNumber() : this.nextMessageId(chat),
      from,
      text,
      date: now(),
      reactions: new Map(),
      ...more,
      thread: more.thread ?? (more.replyTo && chat.threadOf(more.replyTo)),
    };
    (isScheduled ? chat.scheduled : chat.messages).push(message);
    // From the numbers the library sees that nothing is unread before it.
    const isNext = !isScheduled && message.id === chat.readInbox + 1;
    if (isNext && isBy(message, this.me)) chat.readTo(message.id);
    if (chat.isBroadcast && chat.linked && !isScheduled)
      message.copy = this.copyPost(chat, chat.linked, message);
    return message;
  }

  /** A channel's posts show up in its discussion group by themselves. */
  private copyPost(channel: ServerChat, group: ServerChat, post: ServerMessage): ServerMessage["copy"] {
    const { id, text, date, entities, media, action } = post;
    if (action) return undefined;
    const origin = { from_id: channel.peer, date, channel_post: id };
    const saved = { saved_from_peer: channel.peer, saved_from_msg_id: id };
    const forwarded = { _: "messageFwdHeader", ...origin, ...saved } as const;
    return {
      chat: group,
      message: this.addMessage(group, channel.writerId, text, { date, entities, media, forwarded }),
    };
  }

  /** Channels count for themselves. */
  nextMessageId(chat: ServerChat): number {
    if (chat.kind === "channel") {
      chat.lastMessageId += 1;
      return chat.lastMessageId;
    }
    this.lastMessageId += 1;
    return this.lastMessageId;
  }

  /** In a chat, or in one of its topics. */
  unreadIn(chat: ServerChat, topic?: ServerTopic): readonly ServerMessage[] {
    const { readInbox } = topic ?? chat;
    const messages = topic ? chat.thread(topic.id) : chat.messages;
    return messages.filter((message) => message.id > readInbox && !isBy(message, this.me));
  }

  // What happens

  /** Counts a change, so that a device which was away gets it later. Without a chat it is one of the account's own. */
  record(chat: ServerChat | null, update: object, message?: ServerMessage, count = 1): Written<"Update"> {
    const counter = chat?.kind === "channel" ? chat : this;
    counter.pts += count;
    const counted = { ...update, pts: counter.pts, pts_count: count } as Written<"Update">;
    counter.events.push({ pts: counter.pts, count, update: counted, message, date: now() });
    this.mention(counted);
    return counted;
  }

  recordNew(chat: ServerChat, message: ServerMessage): Written<"Update"> {
    this.neighbours?.post(this, chat, message);
    const _ = chat.kind === "channel" ? "updateNewChannelMessage" : "updateNewMessage";
    return this.record(chat, { _, message: tlMessage(chat, message, this.me) }, message);
  }

  recordEdit(chat: ServerChat, message: ServerMessage): Written<"Update"> {
    this.neighbours?.edit(this, chat, message);
    const _ = chat.kind === "channel" ? "updateEditChannelMessage" : "updateEditMessage";
    return this.record(chat, { _, message: tlMessage(chat, message, this.me) }, message);
  }

  /** Deletes messages here. */
  recordRemoval(chat: ServerChat, ids: readonly number[], isForAll = true): Written<"Update"> {
    if (isForAll)
      this.neighbours?.remove(
        this,
        chat,
        chat.messages.filter(({ id }) => ids.includes(id)),
      );
    chat.messages = chat.messages.filter(({ id }) => !ids.includes(id));
    return this.record(
      chat,
      chat.kind === "channel"
        ? { _: "updateDeleteChannelMessages", channel_id: chat.id, messages: ids }
        : { _: "updateDeleteMessages", messages: ids },
      undefined,
      ids.length,
    );
  }

  /** Tells the account's devices that are there. */
  tell(...updates: Written<"Update">[]): void {
    for (const update of updates) calls.getStore()?.news.delete(update);
    this.push(this.devices, updates);
  }

  /** The same for what has no number. */
  tellLoosely(update: Written<"Update"> | (() => Written<"Update">)): void {
    this.tell(this.recordLoosely(update));
  }

  /** What a device does is told to the others that are there, once it is done. */
  mention(update: Written<"Update">): void {
    calls.getStore()?.news.add(update);
  }

  /** Does what none of the user's devices asked for. */
  outsideCall<T>(act: () => T): T {
    return calls.exit(act);
  }

  private push(devices: readonly Device[], updates: Written<"Update">[]): void {
    if (devices.length === 0 || updates.length === 0) return;
    const body = writeTl("Updates", this.accompanied(this.updates(...updates)));
    for (const { sessions } of devices)
      for (const session of sessions) if (session.hearsUpdates) session.push(body);
  }

  /**
   * What can change until a device asks is a function. The one that did it may have forgotten it when it was killed,
   * unless it is known to keep it.
   */
  recordLoosely(
    update: Written<"Update"> | (() => Written<"Update">),
    { isKept = false } = {},
  ): Written<"Update"> {
    const later = typeof update === "function" ? update : () => update;
    const present = later();
    const subject = subjectOf(present);
    const knownBy = isKept ? calls.getStore()?.device : undefined;
    this.looseEvents.delete(subject);
    this.looseEvents.set(subject, { date: now(), update: later, knownBy });
    this.mention(present);
    return present;
  }

  /** For the device that asks. */
  looseUpdatesSince(start: number): Written<"Update">[] {
    const asking = calls.getStore()?.device;
    return [...this.looseEvents.values()]
      .filter(({ date, knownBy }) => date >= start && (!knownBy || knownBy !== asking))
      .map(({ update }) => update());
  }

  tellSecret(message: Written<"EncryptedMessage">): void {
    this.secretMessages.push(message);
    this.tell({ _: "updateNewEncryptedMessage", message, qts: this.qts });
  }

  get qts(): number {
    return firstQts + this.secretMessages.length;
  }

  secretMessagesAfter(qts: number): readonly Written<"EncryptedMessage">[] {
    return this.secretMessages.slice(Math.max(0, qts - firstQts));
  }

  /** As an answer. */
  updates(...updates: Written<"Update">[]): Written<"Updates"> {
    return { _: "updates", updates, date: now(), seq: 0 } as Written<"Updates">;
  }

  /** The user is signed out, as from another device. */
  endSessions(): void {
    this.hasEnded = true;
    // The library then asks, and learns it.
    for (const { sessions } of this.devices)
      for (const session of sessions) session.push(writeTl("Updates", { _: "updatesTooLong" }));
  }

  /** The user does something on a device that isn't here. All that are here hear of it. */
  async doElsewhere(query: Query): Promise<void> {
    const call: Call = { device: { sessions: [] }, news: new Set() };
    const answer = await calls.run(call, () => handlerOf(query)?.(this, query));
    if (answer === undefined) this.refuse(query._);
    this.tellDone(call, updatesIn(answer), this.devices);
  }

  // Calls

  private async answer(
    bytes: Buffer,
    session: TelegramSession,
    device: Device,
  ): Promise<Buffer | null | undefined> {
    if (this.hasEnded) throw new TelegramError(401, "SESSION_REVOKED");
    const query = await this.read(bytes, session);
    this.asked.push(query);
    this.onAsked?.(query);
    const rule = this.rules.find(({ method, times }) => method === query._ && times !== 0);
    if (rule?.times) rule.times -= 1;
    if (rule?.waitMs) await new Promise((resolve) => setTimeout(resolve, rule.waitMs));
    await rule?.until;
    if (rule?.cuts === "before") {
      this.line.cut();
      return undefined;
    }
    if (rule?.refusal && !rule.isDone) throw new TelegramError(rule.refusal.code, rule.refusal.text);
    if (rule?.isIgnored) return null;
    const handle = handlerOf(query);
    if (!handle) return this.refuse(query._);
    const call: Call = { device, news: new Set() };
    const answer = await calls.run(call, () => handle(this, query));
    const others = this.devices.filter((one) => one !== device);
    // Who only asks changes nothing.
    if (!query._.includes(".get")) {
      const tell = () => this.tellDone(call, updatesIn(answer), rule?.isDone ? this.devices : others);
      if (rule?.toldAfter) void rule.toldAfter.then(tell);
      else tell();
    }
    if (rule?.refusal) throw new TelegramError(rule.refusal.code, rule.refusal.text);
    const result = this.accompanied(answer);
    if (rule?.cuts === "after") this.line.cut();
    if (rule?.isUnheard) return null;
    return writeTl(definitions.get(query._)!.type, result);
  }

  private tellDone({ news }: Call, answered: readonly Written<"Update">[], devices: readonly Device[]): void {
    for (const update of answered) news.add(update);
    // Numbers that a device gave to its messages mean nothing elsewhere.
    this.push(
      devices,
      [...news].filter(({ _ }) => _ !== "updateMessageID"),
    );
  }

  /** What is in all the wrappers, once its turn has come. */
  private async read(call: Buffer, session: TelegramSession): Promise<Query> {
    let query: Wrapped;
    try {
      query = readTl(call);
    } catch (error) {
      return this.refuse(String(error));
    }
    let hearsUpdates = true;
    while (wrappers.has(query._) && query.query) {
      if (query._ === "invokeWithoutUpdates") hearsUpdates = false;
      if ("msg_id" in query) await session.waitFor([BigInt(query.msg_id as Long)]);
      if ("msg_ids" in query) await session.waitFor((query.msg_ids as Long[]).map(BigInt));
      query = query.query;
    }
    if (hearsUpdates && /^updates\.get(State|Difference)$/.test(query._)) session.hearsUpdates = true;
    return query as Query;
  }

  private refuse(what: string): never {
    this.unanswered.add(what);
    throw new TelegramError(400, "METHOD_INVALID");
  }

  private accompanied(answer: unknown): unknown {
    return accompany(answer, {
      users: (ids) =>
        [...this.people.values()].filter(({ id }) => ids.has(id)).map((one) => tlUser(one, this.me)),
      chats: (ids) => this.allChats.filter(({ kind, id }) => kind !== "user" && ids.has(id)).map(tlChat),
    });
  }
}
