import type { Message, MessageSender } from "../../../../../protocol/generated/td.ts";
import type { Disposable } from "../../../../base/Disposable.ts";
import { isSecretChat } from "../../../../tdlib/isSecretChat.ts";
import { messageIdStep } from "../../../../tdlib/messageIdStep.ts";
import type { TdAccount } from "../../../../tdlib/TdAccount.ts";
import { TdError } from "../../../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../../../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../../../../tdlib/TdUpdate.ts";
import { findFailed } from "../findFailed.ts";

const page = 100;

/** TDLib fetches older pages for whoever reads its disk: one could go on for ever. */
const mostPages = 3;

/**
 * What the user wrote in a chat, as it comes to light from the program's start on. TDLib tells what still waits, and
 * what arrives or is deleted then; the rest has to be read.
 */
export class OwnMessages {
  private readonly byId = new Map<number, Message>();
  private readonly deleted = new Set<number>();
  private readonly ruledOut = new Set<number>();
  private readonly unsent = new Set<number>();
  private readonly news: Disposable;

  constructor(
    private readonly td: TdAccount,
    private readonly chatId: number,
    /** Of no interest is what TDLib has yet to send, or failed to. */
    private readonly hasOnlyArrived = false,
  ) {
    this.news = td.updates.listen((update) => handle(this.handlers, update));
  }

  dispose(): void {
    this.news.dispose();
  }

  /** What may be what is looked for, also if it is deleted by now. */
  get candidates(): readonly Message[] {
    return [...this.byId.values()].filter(({ id }) => !this.ruledOut.has(id));
  }

  /** In this run TDLib still had to send it: it stands wherever that put it. */
  readonly waited = ({ id }: Message): boolean => this.unsent.has(id);

  wasDeleted({ id }: Message): boolean {
    return this.deleted.has(id);
  }

  /** Telegram had a message after this one that is deleted, and nobody knows any more whose it was. */
  mayMissAfter(id: number): boolean {
    return [...this.deleted].some((one) => one > id && one % messageIdStep === 0 && !this.byId.has(one));
  }

  /** It is known what these are, whatever ids they get. */
  ruleOut(ids: readonly number[]): void {
    for (const id of ids) this.ruledOut.add(id);
  }

  /** Reads what TDLib has on its disk. True when that is everything after a message. */
  async readLocal(after: number): Promise<boolean> {
    for (const message of (await findFailed(this.td, this.chatId)).flat()) this.see(message);
    return this.read(after, true, mostPages);
  }

  /** Reads what only Telegram may have. `senders` are those as whom the user is known to have written. */
  async readRemote(after: number, senders: readonly MessageSender[]): Promise<void> {
    // What arrived a moment ago may not be found by its sender yet.
    if ((await this.read(after, false, 1)) || isSecretChat(this.chatId)) return;
    for (const sender of await this.identities(senders)) await this.search(after, sender);
  }

  /**
   * Whether Telegram has something newer of the user's than TDLib was told of. Until then TDLib leaves it out of all that it
   * finds, but says that it stands there.
   */
  async isBehind(after: number, senders: readonly MessageSender[]): Promise<boolean> {
    if (isSecretChat(this.chatId)) return false;
    const chat_id = this.chatId;
    for (const sender_id of await this.identities(senders)) {
      const newest = { query: "", from_message_id: 0, offset: 0, limit: 1 };
      const request = { "@type": "searchChatMessages", chat_id, sender_id, ...newest } as const;
      const { messages, next_from_message_id: message_id } = await this.td.query(request);
      if (messages.length > 0 || message_id <= after) continue;
      const known = this.td.query({ "@type": "getMessageLocally", chat_id, message_id });
      if (TdError.saysGone(await known.catch((error: unknown) => error))) return true;
    }
    return false;
  }

  async readScheduled(): Promise<void> {
    const { messages } = await this.td.query({ "@type": "getChatScheduledMessages", chat_id: this.chatId });
    for (const message of messages) this.see(message);
  }

  private async read(after: number, only_local: boolean, most: number): Promise<boolean> {
    for (let from_message_id = 0, pages = 0; pages < most; pages++) {
      const place = { chat_id: this.chatId, from_message_id, offset: 0, limit: page };
      const { messages } = await this.td.query({ "@type": "getChatHistory", ...place, only_local });
      for (const message of messages) this.see(message);
      const last = messages.at(-1)?.id ?? from_message_id;
      if (last === from_message_id) return false;
      if (last <= after) return true;
      from_message_id = last;
    }
    return false;
  }

  /** Between the user's own there may be thousands of others. */
  private async search(after: number, sender_id: MessageSender): Promise<void> {
    for (let from_message_id = 0; ; ) {
      const place = { chat_id: this.chatId, query: "", from_message_id, offset: 0, limit: page };
      const answer = await this.td.query({ "@type": "searchChatMessages", sender_id, ...place });
      for (const message of answer.messages) this.see(message);
      from_message_id = answer.next_from_message_id;
      if (from_message_id <= after) return;
    }
  }

  /** As whom the user may have written there. Nameless administrators write as the group. */
  private async identities(senders: readonly MessageSender[]): Promise<readonly MessageSender[]> {
    const { id: user_id } = await this.td.query({ "@type": "getMe" });
    const self = { "@type": "messageSenderUser", user_id } as const;
    const { message_sender_id, type } = await this.td.query({ "@type": "getChat", chat_id: this.chatId });
    if (type["@type"] !== "chatTypeSupergroup") return [self];
    const chats = [message_sender_id, ...senders].flatMap((one) =>
      one?.["@type"] === "messageSenderChat" ? one.chat_id : [],
    );
    const asChats = [...new Set([this.chatId, ...chats])].map(
      (chat_id) => ({ "@type": "messageSenderChat", chat_id }) as const,
    );
    return [...(type.is_channel ? [] : [self]), ...asChats];
  }

  private see(message: Message | null | undefined, oldId = 0): void {
    if (message?.chat_id !== this.chatId || !isOwn(message)) return;
    this.byId.delete(oldId);
    if (this.ruledOut.has(oldId) || (this.hasOnlyArrived && message.sending_state))
      this.ruledOut.add(message.id);
    if (oldId || message.sending_state?.["@type"] === "messageSendingStatePending")
      this.unsent.add(message.id);
    this.byId.set(message.id, message);
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateNewMessage: ({ message }) => this.see(message),
    updateChatLastMessage: ({ last_message }) => this.see(last_message),
    updateMessageSendSucceeded: ({ message, old_message_id }) => this.see(message, old_message_id),
    updateMessageSendFailed: ({ message, old_message_id }) => this.see(message, old_message_id),
    updateDeleteMessages: ({ chat_id, message_ids, is_permanent, from_cache }) => {
      if (chat_id !== this.chatId || from_cache) return;
      for (const id of message_ids)
        if (is_permanent) this.deleted.add(id);
        // The user was put out of the group, and TDLib has forgotten what it had there.
        else this.byId.delete(id);
    },
  };
}

/** What the user saves from other chats is incoming to TDLib. */
const isOwn = ({ is_outgoing, topic_id }: Message): boolean =>
  is_outgoing || topic_id?.["@type"] === "messageTopicSavedMessages";
