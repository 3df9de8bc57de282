import { Broadcast } from "../../../base/Broadcast.ts";
import { perAccount } from "../../../tdlib/perAccount.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { MediaSendResult } from "../records/MediaSendResult.ts";
import { ChatMemory } from "./ChatMemory.ts";
import type { MessageContentInput } from "./contents.ts";

/** What Telegram didn't take, and what no input field can hold, such as a picture with its caption. */
export interface RefusedMessage {
  /** More than one make an album. */
  readonly contents: readonly MessageContentInput[];
  /** Where an answer belongs, when it was written among all messages of a forum. */
  readonly topicId?: number;
  readonly stars: number;
  readonly sendDate?: number;
  readonly reason: string;
  /** The files of the contents, when there was no time to make them ready. */
  readonly unprepared?: MediaSendResult;
}

export function withoutPart(message: RefusedMessage, place: number): RefusedMessage {
  const { contents, unprepared } = message;
  return {
    ...message,
    contents: contents.toSpliced(place, 1),
    unprepared: unprepared && { ...unprepared, items: unprepared.items.toSpliced(place, 1) },
  };
}

const memory = new ChatMemory<readonly RefusedMessage[]>("refusedMessages");

/** A chat's refused messages: the user can send them again or delete them, also after the chat was closed. */
export class RefusedMessages {
  static readonly of = perAccount(
    (td: TdAccount, chatId: number, topicId?: number) => new RefusedMessages(td, chatId, topicId),
  );

  readonly added = new Broadcast<RefusedMessage>();
  private readonly messages = new Set<RefusedMessage>();
  private readonly underWay = new Set<readonly RefusedMessage[]>();

  /** Takes over what an earlier page left. */
  private constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    private readonly topicId?: number,
  ) {
    for (const message of memory.get(td, chatId, topicId) ?? []) this.messages.add(message);
  }

  get all(): readonly RefusedMessage[] {
    return [...this.messages];
  }

  add(message: RefusedMessage): void {
    this.messages.add(message);
    this.save();
    this.added.add(message);
  }

  remove(message: RefusedMessage): void {
    if (this.messages.delete(message)) this.save();
  }

  /** Until the returned function is called, a page that ends leaves these to the next one as if they were refused. */
  secure(messages: readonly RefusedMessage[]): () => void {
    this.underWay.add(messages);
    this.save();
    return () => {
      this.underWay.delete(messages);
      this.save();
    };
  }

  private save(): void {
    const all = [...this.messages, ...[...this.underWay].flat()];
    memory.set(this.td, this.chatId, all.length > 0 ? all : undefined, this.topicId);
  }
}
