import type { Written } from "../scheme/Tl.ts";
import type { ServerMessage } from "./ServerMessage.ts";
import { generalTopic, type ServerTopic } from "./ServerTopic.ts";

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
  /** The account's user made it. */
  isMine?: boolean;
  hasLeft?: boolean;
  members?: number[];
  memberCount?: number;
  slowModeSeconds?: number;
  /** Members may not write. */
  isReadOnly?: boolean;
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
  mutedUntil = 0;
  /** It can be absent from the account's list although messages are known. */
  isListed = true;
  /** Why nothing can be sent here. */
  refusal?: { readonly code: number; readonly text: string };

  /** A channel counts its own messages and changes. */
  lastMessageId = 0;
  pts = 100;
  readonly events: ChannelEvent[] = [];
  /** Of a forum, by id. */
  readonly topics = new Map<number, ServerTopic>();
  /** A channel's discussion group, or the channel of such a group. */
  linked?: ServerChat;

  constructor(
    readonly kind: ChatKind,
    readonly id: number,
    readonly info: GroupInfo = { title: "" },
  ) {}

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

  find(id: number): ServerMessage | undefined {
    return this.messages.find((message) => message.id === id);
  }

  /** The first message of a thread, and all that answers it; or what is in a topic. */
  thread(first: number): readonly ServerMessage[] {
    if (!this.info.isForum || first !== generalTopic)
      return this.messages.filter(({ id, thread }) => id === first || thread === first);
    return this.messages.filter(({ id, thread }) => !thread && (id === first || !this.topics.has(id)));
  }

  /** Where an answer to this message belongs. */
  threadOf(id: number): number | undefined {
    if (!this.info.isMegagroup) return undefined;
    const startsThread = this.info.isForum ? id !== generalTopic && this.topics.has(id) : true;
    return this.find(id)?.thread ?? (startsThread ? id : undefined);
  }

  get peer(): Written<"Peer"> {
    if (this.kind === "user") return { _: "peerUser", user_id: this.id };
    if (this.kind === "group") return { _: "peerChat", chat_id: this.id };
    return { _: "peerChannel", channel_id: this.id };
  }
}
