import type { Long, Written } from "../scheme/Tl.ts";
import type { ServerChat } from "./ServerChat.ts";
import type { ServerPoll } from "./ServerPoll.ts";

export interface ServerMessage {
  readonly id: number;
  /** A user, or a channel with its id below 0. */
  from: number;
  /** The user who wrote it in the name of a group or channel. */
  writer?: number;
  /** Who wrote a signed post, or what a group calls an administrator without a name. */
  signature?: string;
  /** Seconds since 1970. */
  date: number;
  text: string;
  entities?: Written<"Vector<MessageEntity>">;
  media?: Written<"MessageMedia">;
  /** A long post with headings, lists and tables, in place of a text. */
  post?: Written<"RichMessage">;
  /** A voice note was heard by its reader, or a film seen. */
  isOpened?: boolean;
  poll?: ServerPoll;
  /** What happened, in place of a text. */
  action?: Written<"MessageAction">;
  keyboard?: Written<"ReplyMarkup">;
  /** The bot that found it for its writer. */
  via?: number;
  replyTo?: number;
  /** What other programs tell of what it answers, such as the words that they quote, or a message of another chat. */
  answered?: Partial<Extract<Written<"MessageReplyHeader">, { readonly _: "messageReplyHeader" }>>;
  /** The story that it answers, of the one who didn't write it. */
  story?: number;
  /** The first message of its topic or thread. */
  thread?: number;
  /** How far the user has read the answers below it. */
  readThread?: number;
  /** A post's copy in the discussion group of its channel; the comments are the answers to that one. */
  copy?: { readonly chat: ServerChat; readonly message: ServerMessage };
  albumId?: Long;
  edited?: number;
  isPinned?: boolean;
  schedule?: "waits for its date" | "was sent on time";
  mentionsMe?: boolean;
  /** Its writer wants nobody to be disturbed. */
  isSilent?: boolean;
  forwarded?: Written<"MessageFwdHeader">;
  /** The client's own number for what it sent: it knows the message again by that. */
  randomId?: Long;
  /** By user: emoji. */
  readonly reactions: Map<number, readonly string[]>;
}

/** Whether this user wrote it, whoever the others take for its writer. */
export const isBy = ({ from, writer = from }: ServerMessage, user: number): boolean => writer === user;
