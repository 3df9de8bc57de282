import type { Written } from "../scheme/Tl.ts";
import type { ServerEvent } from "./ServerEvent.ts";
import {
  type AdminRights,
  isInside,
  isLeader,
  type Restrictions,
  rightsOf,
  type ServerMember,
} from "./ServerMember.ts";
import { isBy, type ServerMessage } from "./ServerMessage.ts";
import type { ServerStory } from "./ServerStory.ts";
import { generalTopic, type ServerTopic } from "./ServerTopic.ts";
import { longAgo } from "./time.ts";

export type ChatKind = "user" | "group" | "channel";

/** What groups and channels have. */
export interface GroupInfo {
  title: string;
  username?: string;
  about?: string;
  /** What stands behind "t.me/+". */
  invitation?: string;
  /** A supergroup; only for kind "channel". */
  isMegagroup?: boolean;
  isForum?: boolean;
  photo?: Written<"Photo">;
  /** What its members may not do. */
  restrictions?: Restrictions;
  slowModeSeconds?: number;
  /** Who joins doesn't see what was written before. */
  hidesHistory?: boolean;
  /** Nothing can be copied or passed on. */
  isProtected?: boolean;
  autoDeleteSeconds?: number;
  /** Who comments on a channel's posts has to join its group first. */
  isForMembersOnly?: boolean;
  /** An administrator decides about everybody who wants to join. */
  asksFirst?: boolean;
  /** A channel's posts bear the names of those who wrote them. */
  isSigned?: boolean;
  /** Only administrators see who belongs to it. */
  hidesMembers?: boolean;
}

/** A link that leads into a group or channel. */
export interface Invitation {
  readonly hash: string;
  /** An administrator decides about everybody who follows it. */
  readonly asksFirst?: boolean;
  readonly date: number;
}

export interface ChannelEvent {
  readonly pts: number;
  readonly count: number;
  readonly update: Written<"Update">;
  readonly message?: ServerMessage;
  /** Seconds since 1970. */
  readonly date: number;
}

/** A chat as the account sees it. */
export class ServerChat {
  /** The oldest first. */
  messages: ServerMessage[] = [];
  /** They wait for their dates, and have numbers of their own. */
  scheduled: ServerMessage[] = [];
  readInbox = 0;
  readOutbox = 0;
  draft?: Written<"DraftMessage">;
  /** The highest one is on top; 0 means that it isn't pinned. */
  pinNumber = 0;
  isMarkedUnread = false;
  /** 1 is the archive. */
  folder = 0;
  /** Undefined as long as the chat follows the setting for all of its kind. */
  mutedUntil?: number;
  /** It can be absent from the account's list although messages are known. */
  isListed = true;
  /** Why nothing can be sent here. */
  refusal?: { readonly code: number; readonly text: string };

  /** The oldest first. */
  stories: ServerStory[] = [];
  nextStoryId = 1;
  /** How far the user has seen them. */
  readStory = 0;

  /** A channel counts its own messages and changes. */
  lastMessageId = 0;
  pts = 100;
  readonly events: ChannelEvent[] = [];
  /** Of a forum, by id. */
  readonly topics = new Map<number, ServerTopic>();
  /** A channel's discussion group, or the channel of such a group. */
  linked?: ServerChat;
  /** The large group that a basic one became, and the other way round. */
  successor?: ServerChat;
  predecessor?: ServerChat;

  /** Whom one knows by name. */
  readonly members: Map<number, ServerMember>;
  /** All of them, if they are more. */
  memberCount?: number;
  /** Grows with each change of a basic group. */
  version = 1;
  readonly log: ServerEvent[];
  /** As whom the account's user writes here, if they chose somebody. */
  sendAs?: ServerChat;
  /** Beside the permanent one. */
  readonly invitations: Invitation[];

  constructor(
    readonly kind: ChatKind,
    readonly id: number,
    /** The account's user. */
    readonly me: number,
    readonly info: GroupInfo = { title: "" },
    /** What it has in common with the same chat of somebody else. */
    common?: Pick<ServerChat, "members" | "log" | "invitations">,
  ) {
    this.members = common?.members ?? new Map();
    this.log = common?.log ?? [];
    this.invitations = common?.invitations ?? [];
  }

  get permanentInvitation(): Invitation {
    return { hash: this.info.invitation ?? `${this.kind}${this.id}`, date: longAgo };
  }

  /** What the account's user is in a group or channel. */
  get own(): ServerMember | undefined {
    return this.members.get(this.me);
  }

  get inside(): readonly ServerMember[] {
    return [...this.members.values()].filter(isInside);
  }

  /** Whether the account's user can do this, or has to be told that they can't. */
  mayI(right: keyof AdminRights): boolean {
    const { own } = this;
    if (!own || !isInside(own)) return false;
    if (rightsOf(own)[right]) return true;
    const isForMembers = right === "change_info" || right === "invite_users" || right === "pin_messages";
    return (
      isForMembers && !this.isBroadcast && !this.info.restrictions?.[right] && !own.restrictions?.[right]
    );
  }

  /** When the account's user may write again, in seconds since 1970. */
  get slowModeEnd(): number {
    const { slowModeSeconds = 0 } = this.info;
    if (!slowModeSeconds || (this.own && isLeader(this.own))) return 0;
    const last = this.messages.findLast((message) => isBy(message, this.me) && !message.action);
    return last ? last.date + slowModeSeconds : 0;
  }

  /** The account's user has read up to this message. */
  readTo(id: number): void {
    if (id <= this.readInbox) return;
    this.readInbox = id;
    this.isMarkedUnread = false;
  }

  get newest(): ServerMessage | undefined {
    return this.messages.at(-1);
  }

  get isPinned(): boolean {
    return this.pinNumber > 0;
  }

  get isBroadcast(): boolean {
    return this.kind === "channel" && !this.info.isMegagroup;
  }

  /** As TDLib names it. */
  get chatId(): number {
    if (this.kind === "user") return this.id;
    return this.kind === "group" ? -this.id : -1_000_000_000_000 - this.id;
  }

  /** Who writes in its name: a user, or a channel with its id below 0. */
  get writerId(): number {
    return this.kind === "user" ? this.id : -this.id;
  }

  find(id: number): ServerMessage | undefined {
    return this.messages.find((message) => message.id === id);
  }

  /** The first message of a thread, and all that answers it; or what is in a topic. */
  thread(first: number): readonly ServerMessage[] {
    return this.info.isForum
      ? this.messages.filter((message) => this.topicOf(message) === first)
      : this.messages.filter(({ id, thread }) => id === first || thread === first);
  }

  /** Of a forum. What was written before it had any is in "General". */
  topicOf({ id, thread = id }: Pick<ServerMessage, "id" | "thread">): number {
    return this.topics.has(thread) ? thread : generalTopic;
  }

  /** Where an answer to this message belongs. */
  threadOf(id: number): number | undefined {
    if (!this.info.isMegagroup && !this.info.isForum) return undefined;
    const thread = this.find(id)?.thread ?? id;
    const isTopic = thread !== generalTopic && this.topics.has(thread);
    return isTopic || !this.info.isForum ? thread : undefined;
  }

  get peer(): Written<"Peer"> {
    if (this.kind === "user") return { _: "peerUser", user_id: this.id };
    if (this.kind === "group") return { _: "peerChat", chat_id: this.id };
    return { _: "peerChannel", channel_id: this.id };
  }
}
